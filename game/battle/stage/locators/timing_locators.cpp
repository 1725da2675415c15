#include "game/battle/stage/locators/timing_locators.h"

#include "game/battle/engine/fighter/battle_character_status.h"
#include "game/battle/stage/nodes/node_movers.h"
#include "game/data/master/master_tables.h"

namespace battle {

void BattleTimingLocator::StartAllBack() {
    if (m_BattleWait) m_BattleWait->DisableAllCharacter();
    if (m_DefenseScene) m_DefenseScene->SetDefenseSceneOffset();
}

void BattleBossOffsetLocator::SetOffsetTarget(Object& character, Object* scene,
                                              BattleCharacterStatus* attacker,
                                              const BattleCharacterStatus& boss) {
    m_TargetChara = &character;
    m_SceneObject = scene;
    const MstEnemy* enemy = MstData.mst_enemy.Find(boss.m_CharacterID);
    m_Position = {0, enemy ? static_cast<float>(enemy->height) : 0, 0};
    const BattleWeaponStatus* inHand = attacker ? attacker->CurrentWeapon() : nullptr;
    const MstWeapon* weapon = inHand ? MstData.mst_weapon.Find(inHand->m_WeaponID) : nullptr;
    m_Frame = weapon ? weapon->attack_fps : 0;
}

void BattleBossOffsetLocator::OnStartOffset() {
    if (m_Frame == 0) return;
    if (m_TargetChara) m_TargetChara->Add<BattleOffsetMover>()->StartMove(m_Position, m_Frame);
    if (m_SceneObject) m_SceneObject->Add<BattleOffsetMover>()->StartMove(-m_Position, m_Frame);
}

}  // namespace battle
