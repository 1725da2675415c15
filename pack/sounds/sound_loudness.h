// How loud ears find a sound, as ITU-R BS.1770 measures it, in LUFS; and how it gets a loudness.
#pragma once

#include "pack/sounds/sound_synth.h"

// Of a whole piece of music, its pauses left out.
double IntegratedLoudness(const StereoSamples& samples);

// Of the loudest 400 ms: what counts of a short sound.
double LoudestMoment(const StereoSamples& samples);

// Makes `measure` find `loudness`. Peaks are turned down for as long as they last, so that nothing clips. A loop's end
// still fits its beginning.
void SetLoudness(StereoSamples& samples, double (*measure)(const StereoSamples&), double loudness);
