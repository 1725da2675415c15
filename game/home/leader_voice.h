// What wardens say on the home screen, to be heard and to be read in a bubble: a greeting when the player arrives, and an
// answer to a touch that suits the time of day.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/routine.h"
#include "engine/ui/text.h"

struct SpokenLine : Record {
    FIELDS(SpokenLine, Record,
        (int, character)
        (std::string, voice)
        (std::string, text))
};

class LeaderVoice : public Component {
    FIELDS(LeaderVoice, Component,
        (Ref<Object>, _bubble)
        (Ref<Text>, _text)
        (std::vector<SpokenLine>, _lines))

    void Greet(int character);
    // Whoever is on the card; nobody when one of them is 0.
    void Answer(const std::vector<int>& characters);
    void Hush();  // somebody else stands there now

    static std::span<const std::string_view> VoicesAt(int hour);

  private:
    void Speak(int character, std::string_view voice);
    Routine ShowBubble(std::string text);
    void CloseBubble();

    int shown_ = 0;  // bubbles so far: a newer one outlives the time of the one before it
};
