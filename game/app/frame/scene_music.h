// The music that belongs to each scene. It goes on where two scenes share it.
#pragma once

#include <string>
#include <string_view>

class SceneMusic {
  public:
    ~SceneMusic() { Leave(); }
    void Enter(std::string_view scene);  // does nothing when the scene has not changed

    static void PlayBattleBgm(int bgmId);
    static void PlayResultBgm();

  private:
    static void PlayOutGameBgm();
    void Leave() const;

    std::string scene_;
};
