// Fetches the pictures of a draw's cards in one batch, behind the connecting mark, and keeps them until the next draw:
// so the show and the screen behind it have them at once. What did not come is asked for again by whoever shows it.
#pragma once

#include <vector>

#include "engine/scene/callback.h"
#include "engine/scene/object.h"
#include "engine/scene/routine.h"
#include "game/assets/loading/asset_bundle_multi_loader.h"
#include "game/data/card/card.h"

class DrawPictures : public Component {
    FIELDS(DrawPictures, Component, )

    static constexpr double patienceSeconds = 10;  // the draw is paid, and the show can do without pictures

    void DownloadResources(const std::vector<Card>& cards, Callback<> done);  // done in any case
    void ReleasedSprite() { pictures_.clear(); }

  private:
    void Fetch(const std::string& bundle, const std::string& name);
    Routine GiveUpLater();
    Routine Finish();

    Callback<> done_;
    std::vector<SpritePtr> pictures_;
    Ref<Object> _connecting;
};
