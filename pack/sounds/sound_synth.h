// Turns one note of an instrument into samples.
#pragma once

#include <vector>

#include "engine/sound/playback.h"
#include "pack/sounds/sound_score.h"

// Interleaved left and right.
using StereoSamples = std::vector<float>;

// Adds the note to `out`, beginning `start` seconds in. `out` grows as far as the note rings.
void PlayNote(const SoundInstrument& instrument, const SoundNote& note, double start, double seconds,
              StereoSamples& out);
