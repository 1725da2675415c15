// What a room does to sound: it answers in echoes, and rings.
#pragma once

#include "pack/sounds/sound_synth.h"

// Adds repeats of `in` to `out`, from side to side, each darker and softer than the one before.
void AddEcho(const StereoSamples& in, double seconds, float feedback, StereoSamples& out);

// Adds the ringing of a room that takes `seconds` to fall silent; `colour` is the highest frequency that lasts.
void AddRoom(const StereoSamples& in, float seconds, float colour, StereoSamples& out);
