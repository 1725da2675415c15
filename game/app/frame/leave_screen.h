// How a screen is left. From the press that leaves it, it takes no more touches: what they did would happen unseen.
#pragma once

#include <string>

#include "engine/scene/component.h"

// By a button of its own: it folds, and then the scene changes while the frame folds too. Where the scene does not open,
// the screen unfolds again.
void LeaveScreen(Component* screen, std::string scene);

// For the time between such a press and the scene change, whose fade takes the touches from there on.
void BeginLeaving();
void FinishLeaving(const std::string& scene);  // an empty name goes back
void EndLeaving();                             // any change of scene does: it has overtaken the exit
bool IsLeaving();                              // whatever changes the scene by itself waits meanwhile
