// One event in the list: its banner, and the time until its last difficulty ends.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/quest/event/event_list.h"

class EventQuestCell : public Component {
    FIELDS(EventQuestCell, Component,
        (Ref<Image>, _eventImage)
        (Ref<Object>, _plate)  // takes the banner's place, and its touches, until that has come
        (Ref<Text>, _name)     // on the plate
        (Ref<Object>, _limit)
        (Ref<Text>, _limitText))
    ACTIONS(EventQuestCell, OnClick)

    using OnSelect = Callback<const ListedEvent&, Image&>;  // hears of a tap, with the banner

    void Init(ListedEvent event, OnSelect onSelect);
    // Leaves nothing of this cell but its banner.
    Image& CloneImageOnly();

    void Update() override;
    void OnClick();

  private:
    ListedEvent event_{};
    OnSelect onSelect_;
    DateTime shownAt_;
};
