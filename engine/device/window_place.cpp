#include "engine/device/window_place.h"

#include <SDL.h>
#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/json.h"

namespace {

constexpr float step = 32;  // from one window to the next, so that each title bar can be seen
constexpr int mostWindows = 8;

// Along one axis: inside of the room, and `away` from the wanted place on the side where that fits.
float Beside(float wanted, float away, float size, float roomBegin, float roomSize) {
    const float last = std::max(roomBegin, roomBegin + roomSize - size);
    wanted = std::clamp(wanted, roomBegin, last);
    return wanted + away <= last ? wanted + away : std::max(roomBegin, wanted - away);
}

}  // namespace

WindowPlace::~WindowPlace() {
    if (lock_ >= 0) close(lock_);
}

void WindowPlace::Show(const std::string& kept) {
    const bool isKept = ReadJson(kept, kept_) && kept_.area.size.x >= 1 && kept_.area.size.y >= 1;
    if (isKept) SetArea(kept_.area);
    SDL_ShowWindow(window_);
    SDL_PumpEvents();  // which bring the measures of its frame

    // A small screen gets a smaller window of the same shape.
    const Box room = Room();
    Box area = isKept ? kept_.area : Area();
    area.size = area.size * std::min({1.0f, room.size.x / area.size.x, room.size.y / area.size.y});
    if (!isKept) {
        area.min = room.min + (room.size - area.size) / 2;
        kept_ = {.area = area};
    }
    const float away = step * float(CountOthers());
    area.min.x = Beside(area.min.x, away, area.size.x, room.min.x, room.size.x);
    area.min.y = Beside(area.min.y, away, area.size.y, room.min.y, room.size.y);
    SetArea(area);
    if (kept_.isMaximized) SDL_MaximizeWindow(window_);
    if (kept_.isFullScreen) ToggleFullScreen();
}

// The desktop moves a window and tells of its new state one after the other, so an area counts once it has lasted. The
// one in which it opened is not the player's choice.
std::string WindowPlace::Text() {
    kept_.isFullScreen = Is(SDL_WINDOW_FULLSCREEN);
    if (!kept_.isFullScreen) kept_.isMaximized = Is(SDL_WINDOW_MAXIMIZED);
    if (!Is(SDL_WINDOW_FULLSCREEN | SDL_WINDOW_MAXIMIZED | SDL_WINDOW_MINIMIZED)) {
        const Box area = Area();
        if (std::exchange(seen_, area) == area && area != opened_) {
            if (opened_ != Box()) kept_.area = area;
            opened_ = area;
        }
    }
    return WriteJson(kept_);
}

// The desktop forgets below a full screen that the window was maximized.
void WindowPlace::ToggleFullScreen() {
    const bool isLeft = Is(SDL_WINDOW_FULLSCREEN);
    SDL_SetWindowFullscreen(window_, isLeft ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    if (isLeft && kept_.isMaximized) SDL_MaximizeWindow(window_);
}

bool WindowPlace::Is(unsigned state) const { return SDL_GetWindowFlags(window_) & state; }

Box WindowPlace::Area() const {
    int x = 0, y = 0, width = 0, height = 0;
    SDL_GetWindowPosition(window_, &x, &y);
    SDL_GetWindowSize(window_, &width, &height);
    return {{float(x), float(y)}, {float(width), float(height)}};
}

void WindowPlace::SetArea(const Box& area) {
    SDL_SetWindowSize(window_, int(area.size.x), int(area.size.y));
    SDL_SetWindowPosition(window_, int(area.min.x), int(area.min.y));
}

// What the desktop leaves free, less the frame that it puts around the window.
Box WindowPlace::Room() const {
    SDL_Rect screen{};
    SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window_), &screen);
    int top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetWindowBordersSize(window_, &top, &left, &bottom, &right);
    return {{float(screen.x + left), float(screen.y + top)},
            {float(screen.w - left - right), float(screen.h - top - bottom)}};
}

// Every open window holds the first lock that was free, until it closes, however its program ends.
int WindowPlace::CountOthers() {
    for (int others = 0; others < mostWindows; others++) {
        const auto file = std::filesystem::temp_directory_path() / fmt::format("velk-window-{}", others);
        lock_ = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        if (lock_ >= 0 && flock(lock_, LOCK_EX | LOCK_NB) == 0) return others;
        if (lock_ >= 0) close(std::exchange(lock_, -1));
    }
    return 0;
}
