#pragma once

#include <string>

#include "engine/base/signal.h"
#include "engine/sound/sounds.h"

namespace ruxi {

// A sound that loops as long as play() keeps being called: it pauses 150 ms
// after the last play(). It needs a sound of 1437 ms that is even in the middle.
class AudioPlayer {
  public:
    explicit AudioPlayer(std::string id) : id_(std::move(id)) {}
    AudioPlayer(const AudioPlayer&) = delete;
    ~AudioPlayer() { stop(); }

    void play();
    // Each call brings the volume a fifth of the way to this one, never above the
    // sound's own.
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
