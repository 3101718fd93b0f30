/*
 * Takes pictures of the screen for developers. A key in the simulator and an event of the host
 * both end in save(); only the key's way tells the current scene before and after. The
 * subscriptions are members, so listening lasts as long as the object.
 */
#include "services/capture_screen.h"

#include "engine/display/capture.h"
#include "engine/scene/scenes.h"
#include "lib/config/app.h"
#include "lib/scenes/my_scene.h"
#include "lib/system/screen.h"
#include "services/one_per_run.h"

namespace ruxi::services {

CaptureScreen& CaptureScreen::create(const std::string& soundPath) {
    return onePerRun<CaptureScreen>(soundPath);
}

CaptureScreen::CaptureScreen(std::string soundPath) : soundPath_(std::move(soundPath)) {
    if (app().pf.isSimulator)
        keys_ = keyListeners().subscribe([this](const KeyEvent& event) { return key(event); });
    hostEvent_ = programEvents("ANDROID_CAPTURE_SCREEN").subscribe([this](const ProgramEvent&) { save(); });
}

// Both the press and the release of the key take a picture.
bool CaptureScreen::key(const KeyEvent& event) {
    if (event.keyName != "q" || !(event.ctrl || event.command)) return false;
    // Held across the saving, so both signals reach the same scene. With a current scene of
    // another type the picture is taken without them.
    const Ref<MyScene> scene = scenes().current().as<MyScene>();
    if (scene) scene->captureScreenStart.emit();
    save();
    if (scene) scene->captureScreenEnd.emit();
    return false;
}

void CaptureScreen::save() {
    // Loaded at the first picture. If that yields nothing, the picture is saved silently and the
    // next one tries again.
    if (!sound_) sound_ = loadSound(soundPath_);
    if (sound_) sound_->play();
    saveScreenToPhotos(screen().bounds());
}

}  // namespace ruxi::services
