// A sentence to be read at rest, in as many lines as its panel has room for; only a longer one runs through in a single
// line. Its template is "Common/Parts/Cards/SentenceWindow".
#pragma once

#include "engine/ui/text.h"

class SentenceWindow : public Component {
    FIELDS(SentenceWindow, Component,
        (Ref<Text>, _text)
        (Ref<Text>, _ticker))

    void Show(const std::string& sentence);
};
