#pragma once

#include "lib/media/audio_player.h"
#include "lib/media/sound_manager.h"

namespace ruxi {

// What is heard on a drawing screen: besides what all screens have, a crayon that
// scratches while a finger paints, the louder the faster it goes.
class DrawingSound : public SoundManager {
  public:
    DrawingSound() : SoundManager({"draw"}) {}

    void destroy();

    // A finger went on; `way` is the square of how far.
    void paint(double way);
    void stopPaint();

  private:
    AudioPlayer drawAudio_{"draw_moving"};
};

}  // namespace ruxi
