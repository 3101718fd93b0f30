#pragma once

#include <filesystem>
#include <vector>

#include "sound_synth.h"

namespace content {

// What a finished sound measures, in dB below full scale.
struct SoundFacts {
    double peak = 0;
    double loudest = 0;  // average of the loudest 100 ms
    double shrill = 0;   // peak of what lies above 5 kHz
};

SoundFacts measureSound(const std::vector<float>& samples);

std::vector<float> readSound(const std::filesystem::path& file);

// Brings the samples to the common loudness, writes them as MP3 or WAV, reads
// the file back and checks it. A sound that misses its length, loop, loudness
// or brightness throws std::runtime_error with file and reason, and leaves no file.
void writeSound(const SoundRecipe& recipe, std::vector<float> samples, const std::filesystem::path& file);

}  // namespace content
