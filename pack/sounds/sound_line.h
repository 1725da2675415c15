// What one instrument plays in one part of a score, and how that is written: "1/8 g4 b4! - . | Em7 | %".
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct SoundNote {
    double start = 0, length = 0;  // in whole notes
    float pitch = 60;              // in semitones; 60 is the middle C
    float from = 60;               // the pitch before it
    float loudness = 1;
    float slide = 0;     // to where its pitch goes while it lasts
    std::string vowels;  // what is sung, such as "ai", or "tai" after a consonant
};

class SoundLine {
  public:
    // Adds what the words say behind what is there. `around` is the pitch of drum strokes and the middle of chords,
    // `bar` the length of one. Returns what is wrong, if anything.
    std::string Add(std::span<const std::string> words, float around, double bar);
    // A line of whole bars starts again until `length` is full.
    void Fill(double length, double bar);

    double Length() const { return length_; }
    const std::vector<SoundNote>& Notes() const { return notes_; }

  private:
    void AddNotes(const std::vector<float>& pitches, double step, float loudness, float slide = 0,
                  std::string vowels = "");
    void Hold(double step);
    void Repeat(double from, double to, double offset);

    double length_ = 0;
    std::vector<SoundNote> notes_;
};

// A number, or a fraction such as 3/16.
std::optional<float> ToFraction(std::string_view text);
// The pitch of "c4", "f#5" or "bb3".
std::optional<float> ToPitch(std::string_view note);
