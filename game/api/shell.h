// What requests ask of the screens above them. Whoever owns the screens fills in the functions at the start; while
// one is empty, what it stands for does not happen.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/callback.h"

struct Shell {
    // A message with one OK button, which closes it and then calls `onOk`, if there is one. It outlasts a change
    // of scene, as requests do: it may be the only way back to the title.
    static inline std::function<void(std::string title, std::string message, Callback<> onOk)> ShowMessage;
    // A question with an OK and a Cancel button. Each closes it and then calls its function. It goes with
    // its scene, unanswered.
    static inline std::function<void(std::string title, std::string message, Callback<> onOk,
                                     Callback<> onCancel)>
        ShowQuestion;
    // As soon as no other change is under way: one that is asked for meanwhile would be lost.
    static inline std::function<void(std::string scene)> ChangeScene;
    static inline std::function<void()> UpdateHeader;    // after each reply, for the frame and the AP alarm
    static inline std::function<std::string()> PickTip;  // for loading screens

    static void Tell(std::string title, std::string message, Callback<> onOk = {});
    // Where nobody can be asked, the answer is Cancel.
    static void Ask(std::string title, std::string message, Callback<> onOk, Callback<> onCancel);
    static void OpenScene(std::string scene);
};
