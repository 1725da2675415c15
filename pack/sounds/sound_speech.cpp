#include "pack/sounds/sound_speech.h"

#include <algorithm>
#include <regex>

#include "pack/sounds/sound_synth.h"

// How one or two letters are spoken. For some consonants the mouth first closes, then opens with a burst.
struct SpeechSound {
    std::string_view letters;
    float closed = 0, seconds = 0;  // how long; a vowel lasts until its syllable ends
    float voice = 0, breath = 0;    // how much of the throat's tone and of breath is heard
    // Of a man's mouth, in hertz. Without any, the mouth already has the shape for the vowel that follows.
    std::array<float, 3> resonances{};
    float hiss = 0, frequency = 0;  // of lips and teeth
};

namespace {

// The first that fits is used, so "sh" comes before "s".
constexpr SpeechSound speechSounds[] = {
    {"a", 0, 0, 1, 0, {800, 1250, 2600}},
    {"i", 0, 0, 1, 0, {270, 2350, 3100}},
    {"u", 0, 0, 1, 0, {320, 1200, 2400}},
    {"e", 0, 0, 1, 0, {430, 1980, 2600}},
    {"o", 0, 0, 1, 0, {430, 830, 2500}},
    {"k", 0.05f, 0.025f, 0, 0.3f, {}, 2, 1700},
    {"g", 0.03f, 0.018f, 0.4f, 0.1f, {}, 1.3f, 1700},
    {"sh", 0, 0.08f, 0, 0, {300, 2000, 2900}, 0.9f, 3000},
    {"s", 0, 0.08f, 0, 0, {320, 1600, 2600}, 0.5f, 7000},
    {"z", 0, 0.06f, 0.4f, 0, {280, 1600, 2600}, 0.25f, 6500},
    {"j", 0.02f, 0.05f, 0.4f, 0, {280, 2000, 2900}, 0.3f, 3300},
    {"ch", 0.045f, 0.045f, 0, 0, {300, 2000, 2900}, 1, 3000},
    {"ts", 0.04f, 0.045f, 0, 0, {320, 1600, 2600}, 0.6f, 6500},
    {"t", 0.05f, 0.025f, 0, 0.05f, {320, 1800, 2700}, 0.8f, 5000},
    {"d", 0.03f, 0.012f, 0.5f, 0, {250, 1800, 2700}, 0.3f, 4500},
    {"n", 0, 0.055f, 0.7f, 0, {180, 1600, 2600}},
    {"h", 0, 0.06f, 0, 0.25f, {}},
    {"f", 0, 0.065f, 0, 0.1f, {340, 1000, 2400}, 0.3f, 1500},
    {"b", 0.03f, 0.012f, 0.5f, 0, {200, 800, 2200}, 0.6f, 900},
    {"p", 0.05f, 0.02f, 0, 0.1f, {300, 800, 2200}, 0.5f, 900},
    {"m", 0, 0.06f, 0.7f, 0, {180, 900, 2200}},
    {"y", 0, 0.04f, 0.9f, 0, {270, 2300, 3000}},
    {"r", 0, 0.035f, 0.6f, 0, {350, 1300, 1800}},
    {"w", 0, 0.06f, 0.5f, 0, {300, 650, 2200}},
};
constexpr SpeechSound silent;
constexpr float womanToMan = 1.15f;  // how much higher the resonances of a woman are

// The sound with which these letters begin.
const SpeechSound& FirstSound(std::string_view letters) {
    return *std::ranges::find_if(speechSounds,
                                 [&](const SpeechSound& one) { return letters.starts_with(one.letters); });
}

// An "i" or "u" is only whispered between two sharp consonants, as in "shita", and in a last "su", as in "desu".
bool IsWhispered(std::string_view syllable, std::string_view next) {
    const auto isSharp = [](std::string_view one) { return one.find_first_of("ckpst") == 0; };
    return (syllable.ends_with('i') || syllable.ends_with('u')) &&
           (next.empty() ? syllable == "su" : isSharp(syllable) && isSharp(next));
}

}  // namespace

std::vector<Syllable> Syllables(std::string_view word) {
    // Letters such as "a", "kyo", "shi" and "n", or the first half of a double consonant; then marks for the pitch.
    static const std::regex pattern(
        R"(((?:[bghkmnpr]y?|[dfjstwyz]|[cs]h|ts)?[aiueo]|n|([bcdfghjkpstz])(?=(\2h?)))('?)(\?$)?)");
    constexpr float low = 0, high = 1, asking = 1.6f;
    std::vector<Syllable> syllables;
    bool hasFallen = false;
    std::cmatch found;
    for (const char *at = word.data(), *end = at + word.size(); at != end; at = found[0].second) {
        if (!std::regex_search(at, end, found, pattern, std::regex_constants::match_continuous)) return {};
        // The first half of a double consonant is the whole consonant: "sh" in "issho".
        const std::string letters = found[3].matched ? found[3] : found[1];
        const bool falls = found.length(4) > 0 && letters != "n";  // after an "n" the mark only separates
        const bool isHigh = falls || !(syllables.empty() || hasFallen);
        syllables.push_back({letters, found[5].matched ? asking : isHigh ? high : low});
        hasFallen |= falls;
    }
    return syllables;
}

// Lists what the mouth does. For "ka" it closes, opens with a burst, and takes the shape of the "a".
Mouth::Mouth(std::string_view word, float seconds, float brightness) : brightness_(womanToMan * brightness) {
    const std::vector<Syllable> syllables = Syllables(word);
    const float length = seconds / static_cast<float>(syllables.size());
    const float pace = std::min(1.0f, length / 0.125f);  // quick speech has quick consonants
    float end = 0;
    bool whispered = false;
    for (size_t i = 0; i < syllables.size(); ++i) {
        const auto& [letters, height] = syllables[i];
        whispered =
            !whispered && IsWhispered(letters, i + 1 < syllables.size() ? syllables[i + 1].letters : "");
        float time = end;
        end += length;
        const SpeechSound& vowel = FirstSound(letters.substr(letters.size() - 1));
        const auto add = [&](const SpeechSound& sound, float duration) {
            time += pace * duration;
            steps_.push_back({&sound, (sound.resonances[0] > 0 ? sound : vowel).resonances, time, height});
        };
        for (std::string_view rest = letters; !rest.empty();) {
            const SpeechSound& sound = FirstSound(rest);
            rest.remove_prefix(sound.letters.size());
            const bool isLast = rest.empty();
            if (isLast && whispered) {
                // Instead of the vowel, the hiss of the consonant goes on, or its breath.
                if (steps_.back().sound->breath > 0) add(FirstSound("h"), 0);
                break;
            }
            if (sound.closed > 0) add(silent, sound.closed);
            if (isLast && sound.closed > 0) break;  // the first half of a double consonant is a pause
            add(sound, sound.seconds);
        }
        steps_.back().end = end;
    }
    resonances_ = steps_[0].resonances;
    // The higher resonances are the same for all vowels.
    filters_[3].Set(brightness_ * 3000, 0.95f);
    filters_[4].Set(brightness_ * 3700, 0.95f);
}

void Mouth::Move(float time) {
    while (at_ + 1 < steps_.size() && time >= steps_[at_].end) ++at_;
    const auto& [sound, resonances, end, height] = steps_[at_];
    const auto approach = [](float& value, float goal, float seconds) {
        value += (goal - value) * std::min(1.0f, soundBlock / (soundRate * seconds));
    };
    approach(voice_, sound->voice, 0.005f);
    approach(breath_, sound->breath, 0.004f);
    approach(hiss_, sound->hiss, 0.003f);
    approach(height_, height, 0.02f);
    for (size_t i = 0; i < resonances.size() && resonances[i] > 0; ++i) {
        approach(resonances_[i], resonances[i], 0.012f);
        filters_[i].Set(brightness_ * resonances_[i], i == 0 ? 0.92f : 0.985f);
    }
    if (sound->hiss > 0) hissing_.Set(sound->frequency, 0.85f);
}

float Mouth::Next(float tone, float noise) {
    const float bright = 8 * (tone - 0.95f * before_);  // as it leaves the lips, which hold back low tones
    before_ = tone;
    float out = voice_ * bright + breath_ * noise;
    for (SoundFilter& filter : filters_) {
        filter.Run(out);
        out = filter.low;
    }
    hissing_.Run(noise);
    return out + hiss_ * hissing_.band;
}
