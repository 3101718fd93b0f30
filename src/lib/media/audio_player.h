#pragma once

#include <string>

#include "engine/base/signal.h"
#include "engine/sound/sounds.h"

namespace ruxi {

// A sound that loops as long as play() keeps being called: it pauses 150 ms after the last play(). It is made
// for a sound of 1437 ms whose middle is even enough to be repeated.
class AudioPlayer {
  public:
    explicit AudioPlayer(std::string id) : id_(std::move(id)) {}
    AudioPlayer(const AudioPlayer&) = delete;
    ~AudioPlayer() { stop(); }

    void play();
    // Each call moves the volume a fifth of the way to this one. It never gets louder than the sound's own
    // volume.
    void setSpeed(double volume);
    void stop();

  private:
    void step();
    void rest();

    std::string id_;
    SoundPlay play_;
    bool isPlaying_ = false;
    double unasked_ = 0;  // ms since the last play()
    double played_ = 0;   // ms since it last rewound
    Subscription everyTick_;
};

}  // namespace ruxi
