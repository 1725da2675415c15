#include "game/quest/event/event_quest_cell.h"

#include "game/assets/remote_picture.h"
#include "game/data/server_clock.h"
#include "game/parts/remaining_time.h"

void EventQuestCell::Init(ListedEvent event, OnSelect onSelect) {
    event_ = std::move(event);
    onSelect_ = std::move(onSelect);
    _name->text = EventName(event_.rows);
    const EventPicture& banner = event_.rows.back().banner;
    RemotePicture::Show(*_eventImage, banner.kind, banner.name, RemotePicture::Hide,
                        {this, [this] { _plate->SetActive(false); }});
    Update();
}

Image& EventQuestCell::CloneImageOnly() {
    Image& banner = *_eventImage;
    banner.takesTouch = false;
    _plate->Destroy();
    _limit->Destroy();
    const auto all = object().Components();
    for (Component* component : std::vector(all.begin(), all.end()))
        if (component != &banner) component->Destroy();
    return banner;
}

void EventQuestCell::Update() {
    const DateTime now = ServerClock::Now();
    if (std::exchange(shownAt_, now) == now) return;
    const std::optional<DateTime> end = event_.LastEnd(now);
    const std::optional<std::string> text = end ? RemainingTimeText(end->SecondsSince(now)) : std::nullopt;
    _limit->SetActive(text.has_value());
    if (text) _limitText->text = *text;
}

void EventQuestCell::OnClick() { onSelect_(event_, *_eventImage); }
