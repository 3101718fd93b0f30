#include "app/ui/background_music.h"

#include "engine/app/events.h"
#include "lib/config/app.h"
#include "lib/media/sound_list.h"

namespace ruxi {

namespace {

constexpr double fadeTime = 1000;

void fadeMusic(double volume) {
    for (const SoundPlay& music : SoundLoader.plays("bg")) music.fade(fadeTime, volume);
}

}  // namespace

BackgroundMusic::BackgroundMusic() {
    sndMgr_.startCommonBg();
    sndMgr_.restoreCommonBg();
    systemEvents().add(
        [](SystemEvent event) {
            if (event == SystemEvent::applicationSuspend) fadeMusic(0);
            if (event == SystemEvent::applicationResume && app().config.music_state) fadeMusic(1);
        },
        this);
}

BackgroundMusic::~BackgroundMusic() {
    systemEvents().removeOwner(this);
}

void BackgroundMusic::turn(bool isOn) {
    app().config.music_state = isOn;
    if (isOn) sndMgr_.startCommonBg();
    fadeMusic(isOn ? 1 : 0);
}

}  // namespace ruxi
