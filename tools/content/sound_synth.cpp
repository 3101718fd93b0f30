/*
 * Renders a recipe into one buffer: each layer walks through its steps, an instrument builds each
 * tone by itself, and the tone is added at its time. Echo and closing fade work on the finished
 * sum. Each layer draws from its own Chance, seeded by its position, so changing one layer leaves
 * the random numbers of the others alone. When the loop spans the whole sound, the buffer is a
 * ring: tails run on at its start, and there is no closing fade.
 */
#include "sound_synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <random>

namespace content {
namespace {

using Samples = std::vector<double>;

constexpr double kTurn = 2 * std::numbers::pi;
constexpr double kBrightest = 4500;  // Hz; partials fade towards it, above they would sound shrill

// The same numbers on every machine, which the standard distributions don't promise.
class Chance {
  public:
    explicit Chance(unsigned seed) : m_engine(seed) {}
    // The engine yields 32 bits, so this lies from 0 to just below 1. Each call uses up a number,
    // so the order of the calls is part of the sound.
    double unit() { return m_engine() / 4294967296.0; }
    double around() { return 2 * unit() - 1; }

  private:
    std::mt19937 m_engine;
};

// Second-order filter whose frequency may move while it runs.
class Filter {
  public:
    // Must run before the first sample. It leaves the filter's memory alone, so it can be called
    // again midway. The cap at 0.45 of the sample rate keeps the tangent away from its pole at
    // half the rate.
    void tune(double hz) {
        m_g = std::tan(std::numbers::pi * std::min(hz, 0.45 * kSoundRate) / kSoundRate);
        m_a = 1 / (1 + m_g * (m_g + kDamping));
    }
    // `low` and `high` each move the filter on by one sample, so one filter serves one of them,
    // once a sample.
    double low(double x) {
        run(x);
        return m_lowOut;
    }
    double high(double x) {
        run(x);
        return x - kDamping * m_bandOut - m_lowOut;
    }

  private:
    static constexpr double kDamping = std::numbers::sqrt2;
    void run(double x) {
        m_bandOut = m_a * (m_band + m_g * (x - m_low));
        m_lowOut = m_low + m_g * m_bandOut;
        m_band = 2 * m_bandOut - m_band;
        m_low = 2 * m_lowOut - m_low;
    }
    double m_g = 0, m_a = 0, m_band = 0, m_low = 0, m_bandOut = 0, m_lowOut = 0;
};

// Rises from 0 to 1 along half a cosine, with 0.5 in the middle. Parts outside 0 to 1 are clamped,
// which `addPartial` relies on.
double smooth(double part) {
    return 0.5 - 0.5 * std::cos(std::numbers::pi * std::clamp(part, 0.0, 1.0));
}

// A length of 0 skips its loop and so leaves that end untouched. Fades that overlap in a short
// tone multiply.
void fade(Samples& tone, double inMs, double outMs) {
    const size_t in = std::min(soundFrames(inMs), tone.size()),
                 out = std::min(soundFrames(outMs), tone.size());
    for (size_t i = 0; i < in; ++i) tone[i] *= smooth(static_cast<double>(i) / in);
    for (size_t i = 0; i < out; ++i) tone[tone.size() - 1 - i] *= smooth(static_cast<double>(i) / out);
}

void setLoudness(Samples& tone, double rms) {
    double sum = 0;
    for (double x : tone) sum += x * x;
    if (sum == 0) return;
    const double scale = rms / std::sqrt(sum / tone.size());
    for (double& x : tone) x *= scale;
}

// Takes the slow swelling out of a noise that goes round and round.
void level(Samples& ring) {
    // Divides each sample by the root mean square of the 30 ms around it, wrapping at both ends.
    // `size` is added before `half` is taken off because the indices are unsigned. The result goes
    // to a second buffer, as the sliding sum still needs the old values.
    const size_t size = ring.size(), half = std::min(soundFrames(15), size / 2);
    double sum = 0;
    for (size_t i = 0; i < 2 * half; ++i) {
        const double x = ring[(i + size - half) % size];
        sum += x * x;
    }
    Samples even(size);
    for (size_t i = 0; i < size; ++i) {
        even[i] = ring[i] / std::sqrt(std::max(sum, 1e-12) / (2 * half));
        const double leaves = ring[(i + size - half) % size], enters = ring[(i + half) % size];
        sum += enters * enters - leaves * leaves;
    }
    ring = std::move(even);
}

// Noise between two frequencies. With a period it repeats exactly, also across its end.
Samples noise(Tone band, double slide, double grain, size_t frames, size_t period, Chance& chance) {
    const bool repeats = period > 0 && frames >= period;
    Samples raw(repeats ? period : frames);
    // The chance that a sample is a crackle: a grain of 441 fills one in a hundred and leaves the
    // others 0.
    const double share = grain > 0 ? grain / kSoundRate : 1;
    for (double& x : raw) x = share == 1 || chance.unit() < share ? chance.around() : 0;

    std::array<Filter, 2> high;
    std::array<Filter, 3> low;
    const size_t lead = repeats ? period : 0;  // lets the filters settle into the repetition
    Samples out(raw.size());
    for (size_t i = 0; i < lead + raw.size(); ++i) {
        if (i % 32 == 0) {
            // The band moves by equal ratios: a slide of 2 stands at 1.41 halfway. Repeating noise
            // ignores the slide, since a moved band wouldn't fit its own start.
            const double bend = repeats ? 1 : std::pow(slide, static_cast<double>(i) / raw.size());
            for (Filter& f : high) f.tune(band.from * bend);
            for (Filter& f : low) f.tune(std::min(band.to * bend, 3200.0));
        }
        double x = raw[i % raw.size()];
        for (Filter& f : high) x = f.high(x);
        for (Filter& f : low) x = f.low(x);
        if (i >= lead) out[i - lead] = x;
    }
    if (repeats) {
        level(out);
        Samples unrolled(frames);
        for (size_t i = 0; i < frames; ++i) unrolled[i] = out[i % period];
        out = std::move(unrolled);
    }
    setLoudness(out, 0.2);
    return out;
}

// Adds a tone that falls to a twentieth within `ms`.
void addPartial(Samples& tone, double hz, double gain, double ms) {
    // Full gain up to 2500 Hz, half at 3500, nothing from `kBrightest` on.
    gain *= smooth((kBrightest - hz) / 2000);
    // Factor for one sample: after `ms` the product is exp(-3), about 0.05.
    const double fall = std::exp(-3000 / (ms * kSoundRate));
    for (size_t i = 0; i < tone.size(); ++i, gain *= fall)
        tone[i] += gain * std::sin(kTurn * hz * i / kSoundRate);
}

Samples wood(double hz, double ms, Chance& chance) {
    // At 2.2 times `ms` the tone has fallen to about exp(-6.6), or 0.0014, so little is left to
    // cut.
    Samples tone(soundFrames(2.2 * ms));
    const double fall = std::exp(-3000 / (ms * kSoundRate));
    double phase = 0, gain = 0.8;
    for (size_t i = 0; i < tone.size(); ++i, gain *= fall) {
        const double sharp = 0.12 * std::exp(-250.0 * i / kSoundRate);  // a knock starts above its note
        // The phase is added up because the frequency changes; computing it from the time would
        // bend the pitch wrongly.
        phase += kTurn * hz * (1 + sharp) / kSoundRate;
        tone[i] = gain * std::sin(phase);
    }
    addPartial(tone, 2.6 * hz, 0.22, 0.35 * ms);
    Samples click = noise({700, 2400}, 1, 0, soundFrames(9), 0, chance);
    fade(click, 0.7, 8);
    for (size_t i = 0; i < std::min(click.size(), tone.size()); ++i) tone[i] += 0.5 * click[i];
    fade(tone, 0.8, 0.5 * ms);
    return tone;
}

Samples box(double hz, double ms, Chance& chance) {
    Samples tone(soundFrames(2.2 * ms));
    addPartial(tone, hz, 0.5, ms);
    addPartial(tone, hz * 1.0012, 0.2, ms);  // barely out of tune: the tone shimmers
    addPartial(tone, 2.8 * hz, 0.13, 0.45 * ms);
    addPartial(tone, 5.4 * hz, 0.05, 0.2 * ms);
    Samples pluck = noise({600, 2000}, 1, 0, soundFrames(7), 0, chance);
    fade(pluck, 1, 6);
    for (size_t i = 0; i < std::min(pluck.size(), tone.size()); ++i) tone[i] += 0.15 * pluck[i];
    fade(tone, 2, 0.8 * ms);
    return tone;
}

Samples glide(Tone pitch, size_t frames, bool reed) {
    Samples tone(frames);
    double phase = 0;
    for (size_t i = 0; i < frames; ++i) {
        // Equal ratios in equal times: from 400 to 100 Hz it passes 200 halfway. Both ends must be
        // above 0.
        const double hz = pitch.from * std::pow(pitch.to / pitch.from, static_cast<double>(i) / frames);
        phase += kTurn * hz / kSoundRate;
        tone[i] = 0.6 * std::sin(phase);
        if (!reed) continue;
        // Odd partials with changing sign and 1/n² strength lean towards a triangle wave. At 1000
        // Hz only the third sounds, as the fifth would pass `kBrightest`.
        for (int n = 3, sign = -1; n <= 7 && n * hz < kBrightest; n += 2, sign = -sign)
            tone[i] += sign * 0.6 / (n * n) * std::sin(n * phase);
    }
    return tone;
}

Samples play(const SoundLayer& layer, Tone pitch, size_t period, Chance& chance) {
    // `in` and `out` are shares of `ms`, used where the layer sets no fade. Wood and box pass 0,
    // having faded their tones themselves.
    const auto shaped = [&](Samples tone, double ms, double in, double out) {
        fade(tone, layer.fadeIn.value_or(in * ms), layer.fadeOut.value_or(out * ms));
        return tone;
    };
    switch (layer.instrument) {
        case Instrument::Wood:
            return shaped(wood(pitch.from, layer.ms.value_or(70), chance), 0, 0, 0);
        // A tone at 262 Hz or below rings 1200 ms, one at 1048 Hz 600 ms, and none under 400
        // unless the layer says so.
        case Instrument::Box: {
            // Long teeth ring longer.
            const double ring = std::clamp(1200 * std::sqrt(262 / pitch.from), 400.0, 1200.0);
            return shaped(box(pitch.from, layer.ms.value_or(ring), chance), 0, 0, 0);
        }
        case Instrument::Paper: {
            const double ms = layer.ms.value_or(200);
            return shaped(noise(pitch, layer.slide, layer.grain, soundFrames(ms), period, chance), ms, 0.3,
                          0.7);
        }
        case Instrument::Drop: {
            const double ms = layer.ms.value_or(120);
            return shaped(glide(pitch, soundFrames(ms), false), ms, 0.05, 0.9);
        }
        case Instrument::Reed: {
            const double ms = layer.ms.value_or(300);
            // A reed takes its end from `slide`; the `to` of its pitch goes unused.
            const Tone bent{pitch.from, pitch.from * layer.slide};
            return shaped(glide(bent, soundFrames(ms), true), ms, 0.1, 0.2);
        }
    }
    return {};
}

void addLayer(Samples& sound, const SoundRecipe& recipe, const SoundLayer& layer, Chance& chance) {
    // Noise repeats with the loop's length, so that it runs on unbroken when the program jumps
    // back.
    const size_t period = recipe.loop ? soundFrames(recipe.loop->to - recipe.loop->from) : 0;
    const size_t count = layer.steps.size() * layer.times;
    double at = layer.at;
    for (size_t n = 0; n < count; ++n) {
        const double part = count > 1 ? static_cast<double>(n) / (count - 1) : 0;
        const double every = layer.every.at(part);
        for (const Tone& pitch : layer.steps[n % layer.steps.size()]) {
            const double bend = 1 + 0.03 * layer.vary * chance.around();
            const double gain = pitch.gain * layer.gain.at(part) * (1 + layer.vary * chance.around());
            // At most a quarter of a step, and not added to `at`, so delays don't pile up over the
            // row.
            const double late = 0.25 * layer.vary * every * chance.unit();
            const Samples tone = play(layer, {pitch.from * bend, pitch.to * bend}, period, chance);
            const size_t start = soundFrames(at + late);
            for (size_t i = 0; i < tone.size(); ++i) {
                size_t where = start + i;
                if (recipe.loopsWhole()) where %= sound.size();  // what rings on is heard at the start
                if (where >= sound.size()) break;
                sound[where] += gain * tone[i];
            }
        }
        at += every;
    }
}

// Four damped echoes that never meet, thickened by two short ones.
class Room {
  public:
    double hear(double x) {
        double sum = 0;
        for (Echo& e : m_walls) {
            // A reference into the ring: it first yields what went in one line length ago, then
            // takes the new sample. The walls answer after 30 to 45 ms.
            double& back = e.line[e.at];
            // Smooths what goes back into the line, so high tones die away sooner than low ones.
            e.dull += 0.45 * (back - e.dull);
            sum += back;
            back = x + 0.72 * e.dull;
            e.at = (e.at + 1) % e.line.size();
        }
        sum /= 4;
        for (Echo& e : m_corners) {
            double& back = e.line[e.at];
            // An all-pass: it spreads the echo in time without favouring a frequency. `back` must
            // be read for `out` before it is overwritten.
            const double out = back - 0.5 * sum;
            back = sum + 0.5 * out;
            sum = out;
            e.at = (e.at + 1) % e.line.size();
        }
        return sum;
    }

  private:
    struct Echo {
        explicit Echo(size_t size) : line(size) {}
        Samples line;
        size_t at = 0;
        double dull = 0;
    };
    std::array<Echo, 4> m_walls{Echo(1327), Echo(1523), Echo(1789), Echo(1999)};
    std::array<Echo, 2> m_corners{Echo(241), Echo(557)};
};

void addRoom(Samples& sound, const SoundRecipe& recipe) {
    if (recipe.room == 0) return;
    Room room;
    if (recipe.loopsWhole())
        for (double x : sound) room.hear(x);  // the end is still in the room when the start plays
    for (double& x : sound) x += recipe.room * room.hear(x);
}

}  // namespace

std::vector<float> renderSound(const SoundRecipe& recipe) {
    Samples sound(soundFrames(recipe.ms));
    unsigned seed = 1;
    for (const SoundLayer& layer : recipe.layers) {
        Chance chance(seed++);
        addLayer(sound, recipe, layer, chance);
    }
    addRoom(sound, recipe);
    // Comes after the room, so that the echo is faded too. In a whole loop a fade would leave a
    // dip at the seam.
    if (!recipe.loopsWhole()) fade(sound, 0, recipe.fadeOut);
    return {sound.begin(), sound.end()};
}

}  // namespace content
