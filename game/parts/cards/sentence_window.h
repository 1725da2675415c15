// Words to be read at rest, each sentence on its own line where the panel has room for that. Only what needs more lines
// than there are runs through in a single one. Its template is "Common/Parts/Cards/SentenceWindow".
#pragma once

#include "engine/ui/text.h"

class SentenceWindow : public Component {
    FIELDS(SentenceWindow, Component,
        (Ref<Text>, _text)
        (Ref<Text>, _ticker))

    void Show(const std::string& words);

  private:
    bool Fits(std::string words);
};
