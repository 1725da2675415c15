// Makes the game's music and effects from the scores in `content/sound`.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/outcome.h"
#include "pack/sounds/sound_synth.h"

struct RenderedSound {
    std::string path;  // as the game asks for it: "Audio/..." in the app package, all else a bundle
    StereoSamples samples;
};

// All sounds of one score. The same text gives the same samples.
Outcome RenderScore(std::string_view text, std::vector<RenderedSound>& sounds);

// An Ogg Vorbis file; the same samples give the same bytes.
std::string ToOgg(const StereoSamples& samples);
