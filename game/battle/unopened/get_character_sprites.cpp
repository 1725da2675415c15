#include "game/battle/unopened/get_character_sprites.h"

#include "game/battle/engine/battle_status_manager.h"
#include "game/battle/hud/hud_util.h"

namespace battle {

void GetCharacterSprites::Awake() {
    if (!m_TargetImage) m_TargetImage = Get<Image>();
    if (m_TargetImage) m_TargetImage->sprite = GetSprite();
}

SpritePtr GetCharacterSprites::GetSprite() const {
    if (BattleStatusManager::Team.WaveCount() == 0 || m_SpriteType == SpriteType::SortieAttribute)
        return nullptr;
    const BattleWaveStatus& team = *BattleStatusManager::Team.m_TeamWaves.front();
    const bool waits = m_SpriteType == SpriteType::SubCharacterSprite;
    const BattleCharacterStatus* member = team.At(waits ? team.GetCharacterIndexFromStandby(m_SpriteIndex)
                                                        : team.GetCharacterIndexFromSortie(m_SpriteIndex));
    if (!member) return nullptr;
    if (waits) return LoadSprite("Battle/Sprites/1120_icon/1120_footer_sub_ch_{:02}", member->m_TextureID);
    return FooterSprite(member->m_TextureID,
                        m_SpriteType == SpriteType::SortieSprite ? Footer::Healthy : Footer::Highlight);
}

}  // namespace battle
