#pragma once

#include <string>

#include "engine/device/events.h"
#include "engine/sound/sounds.h"

namespace ruxi::services {

// For developers: saves the screen to the photo library, with a shutter sound. In the simulator
// Ctrl+Q does it, between two signals of the current screen; anywhere the host's event
// "ANDROID_CAPTURE_SCREEN".
class CaptureScreen {
  public:
    // The one instance; only the first call's sound counts.
    static CaptureScreen& create(const std::string& soundPath);
    explicit CaptureScreen(std::string soundPath);

    void save();

  private:
    bool key(const KeyEvent& event);

    std::string soundPath_;
    Ref<Sound> sound_;
    Subscription keys_, hostEvent_;
};

}  // namespace ruxi::services
