/*
 * Drives a game through its life by calling the subclass's hooks, the context and the sound loader
 * in a fixed order. The subclass goes first in create() and start(), the context first in pause(),
 * resume() and exit(). The context is gone after exit(), so create() and start() must not follow
 * it.
 */
#include "lib/game/base_game.h"

#include "engine/device/events.h"
#include "engine/display/helpers.h"
#include "lib/media/sound_list.h"

namespace ruxi {

BaseGame::BaseGame(Ref<Group> view, std::string name, Ref<GameContext> context)
    : view_(std::move(view)), name_(std::move(name)), context_(std::move(context)) {
    // The empty name would be the group of all sounds.
    if (name_.empty()) throw ProgramError("a game needs a name");
    SoundLoader.dynamicLoadSounds(name_);
}

void BaseGame::create() {
    onCreate();
    context_->onCreate();
}

void BaseGame::start() {
    onStart();
    context_->onStart();
    systemListener_ = systemEvents().subscribe([this](SystemEvent event) {
        if (event == SystemEvent::applicationSuspend) onSystemSuspend();
        if (event == SystemEvent::applicationResume) onSystemResume();
    });
}

void BaseGame::pause() {
    // The flag changes before the hooks run, so a pause() from within one returns at once.
    if (hasExited_ || std::exchange(isPaused_, true)) return;
    context_->onPause();
    onPause();
    SoundLoader.pauseDynamicSounds(name_);
}

void BaseGame::resume() {
    if (hasExited_ || !std::exchange(isPaused_, false)) return;
    context_->onResume();
    onResume();
    SoundLoader.resumeDynamicSounds(name_);
}

void BaseGame::onSystemSuspend() {
    context_->onSuspend();
    pause();
}

void BaseGame::exit() {
    if (std::exchange(hasExited_, true)) return;
    removeAllEvent(*view_);
    context_->onExit();
    onExit();
    // The listener uses the context, so it goes before the context does.
    systemListener_.reset();
    context_ = nullptr;
    SoundLoader.removeDynamicSounds(name_);
}

}  // namespace ruxi
