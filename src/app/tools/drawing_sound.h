#pragma once

#include "lib/media/audio_player.h"
#include "lib/media/sound_manager.h"

namespace ruxi {

// The sounds of a drawing screen: besides the common ones, a crayon that
// scratches while a finger paints, the louder the faster it goes.
class DrawingSound : public SoundManager {
  public:
    DrawingSound() : SoundManager({"draw"}) {}

    void destroy();

    // A finger moved; `way` is the squared distance.
    void paint(double way);
    void stopPaint();

  private:
    AudioPlayer drawAudio_{"draw_moving"};
};

}  // namespace ruxi
