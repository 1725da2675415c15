// One character in the carousel: a standing picture that breathes, is lit and largest in the middle of the screen, and
// has a name plate that slides in there. Whoever rests there and may be visited has a sign that invites the tap.
#pragma once

#include "engine/scene/tween.h"
#include "engine/ui/widgets/button.h"
#include "game/data/user/cards.h"

class StandCharaManager : public Component {
    FIELDS(StandCharaManager, Component,
        (Ref<Button>, _standChara)  // narrower than the picture, whose wings reach over the neighbours
        (Ref<Image>, _picture)
        (Ref<Object>, _invitation)
        (Ref<Image>, _name))

    static constexpr float NAME_START_POS_X = -54, NAME_STOP_POS_X = -14;
    static constexpr float NAME_MOVE_TIME = 0.6f, NAME_FADE_TIME = 0.5f;

    static std::string PictureOf(int characterId);  // of one who is released
    // One who is not released yet is a shadow without a name.
    void Create(const TrnCharacterData& character);
    void SetOpenCharaName();
    void SetCloseCharaName();
    // `places` from the middle; they duck as the drawer opens over their heads.
    void StandOff(float places, float drawerOpenness);

    int _id = 0;

  private:
    // A y or z of 0 stays as it is.
    void SetCharaNameLocalScale(float x, float y, float z);
    void setCharaNameLocalPos(bool isMove, float x, float y = 0, float z = 0);

    bool isReleased_ = false;
    Tween fade_;
};
