// One room in the lobby's list: its quest, its host, and how many are in it.
#pragma once

#include "engine/scene/callback.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/rooms/service/room_protocol.h"

class RoomCell : public Component {
    FIELDS(RoomCell, Component,
        (Ref<Image>, _enemyImage)
        (Ref<Text>, _questNameText)
        (Ref<Text>, _difficultyText)
        (Ref<Text>, _hostUserNameText)
        (Ref<Text>, _hostUserLevelText)
        (Ref<Text>, _memberNumText)
        (Ref<Object>, _lockMark))
    ACTIONS(RoomCell, OnSelect)

    void Set(const ListedRoom& room, int bossEnemyId, Callback<> onSelect);
    void OnSelect() { _onSelect(); }

  private:
    Callback<> _onSelect;
};
