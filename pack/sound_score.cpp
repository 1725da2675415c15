#include "pack/sound_score.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/text.h"

namespace {

template <class Owner>
struct Setting {
    std::string_view name;
    std::vector<float Owner::*> values;  // those left out at the end keep their defaults
};

const Setting<SoundScore> kScoreSettings[] = {
    {"tempo", {&SoundScore::tempo}},
    {"bar", {&SoundScore::bar}},
    {"loudness", {&SoundScore::loudness}},
    {"room", {&SoundScore::roomSeconds, &SoundScore::roomColour}},
    {"echo", {&SoundScore::echoStep, &SoundScore::echoFeedback}},
};

using Instrument = SoundInstrument;
const Setting<Instrument> kInstrumentSettings[] = {
    {"envelope", {&Instrument::attack, &Instrument::decay, &Instrument::sustain, &Instrument::release}},
    {"sweep", {&Instrument::sweepSemitones, &Instrument::sweepSeconds}},
    {"glide", {&Instrument::glideSeconds}},
    {"vibrato", {&Instrument::vibratoSemitones, &Instrument::vibratoRate}},
    {"voices", {&Instrument::voices, &Instrument::cents}},
    {"overtones", {&Instrument::ratio, &Instrument::depth}},
    {"width", {&Instrument::width}},
    {"drive", {&Instrument::drive}},
    {"breath", {&Instrument::breath}},
    {"volume", {&Instrument::volume}},
    {"pan", {&Instrument::pan}},
    {"room", {&Instrument::room}},
    {"echo", {&Instrument::echo}},
    {"transpose", {&Instrument::transpose}},
    {"arpeggio", {&Instrument::arpeggio}},
    {"strum", {&Instrument::strum}},
};

const std::pair<std::string_view, SoundWave::Kind> kWaves[] = {
    {"sine", SoundWave::Kind::Sine},     {"triangle", SoundWave::Kind::Triangle},
    {"square", SoundWave::Kind::Square}, {"saw", SoundWave::Kind::Saw},
    {"noise", SoundWave::Kind::Noise},   {"bell", SoundWave::Kind::Bell},
    {"string", SoundWave::Kind::String},
};

const std::pair<std::string_view, Instrument::Filter> kFilters[] = {
    {"low", Instrument::Filter::Low},
    {"band", Instrument::Filter::Band},
    {"high", Instrument::Filter::High},
};

const std::pair<std::string_view, std::vector<int>> kChords[] = {
    {"", {0, 4, 7}},         {"m", {0, 3, 7}},         {"5", {0, 7}},       {"7", {0, 4, 7, 10}},
    {"m7", {0, 3, 7, 10}},   {"maj7", {0, 4, 7, 11}},  {"sus2", {0, 2, 7}}, {"sus4", {0, 5, 7}},
    {"add9", {0, 4, 7, 14}}, {"madd9", {0, 3, 7, 14}}, {"dim", {0, 3, 6}},  {"6", {0, 4, 7, 9}},
};

template <class Table>
auto Find(const Table& table, std::string_view name) {
    return std::find_if(std::begin(table), std::end(table),
                        [&](const auto& entry) { return entry.first == name; });
}

// A number, or a fraction such as 3/16.
std::optional<float> Number(std::string_view text) {
    const size_t slash = text.find('/');
    auto number = ToNumber(text.substr(0, slash));
    if (number && slash != std::string_view::npos) {
        auto below = ToNumber(text.substr(slash + 1));
        if (!below || *below == 0) return {};
        number = *number / *below;
    }
    if (!number) return {};
    return static_cast<float>(*number);
}

// Reads "c", "f#" or "Bb" off the front of `text`, as semitones above C.
std::optional<int> Letter(std::string_view& text) {
    static constexpr int semitones[] = {9, 11, 0, 2, 4, 5, 7};
    if (text.empty()) return {};
    const char letter = text[0] | 0x20;
    if (letter < 'a' || letter > 'g') return {};
    int pitch = semitones[letter - 'a'];
    text.remove_prefix(1);
    // "b4" is a B, "bb4" a B flat
    if (text.starts_with('#') || text.starts_with('b')) {
        pitch += text[0] == '#' ? 1 : -1;
        text.remove_prefix(1);
    }
    return pitch;
}

class Reader {
  public:
    explicit Reader(SoundScore& score) : score_(score) {}

    Outcome Read(std::string_view text) {
        for (const std::string& whole : Split(text, '\n')) {
            ++line_;
            std::string_view line = whole;
            // A sharp follows its letter, a comment a blank.
            for (size_t at = 0; at < line.size(); ++at)
                if (line[at] == '#' && (at == 0 || line[at - 1] == ' ')) line = line.substr(0, at);
            std::vector<std::string> words;
            for (std::string& word : Split(line, ' '))
                if (!Trim(word).empty()) words.emplace_back(Trim(word));
            if (words.empty()) continue;
            const bool indented = line[0] == ' ' || line[0] == '\t';
            std::string error = indented ? ReadInner(words) : ReadOuter(words);
            if (!error.empty()) return Outcome::Failed(fmt::format("line {}: {}", line_, error));
        }
        return Finish();
    }

  private:
    using Words = std::vector<std::string>;

    std::string ReadOuter(const Words& words) {
        const std::string& what = words[0];
        instrument_ = nullptr;
        part_ = nullptr;
        inCast_ = what == "cast";
        if (inCast_) return "";
        if (what == "sound" || what == "loop" || what == "chain") return ReadPlan(words);
        if (what == "instrument" || what == "part") {
            if (words.size() < 2) return what + " needs a name";
            if (what == "part") {
                part_ = &score_.parts[words[1]];
                return "";
            }
            // "instrument bright like soft" begins as a copy
            instrument_ = &score_.instruments[words[1]];
            if (words.size() < 4) return "";
            auto model = score_.instruments.find(words[3]);
            if (model == score_.instruments.end()) return "no instrument " + words[3];
            *instrument_ = model->second;
            return "";
        }
        return Set(kScoreSettings, score_, words);
    }

    std::string ReadInner(const Words& words) {
        if (instrument_) return ReadInstrument(words);
        if (part_) return ReadNotes(words);
        if (!inCast_ || words.size() != 2) return "what does this line belong to?";
        cast_.emplace_back(words[0], words[1]);
        return "";
    }

    template <class Table, class Owner>
    std::string Set(const Table& table, Owner& owner, const Words& words) {
        for (const auto& setting : table) {
            if (setting.name != words[0]) continue;
            if (words.size() - 1 > setting.values.size()) return words[0] + " has too many values";
            for (size_t i = 1; i < words.size(); ++i) {
                auto value = Number(words[i]);
                if (!value) return words[i] + " is no number";
                owner.*setting.values[i - 1] = *value;
            }
            return "";
        }
        return "what is " + words[0] + "?";
    }

    std::string ReadInstrument(const Words& words) {
        if (words[0] == "around" && words.size() == 2) {
            auto note = Note(words[1]);
            if (!note) return words[1] + " is no note";
            instrument_->around = *note;
            return "";
        }
        if (words[0] == "wave" && words.size() > 1) {
            auto kind = Find(kWaves, words[1]);
            if (kind == std::end(kWaves)) return "no wave " + words[1];
            SoundWave wave{kind->second};
            for (size_t i = 2; i < words.size(); ++i) {
                auto value = Number(words[i]);
                if (!value) return words[i] + " is no number";
                const bool signedNumber = words[i][0] == '+' || words[i][0] == '-';
                (signedNumber ? wave.semitones : wave.level) = *value;
            }
            instrument_->waves.push_back(wave);
            return "";
        }
        if (words[0] == "filter" && words.size() > 1) {
            auto kind = Find(kFilters, words[1]);
            if (kind == std::end(kFilters)) return "no filter " + words[1];
            instrument_->filter = kind->second;
            static const Setting<Instrument> rest[] = {
                {"filter",
                 {&Instrument::cutoff, &Instrument::resonance, &Instrument::cutoffOctaves,
                  &Instrument::cutoffSeconds}}};
            Words values = words;
            values.erase(values.begin() + 1);
            return Set(rest, *instrument_, values);
        }
        return Set(kInstrumentSettings, *instrument_, words);
    }

    std::string ReadPlan(const Words& words) {
        if (words.size() < 3) return words[0] + " needs a path and its parts";
        SoundPlan plan;
        plan.ending = words[0] == "sound"  ? SoundPlan::Ending::Sound
                      : words[0] == "loop" ? SoundPlan::Ending::Loop
                                           : SoundPlan::Ending::Chain;
        plan.path = words[1];
        plan.parts.assign(words.begin() + 2, words.end());
        if (plan.path.find('*') == std::string::npos) {
            score_.plans.push_back(plan);
            return "";
        }
        for (const auto& [number, singer] : cast_) {
            SoundPlan sung = plan;
            sung.path = Replace(plan.path, "*", number);
            sung.singer = singer;
            score_.plans.push_back(sung);
        }
        return "";
    }

    static std::optional<float> Note(std::string_view text) {
        auto letter = Letter(text);
        auto octave = ToInt(text);
        if (!letter || !octave) return {};
        return static_cast<float>(*letter + 12 * (*octave + 1));
    }

    // The notes of "Dm7", each in the octave that is nearest to the middle.
    static std::vector<float> Chord(std::string_view text, float around) {
        std::vector<float> pitches;
        auto root = Letter(text);
        auto kind = Find(kChords, text);
        if (!root || kind == std::end(kChords)) return {};
        for (int semitones : kind->second) {
            const auto pitch = static_cast<float>(*root + semitones);
            pitches.push_back(pitch + 12 * std::round((around - pitch) / 12));
        }
        std::sort(pitches.begin(), pitches.end());
        // Two neighbours would grate.
        for (size_t i = 1; i < pitches.size(); ++i)
            if (pitches[i] - pitches[i - 1] < 1.5f) pitches[i] -= 12;
        std::sort(pitches.begin(), pitches.end());
        return pitches;
    }

    // One line of a part: an instrument, and what it does step by step.
    std::string ReadNotes(const Words& words) {
        const std::string& name = words[0];
        auto found = score_.instruments.find(name);
        if (found == score_.instruments.end() && name != "singer") return "no instrument " + name;
        static const Instrument singer;
        const Instrument& instrument = name == "singer" ? singer : found->second;

        double& at = lengths_[{part_, name}];
        double step = 1.0 / 8;
        for (size_t i = 1; i < words.size(); ++i) {
            std::string_view word = words[i];
            if (word == "|") {
                if (!IsWholeBars(at)) return fmt::format("the bar before word {} is not full", i + 1);
            } else if (word == "%") {
                RepeatBar(name, at);
            } else if (word.find('/') != std::string_view::npos) {
                auto length = Number(word);
                if (!length || *length <= 0) return words[i] + " is no step";
                step = *length;
            } else if (word.find_first_not_of("xXo.-") == std::string_view::npos) {
                for (char stroke : word) {
                    if (stroke == '-')
                        Hold(name, at, step);
                    else if (stroke != '.')
                        Add(name, at, step, {instrument.around},
                            stroke == 'X'   ? 1
                            : stroke == 'x' ? 0.75f
                                            : 0.45f,
                            "");
                    at += step;
                }
            } else {
                const float loudness = word.ends_with('!') ? 1 : word.ends_with('?') ? 0.45f : 0.75f;
                if (loudness != 0.75f) word.remove_suffix(1);
                const size_t colon = word.find(':');
                const std::string vowels(colon == std::string_view::npos ? "" : word.substr(colon + 1));
                word = word.substr(0, colon);
                std::vector<float> pitches;
                if (word[0] >= 'A' && word[0] <= 'G')
                    pitches = Chord(word, instrument.around);
                else
                    for (const std::string& single : Split(word, '+')) {
                        auto pitch = Note(single);
                        if (!pitch) return words[i] + " is no note";
                        pitches.push_back(*pitch);
                    }
                if (pitches.empty()) return words[i] + " is no chord";
                Add(name, at, step, pitches, loudness, vowels);
                at += step;
            }
        }
        part_->length = std::max(part_->length, at);
        return "";
    }

    bool IsWholeBars(double length) const {
        const double bars = length / score_.bar;
        return std::abs(bars - std::round(bars)) < 1e-4;
    }

    void Add(const std::string& name, double at, double step, const std::vector<float>& pitches,
             float loudness, const std::string& vowels) {
        auto& notes = part_->notes;
        float from = pitches[0];
        for (const SoundNote& note : notes)
            if (note.instrument == name) from = note.pitch;
        for (float pitch : pitches) notes.push_back({name, at, step, pitch, from, loudness, vowels});
    }

    void Hold(const std::string& name, double at, double step) {
        for (SoundNote& note : part_->notes)
            if (note.instrument == name && std::abs(note.start + note.length - at) < 1e-6)
                note.length += step;
    }

    void RepeatBar(const std::string& name, double& at) {
        const size_t count = part_->notes.size();
        for (size_t i = 0; i < count; ++i) {
            SoundNote note = part_->notes[i];
            if (note.instrument != name || note.start < at - score_.bar - 1e-6) continue;
            note.start += score_.bar;
            part_->notes.push_back(note);
        }
        at += score_.bar;
    }

    // Lines of whole bars are played again until their part is full.
    Outcome Finish() {
        for (const auto& [key, length] : lengths_) {
            if (!IsWholeBars(length)) continue;
            SoundPart& part = *key.first;
            const size_t count = part.notes.size();
            for (double offset = length; length > 0 && offset < part.length - 1e-6; offset += length)
                for (size_t i = 0; i < count; ++i) {
                    SoundNote note = part.notes[i];
                    note.start += offset;
                    if (note.instrument == key.second && note.start < part.length - 1e-6)
                        part.notes.push_back(note);
                }
        }
        for (const SoundPlan& plan : score_.plans) {
            for (const std::string& part : plan.parts)
                if (!score_.parts.contains(part)) return Outcome::Failed(plan.path + ": no part " + part);
            if (!plan.singer.empty() && !score_.instruments.contains(plan.singer))
                return Outcome::Failed(plan.path + ": no instrument " + plan.singer);
        }
        return {};
    }

    SoundScore& score_;
    int line_ = 0;
    Instrument* instrument_ = nullptr;
    SoundPart* part_ = nullptr;
    bool inCast_ = false;
    std::vector<std::pair<std::string, std::string>> cast_;
    std::map<std::pair<SoundPart*, std::string>, double> lengths_;  // how far each line of each part has come
};

}  // namespace

Outcome ReadScore(std::string_view text, SoundScore& score) { return Reader(score).Read(text); }
