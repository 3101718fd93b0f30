/*
 * Measures sounds and brings them to a common loudness. The same measurement serves twice:
 * `writeSound` derives its gain from the raw samples, and `check` then holds the file, read back
 * after coding, against the recipe. Loudness is the root mean square of the loudest 100 ms, in dB
 * of full scale. Whatever misses throws a bare reason, to which `writeSound` adds the path after
 * removing the file.
 */
#include "sound_file.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <memory>
#include <numbers>
#include <stdexcept>

namespace content {
namespace {

constexpr double kHighestPeak = -3;
constexpr double kEffectLoudness = -18;
constexpr double kMusicLoudness = -24;  // also what plays on and on
constexpr double kLoudnessSlack = 1.5;
// What lies above 5 kHz must stay this many dB under the sound's peak.
constexpr double kShrillBelowPeak = 30;
constexpr double kEvenSlack = 1.5;

struct CloseFile {
    void operator()(SNDFILE* file) const { sf_close(file); }
};
using File = std::unique_ptr<SNDFILE, CloseFile>;

// The floor gives silence -120 dB instead of minus infinity, so that levels can still be
// subtracted and compared.
double decibel(double value) {
    return 20 * std::log10(std::max(value, 1e-6));
}

double peakOf(const std::vector<float>& samples) {
    double peak = 0;
    for (float x : samples) peak = std::max(peak, std::abs(static_cast<double>(x)));
    return peak;
}

// Loudest or quietest average over stretches of this length.
std::pair<double, double> averages(const float* samples, size_t size, double ms) {
    // A sound shorter than the stretch is averaged as a whole. The sum of squares slides along:
    // each step adds the sample that enters and drops the one that leaves, and nothing counts
    // until the first stretch is full.
    const size_t length = std::min(size, soundFrames(ms));
    double sum = 0, quietest = 1e9, loudest = 0;
    for (size_t i = 0; i < size; ++i) {
        sum += static_cast<double>(samples[i]) * samples[i];
        if (i >= length) sum -= static_cast<double>(samples[i - length]) * samples[i - length];
        if (i + 1 < length) continue;
        quietest = std::min(quietest, sum);
        loudest = std::max(loudest, sum);
    }
    // Rounding can leave the sliding sum a little below zero, which the square root would turn
    // into NaN.
    const auto level = [&](double s) {
        return decibel(std::sqrt(std::max(s, 0.0) / std::max<size_t>(length, 1)));
    };
    return {level(quietest), level(loudest)};
}

// Eighth-order Butterworth: 48 dB an octave, so that only what really lies above counts.
// The end is heard before the start: a loop has no start, and other sounds end in silence.
std::vector<float> above(const std::vector<float>& sound, double hz) {
    const size_t lead = std::min(sound.size(), soundFrames(20));
    std::vector<float> samples(sound.end() - lead, sound.end());
    samples.insert(samples.end(), sound.begin(), sound.end());
    const double turn = 2 * std::numbers::pi * hz / kSoundRate;
    for (int section = 0; section < 4; ++section) {
        // The cosine is 1/(2Q) of one pole pair: about 0.98, 0.83, 0.56 and 0.20 for the four
        // sections. Only together do they give the flat Butterworth curve, so none can be dropped
        // or changed alone.
        const double alpha = std::sin(turn) * std::cos(std::numbers::pi * (2 * section + 1) / 16);
        const double a0 = 1 + alpha, a1 = -2 * std::cos(turn) / a0, a2 = (1 - alpha) / a0;
        const double b = (1 + std::cos(turn)) / 2 / a0;
        double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        for (float& sample : samples) {
            const double x = sample, y = b * (x - 2 * x1 + x2) - a1 * y1 - a2 * y2;
            x2 = x1, x1 = x, y2 = y1, y1 = y;
            sample = static_cast<float>(y);
        }
    }
    // Removes the lead again, and with it the filters' swing from their empty start, which would
    // count as shrill.
    samples.erase(samples.begin(), samples.begin() + lead);
    return samples;
}

// Turns the sound down around each peak that is too high, softly enough not to be heard.
void limitPeaks(std::vector<float>& samples, double highest) {
    const int size = static_cast<int>(samples.size()), reach = static_cast<int>(soundFrames(4));
    const auto around = [&](int i, const auto& visit) {
        for (int j = std::max(i - reach, 0); j <= std::min(i + reach, size - 1); ++j) visit(j);
    };
    // Each sample that is too high spreads its factor 4 ms both ways, where the lowest factor
    // wins. The mean over the same reach then softens the edges and still holds the peak: for a
    // peak of 1.0 and a `highest` of 0.5, all factors around it are at most 0.5, and so is their
    // mean. Spread and mean must therefore use the same reach.
    std::vector<double> most(size, 1);
    for (int i = 0; i < size; ++i)
        if (const double factor = highest / std::abs(samples[i]); factor < 1)
            around(i, [&](int j) { most[j] = std::min(most[j], factor); });
    for (int i = 0; i < size; ++i) {
        double sum = 0, count = 0;
        around(i, [&](int j) { sum += most[j], ++count; });
        samples[i] *= sum / count;
    }
}

void write(const std::vector<float>& samples, const std::filesystem::path& file) {
    const bool mp3 = file.extension() == ".mp3";
    SF_INFO info{.samplerate = kSoundRate, .channels = 1};
    info.format = mp3 ? SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III : SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    File out(sf_open(file.c_str(), SFM_WRITE, &info));
    if (!out) throw std::runtime_error(std::string("cannot be written: ") + sf_strerror(nullptr));
    if (mp3) {
        int mode = SF_BITRATE_MODE_VARIABLE;
        double smallest = 0;  // the best quality
        sf_command(out.get(), SFC_SET_BITRATE_MODE, &mode, sizeof mode);
        sf_command(out.get(), SFC_SET_COMPRESSION_LEVEL, &smallest, sizeof smallest);
    }
    const auto size = static_cast<sf_count_t>(samples.size());
    // Closing by hand catches errors that show only when the last data go out. `release` keeps the
    // deleter from closing the file a second time.
    if (sf_writef_float(out.get(), samples.data(), size) != size || sf_close(out.release()) != 0)
        throw std::runtime_error("cannot be written completely");
}

[[noreturn]] void miss(const char* format, double is, double wanted) {
    char text[160];
    std::snprintf(text, sizeof text, format, is, wanted);
    throw std::runtime_error(text);
}

// A click at the seam is a bend sharper than any in the sound around it.
void checkSeam(const std::vector<float>& samples, Span loop) {
    // Joins the 50 ms before the loop's end to the 50 ms after its start, as they are heard. The
    // loop must be at least 50 ms long and lie within the sound.
    const size_t start = soundFrames(loop.from), end = soundFrames(loop.to), near = soundFrames(50);
    std::vector<float> joined(samples.begin() + (end - near), samples.begin() + end);
    joined.insert(joined.end(), samples.begin() + start, samples.begin() + start + near);
    // Zero on a straight line: 0, 0.1, 0.2 gives 0, while 0, 0.1, 0 gives 0.2.
    const auto bend = [&](size_t i) { return std::abs(joined[i - 1] - 2.0 * joined[i] + joined[i + 1]); };
    double usual = 0;
    for (size_t i = 1; i + 1 < joined.size(); ++i)
        if (i + 1 < near || i > near) usual = std::max(usual, bend(i));
    // The two bends that reach across the seam were left out of `usual`. The small addend lets a
    // nearly silent seam pass, where `usual` is close to 0.
    const double seam = std::max(bend(near - 1), bend(near));
    if (seam > 1.2 * usual + 1e-4) miss("clicks where it loops: bend of %.5f, around it %.5f", seam, usual);
}

double loudnessOf(const SoundRecipe& recipe) {
    return (recipe.loop ? kMusicLoudness : kEffectLoudness) + recipe.louder;
}

void check(const SoundRecipe& recipe, const std::vector<float>& samples) {
    const size_t frames = soundFrames(recipe.ms);
    // Comes first, as the steps below reach into the samples at offsets taken from the recipe.
    if (samples.size() != frames) miss("has %.0f samples instead of %.0f", samples.size(), frames);

    const SoundFacts facts = measureSound(samples);
    if (facts.peak > kHighestPeak) miss("has a peak of %.1f dB, above %.1f", facts.peak, kHighestPeak);
    const double wanted = loudnessOf(recipe);
    if (std::abs(facts.loudest - wanted) > kLoudnessSlack)
        miss("has a loudness of %.1f dB instead of %.1f; are its peaks too sharp?", facts.loudest, wanted);
    if (facts.shrill > facts.peak - kShrillBelowPeak)
        miss("is shrill: above 5 kHz it reaches %.1f dB, its peak is %.1f", facts.shrill, facts.peak);

    if (recipe.loop) {
        checkSeam(samples, *recipe.loop);
    } else {
        // The stretch is as long as the piece, so there is just one average and `first` would be
        // the same.
        const double start = averages(samples.data(), soundFrames(20), 20).second;
        if (start < facts.loudest - 30)
            miss("starts with silence: %.1f dB, its loudest is %.1f", start, facts.loudest);
        const size_t tail = soundFrames(10);
        const double end = averages(samples.data() + samples.size() - tail, tail, 10).second;
        if (end > facts.loudest - 20)
            miss("is cut off: it ends at %.1f dB, its loudest is %.1f", end, facts.loudest);
    }
    if (recipe.even) {
        const size_t from = soundFrames(recipe.even->from), to = soundFrames(recipe.even->to);
        const auto [quietest, loudest] = averages(samples.data() + from, to - from, 50);
        if (loudest - quietest > 2 * kEvenSlack)
            miss("is uneven: between %.1f and %.1f dB", quietest, loudest);
    }
}

}  // namespace

SoundFacts measureSound(const std::vector<float>& samples) {
    return {decibel(peakOf(samples)), averages(samples.data(), samples.size(), 100).second,
            decibel(peakOf(above(samples, 5000)))};
}

std::vector<float> readSound(const std::filesystem::path& file) {
    SF_INFO info{};
    File in(sf_open(file.c_str(), SFM_READ, &info));
    if (!in) throw std::runtime_error(file.string() + ": " + sf_strerror(nullptr));
    if (info.channels != 1 || info.samplerate != kSoundRate)
        throw std::runtime_error(file.string() + ": is not mono at 44.1 kHz");
    std::vector<float> samples(info.frames);
    // `info.frames` is what the file announces. Cutting to what was really read lets the check see
    // the true length.
    samples.resize(sf_readf_float(in.get(), samples.data(), info.frames));
    return samples;
}

void writeSound(const SoundRecipe& recipe, std::vector<float> samples, const std::filesystem::path& file) {
    const SoundFacts raw = measureSound(samples);
    const double wanted = loudnessOf(recipe);
    const double highest = kHighestPeak - 0.3;  // coding adds a little
    // Without `louder`, the peak limits the gain: a loudest of -20 and a peak of -4 want +2 dB to
    // reach -18, but get 0.7, which ends at -19.3 and within the slack. With `louder`, the full
    // gain is applied and `limitPeaks` takes down what sticks out.
    const double gain =
        recipe.louder > 0 ? wanted - raw.loudest : std::min(wanted - raw.loudest, highest - raw.peak);
    for (float& x : samples) x *= std::pow(10.0, gain / 20);
    if (recipe.louder > 0) limitPeaks(samples, std::pow(10.0, highest / 20));

    std::filesystem::create_directories(file.parent_path());
    try {
        write(samples, file);
        check(recipe, readSound(file));
    } catch (const std::runtime_error& error) {
        std::filesystem::remove(file);
        throw std::runtime_error(file.string() + ": " + error.what());
    }
}

}  // namespace content
