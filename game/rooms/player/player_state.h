// All that one member tells the others, and the stream in which it travels: his phrases, his team's shield, the last
// entries of his battle log, the damage he has dealt, and who he is. It knows no scene; `RoomPlayerController` shows it.
#pragma once

#include "game/rooms/player/battle_log_entry.h"
#include "game/rooms/player/damage_table.h"
#include "game/rooms/service/room_stream.h"

class PlayerState {
  public:
    static constexpr size_t LOG_KEEP_NUM = 10;
    static constexpr int NoChat = -1;

    DamageTable _totalDamageDictionary;
    float _hp = 1;  // of the whole team, from 1 to 0; one that has retreated never comes back
    int _userId = 0;
    std::string _userName;
    int _userLevel = 0;
    int _leaderId = 0;
    std::string _deckData;

    virtual ~PlayerState() = default;

    // The owner's. A phrase travels in the next write only.
    void SendChat(int chatId);
    void SendBattleChat(int chatId);
    void SendBattleHp(float ratio) { _hp = ratio; }
    void SendDamageAdd(int damage, int wave, int target);  // below 0 when the enemy was healed
    void SendHealAdd(int heal);
    void SendAbilityEffectAdd(int effectId, int value, int playId, int wakeUpType);
    void SendEnemyEffectAdd(int effectId, int wave, int target, int value, int playId, int wakeUpType);
    void Write(RoomStream& stream);

    // A copy's. It ends at the first value that is not of its type.
    void Read(RoomStream& stream);

  protected:
    // Phrases and entries are told on both ends: as they are sent, and as they are read.
    virtual void ReceiveChat(int chatId) {}
    virtual void ReceiveBattleChat(int chatId) {}
    virtual void ReceiveBattleHp() {}
    virtual void ReceiveLog(const BattleLogEntry& entry) {}
    virtual bool IsInBattle() const { return true; }  // until then entries wait in the owner's log

  private:
    void Append(BattleLogEntry entry);
    void ReadLog(std::string_view text);

    int _chatId = NoChat, _battleChatId = NoChat;
    int _logIndex = 0;  // the last entry written, or the highest that was read
    std::vector<std::string> _battleLogList;
};
