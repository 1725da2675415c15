// A member's state as an object of the room: the own one is fed by the screens and the battle, a copy by its stream. It
// passes on what is to be shown to whichever of them has left its call here.
#pragma once

#include "engine/scene/callback.h"
#include "game/rooms/player/player_state.h"
#include "game/rooms/room_object.h"

class RoomPlayerController : public RoomObject, public PlayerState {
    FIELDS(RoomPlayerController, RoomObject, )

    // Each is given the member's actor number first. A chat id is 0 or more, and may still name no phrase.
    static inline Callback<int, int> onRoomChat;
    static inline Callback<int, int> onBattleChat;
    static inline Callback<int, float> onBattleHp;
    static inline Callback<int, const BattleLogEntry&> onBattleLog;

    void WriteState(RoomStream& stream) override { Write(stream); }
    void ReadState(RoomStream& stream) override { Read(stream); }

  private:
    void ReceiveChat(int chatId) override { onRoomChat(_ownerId, chatId); }
    void ReceiveBattleChat(int chatId) override { onBattleChat(_ownerId, chatId); }
    void ReceiveBattleHp() override { onBattleHp(_ownerId, _hp); }
    void ReceiveLog(const BattleLogEntry& entry) override { onBattleLog(_ownerId, entry); }
    bool IsInBattle() const override { return bool(onBattleLog); }
};
