/*
 * Renders one play of a sound slice by slice into a mix. The setters note what is wanted, and
 * addTo() carries it out: it moves the volume one step along its fade, makes a pending jump, then
 * lets add() resample the frames while the gain slides from where the last slice ended to its new
 * value. A voice that is over still needs calls of addTo() until it is silent.
 */
#include "engine/sound/voice.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace ruxi {

namespace {

// 245 frames at 44100 a second: about 5.56 ms.
constexpr double sliceTime = 1000.0 * SoundSlice().size() / mixRate;

// Years of the shortest sound.
constexpr std::int64_t endlessRounds = 1'000'000'000;

// A value that is no number counts as the least.
double limited(double value, double least, double most) {
    return value > least ? std::min(value, most) : least;
}

// 100 ms are 18 slices. Fractions are kept, and negative times count as 0.
double slices(double milliseconds) {
    return limited(milliseconds / sliceTime, 0, std::numeric_limits<double>::max());
}

// A smooth curve through b and c that heeds their neighbours.
float curve(float a, float b, float c, float d, float t) {
    // At t = 0 this is exactly b and at t = 1 exactly c, so neighbouring pieces join without a
    // step.
    return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
}

}  // namespace

// `loops` counts further rounds, so 2 gives three times the length. The members are set in the
// order of their declaration: volume_ has to stay before fadeTarget_ and gain_, and sound_ before
// all that read it.
Voice::Voice(std::shared_ptr<const SoundData> sound, const SoundOptions& options)
    : sound_(std::move(sound)),
      reader_(sound_),
      left_(sound_->length * (options.loops < 0 ? endlessRounds : options.loops + std::int64_t{1})),
      volume_(options.fadeIn > 0 ? 0 : limited(options.volume.value_or(1), 0, 1)),
      fadeTarget_(volume_),
      durationLeft_(options.duration ? slices(*options.duration) : std::numeric_limits<double>::infinity()),
      gain_(volume_) {
    if (options.fadeIn > 0) fade(options.fadeIn, options.volume.value_or(1));
    start(0);
}

void Voice::fade(double milliseconds, double volume) {
    fadeTarget_ = limited(volume, 0, 1);
    fadeLeft_ = slices(milliseconds);
    if (fadeLeft_ == 0) volume_ = fadeTarget_;
}

void Voice::fadeOut(double milliseconds) {
    isOver_ = true;
    fade(milliseconds, 0);
}

// Just noted here, since addTo() must first fade out the old place. Of several seeks before the
// next slice the last one counts.
void Voice::seek(double milliseconds) {
    const double frame = std::floor(milliseconds / 1000 * sound_->rate + 0.5);
    jump_ = static_cast<std::int64_t>(limited(frame, 0, static_cast<double>(sound_->length - 1)));
}

void Voice::setPitch(double pitch) {
    pitch_ = limited(pitch, 0.5, 2);
}

bool Voice::addTo(SoundSlice& mix) {
    if (isSilent_) return false;
    stepFade();
    // The first slice after pause() still runs, down to gain 0; from the next on nothing moves but
    // the fade. A jump waits for resume().
    if (isPaused_ && gain_ == 0) {
        isSilent_ = isOver_;
        return false;
    }
    if (jump_) {
        // The old place fades out while the new one fades in.
        const std::int64_t laterRounds = (left_ - 1) / sound_->length;
        if (gain_ > 0) add(mix, gain_, 0);
        gain_ = 0;
        left_ = (laterRounds + 1) * sound_->length - *jump_;
        start(*jump_);
        jump_.reset();
    }
    const double gain = isPaused_ ? 0 : volume_;
    add(mix, gain_, gain);
    gain_ = gain;
    isSilent_ = left_ == 0 || (isOver_ && gain_ == 0);
    if (left_ == 0) isOver_ = true;
    // Comes after isSilent_ is set, so that one more slice can take the gain down to 0.
    if (!isOver_ && --durationLeft_ <= 0) fadeOut(0);
    return true;
}

void Voice::stepFade() {
    if (fadeLeft_ <= 1) {
        volume_ = fadeTarget_;
        fadeLeft_ = 0;
        return;
    }
    // The rest of the way over the rest of the slices makes a straight line: 0 to 1 in 4 slices
    // gives 0.25, 0.5, 0.75, 1.
    volume_ += (fadeTarget_ - volume_) / fadeLeft_;
    --fadeLeft_;
}

void Voice::start(std::int64_t frame) {
    reader_.seek(frame);
    // Nothing comes before the first frame, so an empty one stands in. Braces evaluate from left
    // to right, which keeps the three reads in order.
    near_ = {SoundFrame(), reader_.next(), reader_.next(), reader_.next()};
    fraction_ = 0;
}

void Voice::add(SoundSlice& mix, double fromGain, double toGain) {
    // Source frames per mixed frame: 0.5 for a sound of 22050 at normal pitch.
    const double step = pitch_ * sound_->rate / mixRate;
    const auto gainStep = static_cast<float>((toGain - fromGain) / static_cast<double>(mix.size()));
    auto gain = static_cast<float>(fromGain);
    for (SoundFrame& frame : mix) {
        const SoundFrame now = between();
        gain += gainStep;
        frame.left += gain * now.left;
        frame.right += gain * now.right;
        for (fraction_ += step; fraction_ >= 1; --fraction_) {
            near_ = {near_[1], near_[2], near_[3], reader_.next()};
            ++played_;
            // The sound has ended within the slice; the rest of the mix stays as it was.
            if (--left_ == 0) return;
        }
    }
}

SoundFrame Voice::between() const {
    const auto& [a, b, c, d] = near_;
    const auto t = static_cast<float>(fraction_);
    return {curve(a.left, b.left, c.left, d.left, t), curve(a.right, b.right, c.right, d.right, t)};
}

}  // namespace ruxi
