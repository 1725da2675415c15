// One member of the team on the result screen: its card, the gauge of its experience, and what it was in the battle.
#pragma once

#include "game/api/endpoints/quests.h"
#include "game/parts/card_face.h"
#include "game/parts/rewards/exp_gauge.h"

class ResultTeamIcon : public Component {
    FIELDS(ResultTeamIcon, Component,
        (Ref<CardFace>, m_Face)
        (Ref<ExpGauge>, m_ExpGauge)       // writes the level too; its object is the bar
        (Ref<Object>, m_MVPAnime)
        (Ref<Object>, m_SupportIcon)
        (Ref<Object>, m_FriendPoint)      // a win brings bond points;
        (Ref<Object>, m_MVPFriendPoint))  // this one is the best's

    enum class Role { Member, Mvp, Supporter };

    // Hides the icon until it is opened.
    void SetCharacterInfo(const ResponseQuestResult::UserDeckInfo& member, double gain, Role role,
                          bool hasWon);
    void PlayOpenAnimation();
    void PlayLevelupAnimation();

  private:
    Role role_ = Role::Member;
};
