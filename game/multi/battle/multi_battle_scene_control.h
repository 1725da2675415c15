// The controller of a battle that a room fights. Every member plays the whole battle with his own team; this one tells
// the others what that does, and takes in what theirs have done: their heals and effects as they arrive, their damage
// between two actions. It cannot be paused, skipped or continued, and runs at the room's speed.
#pragma once

#include "game/battle/control/battle_scene_control.h"
#include "game/multi/battle/battle_sharing.h"
#include "game/multi/battle/room_blows.h"
#include "game/multi/battle/room_panel.h"

namespace battle {

class MultiBattleSceneControl : public BattleSceneControl {
    FIELDS(MultiBattleSceneControl, BattleSceneControl, )

    void ConfigButtonClick() override;
    void SkipEnable() override {}
    void OnDamage(const BattleAttackStatus::Damage& hit, Object* number) override;

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

  protected:
    void MeetWave() override;
    void PlayNextScene() override;
    void SendQuestResult(const BattleOutcome& outcome) override;

  private:
    void ShareConditions();
    // None when the room is gone, after the own battle's end, and while another's effect is applied.
    PlayerState* Sharer() const;

    std::vector<RoomBlow> BlowsFromRoomMembers() const;
    void OnLogEntry(int ownerId, const BattleLogEntry& entry);
    void OnHealFromRoomMember(int heal);
    void AddBuffFromRoomMember(BattleCharacterStatus* fighter, const MstAbilityEffect& effect,
                               const BattleLogEntry& entry);
    void Apply(BattleCharacterStatus& fighter, int value);

    void LineDisconnection();
    void LineDisconnectionClose();

    std::optional<BattleSharing> sharing_;
    Ref<RoomPanel> panel_;
    bool isTakingEffect_ = false;
    bool isLineLost_ = false;
};

}  // namespace battle
