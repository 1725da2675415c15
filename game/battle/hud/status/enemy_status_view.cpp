#include "game/battle/hud/status/enemy_status_view.h"

#include "engine/anim/sprite_animation.h"
#include "engine/ui/canvas_group.h"
#include "game/battle/engine/battle_information.h"
#include "game/battle/hud/battle_scene_control_inspector.h"
#include "game/battle/hud/hud_util.h"

namespace battle {

// The panels of a boss's parts appear and disappear together with the boss's own.
BattleCharacterStatus* EnemyStatusView::Enemy() const {
    const BattleInformation* battle = BattleInformation::Instance;
    if (!battle || !battle->m_CurrentWave) return nullptr;
    const auto* hud = object().GetInParents<BattleSceneControlInspector>();
    const auto hasCome = [hud](const BattleCharacterStatus& enemy) {
        return !hud || !hud->arrivals.IsAwaited(enemy);
    };
    const BattleWaveStatus& wave = *battle->m_CurrentWave;
    BattleCharacterStatus* boss = wave.Boss();
    if (!boss) {
        BattleCharacterStatus* enemy = wave.At(m_Index);
        return enemy && hasCome(*enemy) ? enemy : nullptr;
    }
    if (!hasCome(*boss) || !wave.IsSortieCharacter(boss)) return nullptr;
    if (m_Index == 0) return boss;
    return wave.At(m_Index <= wave.GetCharacterIndex(boss) ? m_Index - 1 : m_Index);
}

void EnemyStatusView::Update() {
    BattleInformation* battle = BattleInformation::Instance;
    if (!battle) return;
    BattleCharacterStatus* enemy = Enemy();
    const bool isLeaving = enemy == m_OldTargetCharacter &&
                           (m_DispShieldGaugeRatio > 0 || battle->m_CurrentWave->IsSortieCharacter(enemy));
    if (!enemy || !(enemy->IsAlive() || isLeaving)) {
        if (m_OldTargetCharacter) Disable();
        return;
    }
    if (enemy != m_OldTargetCharacter) Enable(*enemy);
    UpdateGauge(*enemy);
    auto& group = *Get<CanvasGroup>();
    group.takesTouch = !battle->m_CurrentWave->IsStandbyCharacter(enemy);
    group.alpha = group.takesTouch ? 1 : 0.5f;
    Show(m_Lockon, battle->m_Lockon.LockonTarget() == enemy);
    Show(m_NowHeatEffect, enemy->IsBoss() && enemy->m_IsHeat);
    Show(m_NowBreakEffect, enemy->IsBoss() && enemy->m_IsBreak);
}

void EnemyStatusView::Enable(BattleCharacterStatus& enemy) {
    m_OldTargetCharacter = &enemy;
    m_DispShieldGaugeRatio = enemy.ShieldRatio();
    m_DispHeatGaugeRatio = enemy.AbilityGaugeRatio();
    m_DispBreakGaugeRatio = enemy.GuardGaugeRatio();
    ShowChildren(object(), true);
    Show(m_Icon, true);

    const SpritePtr header =
        LoadSprite("otherdl/battle/en_header/header_{:04}_{:02}", enemy.m_TextureID, enemy.m_SubCharacterID);
    if (m_Icon) m_Icon->sprite = header;
    if (Object* light = header && m_NowHeatEffect ? m_NowHeatEffect->Find("iconLight_instance") : nullptr)
        light->Get<SpriteAnimation>()->SetPicture(0, header);
    if (m_Name) m_Name->text = enemy.m_CharacterName;
    m_Attribute->sprite = LoadSprite("Battle/Sprites/ability/1120_enemy_attribute_{:02}",
                                     static_cast<int>(enemy.m_TovAttribute));
    ShowWeaknesses(enemy.m_WeakAttributes);
    m_StatusConditionView->Setup(enemy);
}

void EnemyStatusView::Disable() {
    m_OldTargetCharacter = nullptr;
    ShowChildren(object(), false);
    Show(m_Icon, false);
    m_StatusConditionView->Disable();
}

void EnemyStatusView::ShowWeaknesses(const WeakAttribute& table) {
    using enum WeaponType;
    std::array weapons{ZAN, DA, SHI, DAN, KOU, SO};
    std::ranges::sort(weapons, {}, [&](WeaponType weapon) {
        return std::pair(-table.Percentage(weapon).value_or(0), weapon);
    });
    for (const Ref<Image>& mark : m_WeakMarks) mark->sprite = nullptr;
    auto mark = m_WeakMarks.begin();
    for (const WeaponType weapon : weapons)
        if (mark != m_WeakMarks.end() && RateOf(weapon, table) == WeaponRateEffect::Up)
            (*mark++)->sprite = WeaponMark(weapon, WeaponRateEffect::Up);
}

// The break gauge fills as the guard wears down.
void EnemyStatusView::UpdateGauge(const BattleCharacterStatus& enemy) {
    m_DispShieldGaugeRatio = Approach(m_DispShieldGaugeRatio, enemy.ShieldRatio(), ShieldGaugeSpeed);
    m_DispHeatGaugeRatio = Approach(m_DispHeatGaugeRatio, enemy.AbilityGaugeRatio(), HeatGaugeSpeed);
    m_DispBreakGaugeRatio = Approach(m_DispBreakGaugeRatio, enemy.GuardGaugeRatio(), BreakGaugeSpeed);
    m_ShieldGauge->fillAmount = m_DispShieldGaugeRatio;
    if (m_HeatGauge) m_HeatGauge->fillAmount = enemy.IsBoss() ? m_DispHeatGaugeRatio : 0;
    if (m_BreakGauge) m_BreakGauge->fillAmount = enemy.IsBoss() ? 1 - m_DispBreakGaugeRatio : 0;
}

void EnemyStatusView::OnSelectLockon() {
    if (BattleCharacterStatus* enemy = Enemy()) BattleInformation::Instance->m_Lockon.SetLockonTarget(enemy);
}

}  // namespace battle
