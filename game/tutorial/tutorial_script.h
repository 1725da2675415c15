// The tutorial's text: one command a line, such as "[SetArrow]Canvas/Quest/Button,left" or "[SetArrow]120,-40,R", or
// a remark that begins with "//". Lines are used up from the front. A line "[Step]120" also marks a place, at which a
// returning player goes on.
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"

struct TutorialLine {
    explicit TutorialLine(std::string_view line);

    // A field that is missing is empty, or 0.
    std::string Field(size_t index) const { return index < fields.size() ? fields[index] : ""; }
    int Number(size_t index = 0) const;
    bool HasPoint() const;  // at the front, in place of a path
    Vec2 Point(size_t first = 0) const { return {float(Number(first)), float(Number(first + 1))}; }

    int number = 0;        // in the script, from 1
    std::string word;      // with its brackets; empty for a blank line and a remark
    std::string argument;  // all that follows the word
    std::vector<std::string> fields;
};

class TutorialScript {
  public:
    // Where the game stood at a step.
    struct Place {
        std::string scene = "Home";  // "Battle" for a battle; empty when the next line leads somewhere itself
        int questNumber = 0;
    };

    explicit TutorialScript(std::string_view text = {});

    bool IsEmpty() const { return _tutorialScenarioList.empty(); }
    TutorialLine Take();

    bool HasStep(int step) const;
    // Uses up the lines to that step and its own; all of them when there is no such step.
    Place ForwardTo(int step);

  private:
    std::deque<std::string> _tutorialScenarioList;
    int taken_ = 0;
};
