// A difficulty as it is written everywhere: a star for each step.
#pragma once

#include <algorithm>
#include <string>

inline std::string DifficultyStars(int difficulty) {
    constexpr int mostStars = 100;  // far more than any line has room for; the number comes from outside
    std::string stars;
    for (int star = 0; star < std::min(difficulty, mostStars); star++) stars += "★";
    return stars;
}

// For a title, whose text is rich.
inline std::string WithStars(const std::string& quest, int difficulty) {
    return quest + " <color=#FFD65C>" + DifficultyStars(difficulty) + "</color>";
}
