#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "engine/sound/sound_data.h"
#include "engine/sound/sounds.h"

namespace ruxi {

// Sound is mixed in slices of 5.6 ms, three to a tick. Whatever changes the
// loudness takes effect along one slice, and so without a click.
inline constexpr int mixRate = 44100;
using SoundSlice = std::array<SoundFrame, mixRate / 180>;

// One play of a sound on its way into the mix. It counts as over a little before it is silent, while its last
// slice or a fade out is still heard.
class Voice {
  public:
    Voice(std::shared_ptr<const SoundData> sound, const SoundOptions& options);

    // Adds its next slice. Returns whether there was one: not when it is paused or silent.
    bool addTo(SoundSlice& mix);
    bool isOver() const { return isOver_; }
    bool isSilent() const { return isSilent_; }
    bool playedFully() const { return played_ >= sound_->length; }
    const SoundData* sound() const { return sound_.get(); }

    double volume() const { return volume_; }
    void fade(double milliseconds, double volume);
    void fadeOut(double milliseconds);
    void pause() { isPaused_ = true; }
    void resume() { isPaused_ = false; }
    void seek(double milliseconds);
    void setPitch(double pitch);

  private:
    void stepFade();
    void add(SoundSlice& mix, double fromGain, double toGain);
    void start(std::int64_t frame);
    SoundFrame between() const;

    std::shared_ptr<const SoundData> sound_;
    SoundReader reader_;
    std::array<SoundFrame, 4> near_;  // the frame that plays is the second
    double fraction_ = 0;             // interpolation towards the third
    double pitch_ = 1;
    std::int64_t left_;        // frames to the end of the last round
    std::int64_t played_ = 0;  // frames in all
    std::optional<std::int64_t> jump_;

    double volume_, fadeTarget_;
    double fadeLeft_ = 0;      // slices
    double durationLeft_ = 0;  // slices
    double gain_;              // at the end of the last slice
    bool isPaused_ = false, isOver_ = false, isSilent_ = false;
};

}  // namespace ruxi
