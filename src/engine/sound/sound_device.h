#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "engine/sound/voice.h"

namespace ruxi {

// Lets the system's sound device play what it is given, slice by slice, from a
// thread of its own. The device is opened there too, as that may take a while.
class SoundDevice {
  public:
    // `mix` fills a slice, and answers whether anything plays at all.
    explicit SoundDevice(std::function<bool(SoundSlice&)> mix);
    ~SoundDevice();

    // There is no device, or it has gone.
    bool isMissing() const { return isMissing_; }
    // Something begins to play. After a while with nothing to do the device rests.
    void wake();

  private:
    void run();
    bool wait(bool untilWoken);  // answers whether the device goes on

    std::function<bool(SoundSlice&)> mix_;
    std::atomic<bool> isMissing_ = false;
    std::mutex mutex_;
    std::condition_variable wakes_;
    bool isWoken_ = false, isEnding_ = false;
    std::thread thread_;
};

}  // namespace ruxi
