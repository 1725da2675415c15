#include "game/quest/event/event_quest_cell.h"

#include "game/assets/remote_picture.h"

void EventQuestCell::Init(ListedEvent event, OnSelect onSelect) {
    event_ = std::move(event);
    onSelect_ = std::move(onSelect);
    _limitTime = event_.LastEnd(DateTime::Now());
    const EventPicture& banner = event_.rows.back().banner;
    RemotePicture::Show(*_eventImage, banner.kind, banner.name);
    Update();
}

Image& EventQuestCell::CloneImageOnly() {
    Image& banner = *_eventImage;
    banner.takesTouch = false;
    _limit->Destroy();
    const auto all = object().Components();
    for (Component* component : std::vector(all.begin(), all.end()))
        if (component != &banner) component->Destroy();
    return banner;
}

void EventQuestCell::Update() {
    const int64_t seconds = _limitTime.SecondsSince(DateTime::Now());
    if (std::exchange(shownSeconds_, seconds) == seconds) return;
    const std::optional<std::string> text = RemainingTimeText(seconds);
    _limit->SetActive(text.has_value());
    if (text) _limitText->text = *text;
}

void EventQuestCell::OnClick() { onSelect_(event_.OpenRows(DateTime::Now()), *_eventImage); }
