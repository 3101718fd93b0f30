/*
 * Plays a screen's sounds through SoundLoader, which the whole program shares. Only the group
 * names are kept here; the music is looked up by its id "bg" at each call, so one screen's manager
 * can fade or stop what another one started.
 */
#include "lib/media/sound_manager.h"

#include "lib/config/app.h"
#include "lib/media/sound_list.h"

namespace ruxi {

namespace {

constexpr double fadeTime = 500;

}  // namespace

void fadeMusic(double volume, double time) {
    for (const SoundPlay& music : SoundLoader.plays("bg")) music.fade(time, volume);
}

void SoundManager::init() {
    for (const std::string& group : groups_) SoundLoader.dynamicLoadSounds(group);
}

void SoundManager::destroy() {
    for (const std::string& group : groups_) SoundLoader.removeDynamicSounds(group);
}

void SoundManager::tap() {
    SoundLoader.play("touch");
}
void SoundManager::flip() {
    SoundLoader.play("paging");
}

void SoundManager::startCommonBg() {
    if (app().config.music_state) SoundLoader.playIfNotPlaying("bg", {.loops = endlessLoops, .fadeIn = 2000});
}

void SoundManager::fadeCommonBg() {
    // fadeMusic() reaches only plays that exist, so the music is started first.
    startCommonBg();
    if (app().config.music_state) fadeMusic(0.15);
}

void SoundManager::restoreCommonBg() {
    if (app().config.music_state) fadeMusic(1);
}

void SoundManager::stopCommonBg() {
    // music_state is not asked here: music that is still playing ends even after the setting was
    // turned off.
    for (const SoundPlay& music : SoundLoader.plays("bg")) music.fadeOut(fadeTime);
}

void SoundManager::stopAll() {
    stopSounds();
}

}  // namespace ruxi
