// The music that belongs to each scene. It goes on where two scenes share it.
#pragma once

#include <string>
#include <string_view>

class SceneMusic {
  public:
    void Enter(std::string_view scene);  // does nothing when the scene has not changed

    static void PlayOutGameBgm();
    static void PlayMapBgm();
    static void PlayResultBgm();
    static void PlayBattleBgm(int bgmId);

  private:
    std::string scene_;
};
