// Plays the whole client as a person would: waits for what is to come, lets it settle, and taps. Time flies while the
// game only moves, and is real while a server works. For the tour, and for tests in front of a real server.
#pragma once

#include <string_view>

#include "engine/ui/stage.h"

class Visitor {
  public:
    static constexpr double frame = 1.0 / 30;

    // Waits until the thing can be seen. When it never comes, the StageError tells what stands there in its place.
    void WaitFor(std::string_view path, double seconds = 60);
    // Waits for a button, lets everything around it settle, and taps as soon as nothing lies over it any more.
    void Tap(std::string_view path);
    // Taps on a show until what it hides comes.
    void TapThrough(std::string_view show, std::string_view next);
    void Pass(double seconds);
    void PassFrame(double seconds = frame);  // it is shorter while a server or a disk works

    Stage stage;

  private:
    std::string WhatIsShown() const;
};
