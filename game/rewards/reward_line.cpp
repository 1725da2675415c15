#include "game/rewards/reward_line.h"

#include "game/data/server_clock.h"
#include "game/parts/remaining_time.h"
#include "game/ui/frame/character_ticker_control.h"

void RewardNote::ShowPicture(RewardSlot& slot) const {
    if (presentId == 0)
        slot._icon->sprite = Sprite::Find("Present/Sprites/1600_icon_message1");
    else
        slot.ShowPicture({.present_type = presentType, .present_id = presentId});
}

void RewardLine::Show(const RewardNote& note) {
    _title->text = note.title;
    _message->text = note.message;
    note.ShowPicture(*_slot);
}

void RewardLine::ScrollMessage() {
    std::string message = std::exchange(_message->text, {});
    std::ranges::replace(message, '\n', ' ');
    _message->overflow = {};
    CharacterTickerControl::Show(*_message, message);
}

void RewardLine::SetDeadline(const std::string& localTime, bool countsDown) {
    deadline_ = localTime == NON_LIMIT_TIME ? std::nullopt : DateTime::Parse(localTime);
    countsDown_ = deadline_ && countsDown;
    _timeLimit->SetActive(deadline_.has_value());
    if (!deadline_) return;
    _belowTimeLimit->SetAnchoredPosition(_belowTimeLimit->AnchoredPosition() - Vec2{0, 10});
    ShowTimeLeft();
}

void RewardLine::Update() {
    if (countsDown_) ShowTimeLeft();
}

void RewardLine::ShowTimeLeft() {
    const int64_t seconds = deadline_->SecondsSince(ServerClock::Now());
    if (seconds < 0) return object().Destroy();
    _timeLimitText->text = DeadlineText(seconds);
}
