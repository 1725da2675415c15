// The scenes that the player came through, for the back button.
#pragma once

#include <string>
#include <string_view>
#include <vector>

class SceneHistory {
  public:
    // A change from one scene to another. Scenes of a battle leave no trace, and home is where every way ends.
    void Note(const std::string& from, std::string_view to);

    // The last scene that is not the one shown; it leaves the history. Empty when there is none.
    std::string Back(std::string_view shown);
    std::string Top() const { return scenes_.empty() ? "" : scenes_.back(); }

  private:
    std::vector<std::string> scenes_;
};
