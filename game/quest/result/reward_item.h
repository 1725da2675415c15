// One reward of the result screen: a small film, hidden until its turn, that brings the reward's picture in.
#pragma once

#include "engine/anim/sprite_animation.h"
#include "game/data/user/items.h"

class RewardItem : public Component {
    FIELDS(RewardItem, Component, )

    int ItemCount = 0;
    bool IsHostReward = false;

    void SetRewardInfo(const RewardInfo& reward, bool isHostReward);
    void PlayItemGetAnime() { object().SetActive(true); }
};
