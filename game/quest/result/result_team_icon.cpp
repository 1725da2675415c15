#include "game/quest/result/result_team_icon.h"

#include "engine/scene/tween.h"
#include "game/data/master/master_tables.h"

void ResultTeamIcon::SetCharacterInfo(const ResponseQuestResult::UserDeckInfo& member, double gain, Role role,
                                      bool hasWon) {
    role_ = role;
    object().SetActive(false);
    m_Face->ShowTovCard(member.mst_tov_card_id);
    m_SupportIcon->SetActive(role == Role::Supporter);
    m_FriendPoint->SetActive(hasWon && role == Role::Member);
    m_MVPFriendPoint->SetActive(hasWon && role == Role::Mvp);

    const MstTovCard* card = MstData.mst_tov_card.Find(member.mst_tov_card_id);
    std::vector<result::LevelUpInfo> legs;
    if (card && role != Role::Supporter) legs = result::CardLegs(*card, member.level, member.exp, gain);
    m_ExpGauge->SetLegs(member.level, std::move(legs));
    m_ExpGauge->object().SetActive(role != Role::Supporter);
}

void ResultTeamIcon::PlayOpenAnimation() {
    object().SetActive(true);
    object().SetRotation(Quat::AngleAxis(90, {0, 1, 0}));
    Tween::Rotate(object(), {}, 1);
}

void ResultTeamIcon::PlayLevelupAnimation() {
    m_ExpGauge->PlayExpGaugeAnime();
    m_MVPAnime->SetActive(role_ == Role::Mvp);
}
