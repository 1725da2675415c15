// Where the game's window stands on the desktop: as the player left it, and never right over another that is open already.
// The part of Window that answers Show and Place.
#pragma once

#include <string>
#include <vector>

#include "engine/base/geometry.h"

struct SDL_Window;

class WindowPlace {
  public:
    explicit WindowPlace(SDL_Window* window) : window_(window) {}
    ~WindowPlace();
    WindowPlace(const WindowPlace&) = delete;
    WindowPlace& operator=(const WindowPlace&) = delete;

    void Show(const std::string& kept);
    std::string Text();
    void ToggleFullScreen();

  private:
    struct Kept : Record {
        FIELDS(Kept, Record,
            (Box, area)  // while it is neither maximized nor over the whole screen
            (bool, isMaximized)
            (bool, isFullScreen))
    };

    bool Is(unsigned state) const;
    Box Area() const;  // from its upper left corner
    void SetArea(const Box& area);
    Box Room() const;
    std::vector<Vec2> FindOthers();
    void TellOthers(Vec2 place) const;

    SDL_Window* window_;
    Kept kept_;
    Box opened_, seen_;  // where it came to stand, and where it stood a frame ago
    int told_ = -1;      // the file that tells other windows where this one stands
};
