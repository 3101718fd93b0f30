/*
 * Runs the life of a level's context and of the sub-levels nested in it, passing pause and removal
 * down the tree. A sub-level shares the host services and starts with the game, car and pause
 * state of its parent, which lists it until it is removed.
 */
#include "levels/runtime/level_context.h"

#include "levels/runtime/custom_class_parser.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

LevelContext::LevelContext() : LevelContext(std::make_shared<HostServices>()) {}

LevelContext::LevelContext(std::shared_ptr<HostServices> services)
    : host(std::move(services)), parser_(std::make_unique<CustomClassParser>(*this)) {}

LevelContext::~LevelContext() {
    // A sub-level may be held elsewhere and outlive this context, so its way back must not dangle.
    for (const Ref<LevelContext>& subLevel : subLevels_) subLevel->outer_ = nullptr;
}

std::vector<PartList*> LevelContext::lists() {
    return {&physicsJoints,
            &spineObjects,
            &enterFrames,
            &npcs,
            &allWater,
            &weather,
            &particles,
            &miniGames,
            &insertedGames,
            &physicsParticles,
            &physicsParticleSystems,
            &drawLayers};
}

Ref<LevelContext> LevelContext::addSubLevel(const Ref<DisplayObject>& placeholder) {
    const Ref<LevelContext> subLevel = new LevelContext(host);
    subLevel->outer_ = this;
    subLevel->placeholder_ = placeholder;
    subLevel->game = game;
    subLevel->car = car;
    subLevel->paused = paused;
    subLevels_.push_back(subLevel);
    return subLevel;
}

void LevelContext::setPaused(bool isPaused) {
    GameContext::setPaused(isPaused);
    // The loader belongs to the shared host, so only the outermost context may pause it.
    if (!outer_ && host->levelLoader) host->levelLoader->setPaused(isPaused);
    for (PartList* list : lists()) list->setPaused(isPaused);
    for (const Ref<LevelContext>& subLevel : std::vector(subLevels_))
        isPaused ? subLevel->onPause() : subLevel->onResume();
}

void LevelContext::removeSelf() {
    if (std::exchange(isRemoved_, true)) return;
    const Ref<LevelContext> alive = this;
    // Listeners go first, so the removals below cannot fire triggers through them.
    customSignal.clearAll();
    actionSignal.clear();
    signals.clear();
    // Each sub-level erases itself from subLevels_ as it goes, hence the loop over a copy.
    for (const Ref<LevelContext>& subLevel : std::vector(subLevels_)) subLevel->removeSelf();
    for (PartList* list : lists()) list->removeAll();
    parser_->removeSelf();
    variables = {};
    transMgr.cancelAll();
    timerMgr.cancelAll();

    // A level that still withholds the car gives it back, unless the root is being removed as
    // well.
    if (host->carHolder == this && !root().isRemoved()) setCarControllable(root(), true);
    if (root().parent == this) root().parent = nullptr;
    // This may drop the last outside reference; alive keeps the object valid for the lines that
    // follow.
    if (outer_) std::erase(std::exchange(outer_, nullptr)->subLevels_, alive);
    game = nullptr;
    car = nullptr;
    parent = nullptr;
    currentLoader = nullptr;
    placeholder_ = nullptr;
}

}  // namespace ruxi::levels
