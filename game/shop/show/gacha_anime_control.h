// The show of a draw. The draw screen takes the template "Gacha/Show/Show" in, as the last child of its canvas; it
// neither shows nor takes touches until it plays.
#pragma once

#include <vector>

#include "engine/scene/callback.h"
#include "engine/scene/component.h"
#include "game/api/endpoints/gacha.h"

class GachaAnimeControl : public Component {
    FIELDS(GachaAnimeControl, Component, )

    // Fetches the cards' pictures behind the connecting mark, then calls `animationStart`, whether they came or not.
    // It holds them until the next draw, so that RemotePicture has them at once.
    void SetAnimationData(std::vector<TrnResultData> resultDataArray, bool isJikuuseiGacha,
                          Callback<> animationStart);
    // `onUpdate` runs when the curtain opens; `oncomplete` when the player leaves, and the frame unfolds again.
    void PlayAnimation(Callback<> oncomplete, Callback<> onUpdate);

    std::vector<TrnResultData> _resultData;  // of several copies, the first that is opened becomes the new one
};
