// Speaks Japanese words that are written as they sound, such as "ari'gatoo".
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "pack/sounds/sound_filter.h"

struct Syllable {
    std::string letters;
    float height;  // of its pitch: 0 is low, 1 is high, and the end of a question is higher
};
// The syllables of a word, all equally long: "i", "k", "ka", "i". There are none if it isn't a word.
std::vector<Syllable> Syllables(std::string_view word);

struct SpeechSound;

// Turns an even tone into a word, as the mouth does with the tone of the throat.
class Mouth {
  public:
    // Says the word in so many seconds. The `brightness` is 1 for a young woman, more for a child.
    Mouth(std::string_view word, float seconds, float brightness);
    // Moves on to a `time` in seconds. Call it once for each `soundBlock`.
    void Move(float time);
    // How high the tone should be now: the `height` of the syllable, or on the way there.
    float Height() const { return height_; }
    // Returns a sample of the word, made of one of the throat's tone and one of noise.
    float Next(float tone, float noise);

  private:
    struct Step {
        const SpeechSound* sound;
        std::array<float, 3> resonances;
        float end, height;
    };
    std::vector<Step> steps_;
    size_t at_ = 0;
    float brightness_, voice_ = 0, breath_ = 0, hiss_ = 0, height_ = 0, before_ = 0;
    std::array<float, 3> resonances_;
    std::array<SoundFilter, 5> filters_;
    SoundFilter hissing_;
};
