#include "game/rewards/select/present_select_content.h"

#include "game/parts/rewards/reward_picture.h"

void PresentSelectContent::SetPresent(const Candidate& candidate, Callback<> tapped) {
    _presentMstId = candidate.mstId;
    _callback = std::move(tapped);
    _face->object().SetActive(bool(candidate.card));
    if (candidate.card) return _face->Show(candidate.card);
    RewardPicture::Show(*_itemIcon, candidate.AsItem());
}
