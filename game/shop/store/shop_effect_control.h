// How the shop comes and goes, and how it shows that something has changed hands.
#pragma once

#include "engine/ui/text.h"
#include "game/ui/frame/effect_control.h"

class ShopEffectControl : public EffectControl {
    FIELDS(ShopEffectControl, EffectControl,
        (std::vector<Ref<Object>>, _parts)  // each unfolds by itself
        (std::vector<Ref<Image>>, _pictures)
        (Ref<Object>, _receipt)
        (Ref<Text>, _receiptText))

    void ShowReceipt(std::string text);

  protected:
    Plan MakePlan() override;
};
