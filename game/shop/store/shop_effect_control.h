// Shows for a moment that something has changed hands.
#pragma once

#include "engine/ui/text.h"

class ShopEffectControl : public Component {
    FIELDS(ShopEffectControl, Component,
        (Ref<Object>, _receipt)
        (Ref<Text>, _receiptText))

    void ShowReceipt(std::string text);
};
