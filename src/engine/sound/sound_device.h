#pragma once

#include <atomic>
#include <functional>

#include "engine/sound/voice.h"

namespace ruxi {

// Lets the system's sound device play what it is given, slice by slice, from the audio thread.
class SoundDevice {
  public:
    // `mix` fills a slice, and returns whether anything plays at all.
    explicit SoundDevice(std::function<bool(SoundSlice&)> mix);
    ~SoundDevice();

    bool isMissing() const { return device_ == 0; }
    // Something begins to play.
    void wake();
    // Called now and then: after a second with nothing to play the device is paused.
    void restIfSilent();

  private:
    void fill(SoundSlice* to, std::size_t count);

    std::function<bool(SoundSlice&)> mix_;
    std::atomic<int> silentSlices_ = 0;
    unsigned device_ = 0;
};

}  // namespace ruxi
