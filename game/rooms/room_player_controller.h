// A member's state as an object of the room: the own one is fed by the screens and the battle, a copy by its stream. It
// passes on what is to be shown to whichever of them has left its call here; of a copy no more phrases and entries than
// an honest member writes, since each takes time to show.
#pragma once

#include "engine/scene/callback.h"
#include "game/rooms/player/player_state.h"
#include "game/rooms/room_object.h"
#include "game/rooms/service/allowance.h"

class RoomPlayerController : public RoomObject, public PlayerState {
    FIELDS(RoomPlayerController, RoomObject, )

    // Each is given the member's actor number first. A chat id is 0 or more, and may still name no phrase.
    static inline Callback<int, int> onRoomChat;
    static inline Callback<int, int> onBattleChat;
    static inline Callback<int, float> onBattleHp;
    static inline Callback<int, const BattleLogEntry&> onBattleLog;

    // Honest members write a few a second. What has waited for a program that stood still comes at once.
    static constexpr Allowance::Rate noticeRate{.perSecond = 10, .mostSaved = 100};

    void WriteState(RoomStream& stream) override { Write(stream); }
    void ReadState(RoomStream& stream) override { Read(stream); }

  private:
    void ReceiveChat(int chatId) override { Tell(onRoomChat, chatId); }
    void ReceiveBattleChat(int chatId) override { Tell(onBattleChat, chatId); }
    void ReceiveBattleHp() override { onBattleHp(_ownerId, _hp); }
    void ReceiveLog(const BattleLogEntry& entry) override { Tell(onBattleLog, entry); }
    bool IsInBattle() const override { return bool(onBattleLog); }

    void Tell(auto& listener, const auto& notice) {
        if (isMine || MayTell()) listener(_ownerId, notice);
    }
    bool MayTell();

    Allowance notices_;
};
