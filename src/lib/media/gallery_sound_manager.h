#pragma once

#include "lib/media/sound_list.h"
#include "lib/media/sound_manager.h"

namespace ruxi {

// What is heard in the galleries.
class GallerySoundManager : public SoundManager {
  public:
    GallerySoundManager() : SoundManager({"gallery"}) {}

    SoundPlay camera() { return SoundLoader.play("gallery_camera"); }   // a drawing goes to the photos
    SoundPlay deleted() { return SoundLoader.play("gallery_delete"); }  // one goes to the bin
};

}  // namespace ruxi
