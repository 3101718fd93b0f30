#include "app/ui/background_music.h"

#include "engine/device/events.h"
#include "lib/config/app.h"

namespace ruxi {

namespace {

constexpr double fadeTime = 1000;

}  // namespace

BackgroundMusic::BackgroundMusic() {
    sndMgr_.startCommonBg();
    sndMgr_.restoreCommonBg();
    systemEvents_ = systemEvents().subscribe([](SystemEvent event) {
        if (event == SystemEvent::applicationSuspend) fadeMusic(0, fadeTime);
        if (event == SystemEvent::applicationResume && app().config.music_state) fadeMusic(1, fadeTime);
    });
}

void BackgroundMusic::turn(bool isOn) {
    app().config.music_state = isOn;
    if (isOn) sndMgr_.startCommonBg();
    fadeMusic(isOn ? 1 : 0, fadeTime);
}

}  // namespace ruxi
