#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/sound/voice.h"

namespace ruxi {

// Holds the voices of all channels and mixes them. Only one thread at a time may use it.
class Mixer {
  public:
    // Returns an empty play when no channel is free.
    SoundPlay play(const std::shared_ptr<const SoundData>& sound, const SoundOptions& options);

    // The voice of a play, or nothing once it is over.
    Voice* find(SoundPlay play) const;
    SoundPlay on(int channel) const;
    void stopExcept(const std::vector<int>& channels);
    void stopSound(const SoundData* sound);

    // Fills a slice. Returns whether anything plays.
    bool mix(SoundSlice& slice);

    struct Ending {
        SoundEnd end;
        std::function<void(const SoundEnd&)> onComplete;  // may be empty
    };
    // What ended since the last call.
    std::vector<Ending> takeEndings();

    int reservedChannels = 0;
    double masterVolume = 1;

  private:
    struct Entry {
        SoundPlay play;
        std::function<void(const SoundEnd&)> onComplete;
        std::unique_ptr<Voice> voice;
        bool isTakenOver = false;
        bool isTold = false;
    };
    int freeChannel() const;

    std::vector<Entry> entries_;  // finished ones stay until they have faded and were reported
    long lastNumber_ = 0;
    double masterGain_ = 1;  // at the end of the last slice
};

}  // namespace ruxi
