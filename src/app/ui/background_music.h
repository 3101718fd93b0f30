#pragma once

#include "engine/base/signal.h"
#include "lib/media/sound_manager.h"

namespace ruxi {

// The music of the screens between which a child chooses. It plays on from one to the
// next, and pauses while the program is minimised.
class BackgroundMusic {
  public:
    BackgroundMusic();
    BackgroundMusic(const BackgroundMusic&) = delete;

    // Until the program ends, on every screen.
    void turn(bool isOn);

  private:
    SoundManager sndMgr_;
    Subscription systemEvents_;
};

}  // namespace ruxi
