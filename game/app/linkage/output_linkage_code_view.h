// Shows the ID and password that were issued for the other edition.
#pragma once

#include "engine/ui/text.h"
#include "game/api/endpoints/account.h"

class OutputLinkageCodeView : public Component {
    FIELDS(OutputLinkageCodeView, Component,
        (Ref<Text>, _expirationDate)
        (Ref<Text>, _code)
        (Ref<Text>, _password))
    ACTIONS(OutputLinkageCodeView, OnClickCopy)

    void Fill(const ResponseZemPublish& issued);
    void OnClickCopy();
};
