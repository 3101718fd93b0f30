#pragma once

#include "lib/media/sound_list.h"

namespace ruxi::spare {

// The sounds of a game that has no group of its own.
class PlainGameSounds {
  public:
    void tap() { SoundLoader.play("touch"); }
    SoundPlay startBg() { return music_ = SoundLoader.play("bg"); }
    void stopBg() { music_.stop(); }
    SoundPlay cut() { return SoundLoader.play("cut", {.loops = endlessLoops}); }  // the caller stops it

  private:
    SoundPlay music_;
};

}  // namespace ruxi::spare
