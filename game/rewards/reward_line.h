// One reward in a list, the same among missions, in the present box and in the summary of both: picture, title, message
// and the time that is left. Its template is "Common/Parts/RewardLine"; a screen's row takes that in and adds its button.
#pragma once

#include <optional>

#include "engine/base/date_time.h"
#include "engine/ui/text.h"
#include "game/assets/remote_picture.h"

// What a line says.
struct RewardNote {
    std::string title, message;
    int presentType = 0;  // RewardType
    int presentId = 0;    // 0: a letter
};

class RewardLine : public Component {
    FIELDS(RewardLine, Component,
        (Ref<Image>, _icon)
        (Ref<Text>, _title)
        (Ref<Text>, _message)
        (Ref<Object>, _timeLimit)
        (Ref<Text>, _timeLimitText)
        (Ref<Object>, _belowTimeLimit))  // what makes room for it

    // `Keep` leaves the template's empty tile until the picture is there.
    void Show(const RewardNote& note, RemotePicture::Meanwhile meanwhile = RemotePicture::Keep);
    void ScrollMessage();                                  // through the window that it stands in
    const SpritePtr& Picture() const { return picture_; }  // none until it has come

    // A line past its deadline destroys its object: at once, and later too if it counts down. What is no date never
    // passes.
    void SetDeadline(const std::string& localTime, bool countsDown = true);

    void Update() override;

  private:
    void ShowTimeLeft();

    SpritePtr picture_;
    std::optional<DateTime> deadline_;
    bool countsDown_ = false;
};
