// How a clip gets on with what else is heard, by its name.
#pragma once

#include <string_view>

struct SoundManner {
    // How loud the music stays while it plays. Whatever is a piece of its own has the music to itself.
    static float MusicBelow(std::string_view clip);

    // Who says it: a character has one mouth. Empty for what is no character's line.
    static std::string_view SpeakerOf(std::string_view clip);
    // An outcry in a fight, which matters less than a sentence.
    static bool IsOutcry(std::string_view clip);

    // A blow, another noise without a note, or an outcry: no two sound quite alike. All that has notes is in the key of
    // the music, and keeps its pitch.
    static bool Varies(std::string_view clip);
};
