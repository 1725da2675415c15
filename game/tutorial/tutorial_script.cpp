#include "game/tutorial/tutorial_script.h"

#include <algorithm>

#include "engine/base/text.h"

namespace {
std::string AnchorOf(int step) { return "[Step]" + std::to_string(step); }
}  // namespace

TutorialLine::TutorialLine(std::string_view line) {
    if (Trim(line).empty() || line.starts_with("//")) return;
    const size_t end = std::min(line.find(']'), line.size() - 1) + 1;
    word = line.substr(0, end);
    argument = line.substr(end);
    fields = Split(argument, ',');
}

int TutorialLine::Number(size_t index) const { return IntParse(Trim(Field(index))); }

bool TutorialLine::HasPoint() const { return ToInt(Trim(Field(0))).has_value(); }

TutorialScript::TutorialScript(std::string_view text) {
    for (std::string& line : Split(text, '\n')) _tutorialScenarioList.push_back(std::move(line));
}

TutorialLine TutorialScript::Take() {
    TutorialLine line(_tutorialScenarioList.front());
    line.number = ++taken_;
    _tutorialScenarioList.pop_front();
    return line;
}

bool TutorialScript::HasStep(int step) const {
    return std::ranges::count(_tutorialScenarioList, AnchorOf(step)) > 0;
}

TutorialScript::Place TutorialScript::ForwardTo(int step) {
    Place place;
    while (!IsEmpty()) {
        const bool isAnchor = _tutorialScenarioList.front() == AnchorOf(step);
        const TutorialLine line = Take();
        if (isAnchor) break;
        if (line.word == "[ChangeScene]") place.scene = line.argument;
        if (line.word == "[Adv]" && !line.Field(1).empty()) place = {line.Field(1), line.Number(2)};
    }
    const TutorialLine next(IsEmpty() ? "" : _tutorialScenarioList.front());
    if (next.word == "[ChangeScene]" || next.word == "[Adv]") place.scene.clear();
    return place;
}
