#include "services/capture_screen.h"

#include "engine/display/capture.h"
#include "lib/config/app.h"
#include "lib/system/screen.h"
#include "services/one_per_run.h"

namespace ruxi::services {

namespace {

void announce(const std::string& name) {
    programEvents(name).emit({.name = name});
}

}  // namespace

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
    announce("global.capture_screen_start");
    save();
    announce("global.capture_screen_end");
    return false;
}

void CaptureScreen::save() {
    if (!sound_) sound_ = loadSound(soundPath_);
    if (sound_) sound_->play();
    saveScreenToPhotos(screen().bounds());
}

}  // namespace ruxi::services
