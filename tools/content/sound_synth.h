#pragma once

#include <optional>
#include <string>
#include <vector>

namespace content {

constexpr int kSoundRate = 44100;

inline size_t soundFrames(double ms) {
    return static_cast<size_t>(ms * kSoundRate / 1000 + 0.5);
}

enum class Instrument {
    Wood,   // a knock: one damped tone and a click
    Box,    // a tooth of a music box
    Paper,  // noise between two frequencies
    Drop,   // a sine sliding from one frequency to another
    Reed,   // a soft held tone
};

// A note has the same frequency twice; paper and drop have two.
struct Tone {
    double from = 0;
    double to = 0;
    double gain = 1;
};

// A first and a last value; what lies between is spread evenly.
struct Ramp {
    double first = 0;
    double last = 0;
    double at(double part) const { return first + (last - first) * part; }
};

// One instrument playing a row of steps. Each step holds what sounds together;
// an empty one is a rest.
struct SoundLayer {
    Instrument instrument = Instrument::Wood;
    std::vector<std::vector<Tone>> steps;
    int times = 1;             // the row is played this often
    Ramp every;                // ms from one step to the next
    double at = 0;             // ms
    std::optional<double> ms;  // length of one tone; instruments have their own
    std::optional<double> fadeIn;
    std::optional<double> fadeOut;
    Ramp gain{1, 1};
    double vary = 0;   // 0 to 1: how far time, loudness and pitch stray
    double slide = 1;  // paper and reed end this many times higher
    double grain = 0;  // paper: crackles a second; 0 is smooth
};

struct Span {
    double from = 0;  // ms
    double to = 0;
};

struct SoundRecipe {
    std::string name;
    std::string to;  // file below assets/audios/
    double ms = 0;
    std::optional<Span> loop;  // the program jumps from its end to its start
    std::optional<Span> even;  // must be equally loud all through
    double fadeOut = 6;        // ms, keeps a cut tail from clicking
    double room = 0;           // 0 to 1: echo of a small wooden room
    double louder = 0;         // dB above the common loudness
    std::vector<SoundLayer> layers;

    bool loopsWhole() const { return loop && loop->from == 0 && loop->to == ms; }
};

// The recipe as samples, loudness as it comes. The same recipe always gives
// the same samples.
std::vector<float> renderSound(const SoundRecipe& recipe);

}  // namespace content
