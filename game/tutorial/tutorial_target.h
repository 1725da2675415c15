// What the script names on the shown screen, by the end of its path: "Canvas/Quest/Button". It may come late, with
// a reply.
#pragma once

#include <string>

#include "engine/scene/object.h"

class TutorialTarget {
  public:
    explicit TutorialTarget(std::string path = {}) : path_(std::move(path)) {}

    Object* Look();    // none while it is not there
    bool StaysAway();  // asked in each frame without it: after some seconds true, and a line in the log

    // A point of it, as seen from the space of an object on another canvas.
    static Vec2 SeenFrom(const Object& viewer, const Object& target, Vec2 point);

  private:
    std::string path_;
    Ref<Object> found_;
    float missedSeconds_ = 0;
};
