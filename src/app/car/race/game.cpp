#include "app/car/race/game.h"

#include "app/car/painting/draw_layer.h"
#include "app/car/race/helper.h"
#include "engine/display/helpers.h"
#include "engine/display/touches.h"
#include "engine/particles/emitter.h"
#include "engine/physics/world.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "levels/documents/sheet_cache.h"
#include "levels/runtime/custom_class_parser.h"
#include "lib/config/app.h"
#include "lib/system/screen.h"

namespace ruxi::car {

namespace {

constexpr double approachSpeed = 0.01;

// What is left of the road can neither move nor stop anything that shares the world with it.
void freeze(DisplayObject& object) {
    if (const Ref<physics::Body> body = physics::bodyOf(object)) {
        body->setType(physics::BodyType::fixed);
        body->setSensor(true);
        body->setGravityScale(0);
    }
    if (const Ref<Group> group = Ref(&object).as<Group>())
        for (const Ref<DisplayObject>& child : group->children()) freeze(*child);
}

}  // namespace

RaceGame::RaceGame(Ref<Group> view, OpenedCar car, LevelInfo levelInfo, RaceListeners listeners)
    : BaseGame(std::move(view), CarSounds::group, new levels::LevelContext),
      openedCar_(std::move(car)),
      levelInfo_(std::move(levelInfo)),
      listeners_(std::move(listeners)),
      ctx_(context().as<levels::LevelContext>()) {}

void RaceGame::init() {
    physics::start();
    ctx_->game = this;
    levels::HostServices& host = *ctx_->host;
    host.hasPhysics = true;
    host.sndMgr = sounds_;
    host.newPaintingLayer = newDrawLayer;
    levels::LevelGroups& ui = host.ui;
    ui.view = view();
    for (Ref<Group>* group :
         {&ui.bkgGroup, &ui.playGroup, &ui.darkGroup, &ui.miniGameGroup, &ui.drawLayerGroup})
        *group = createIn<Group>(*view());
}

void RaceGame::onCreate() {
    init();
    levels::HostServices& host = *ctx_->host;
    host.bgLoader = background_ = new Background(*host.ui.bkgGroup, levelInfo_.bkg);
    host.levelLoader = new levels::LoaderManager(*host.ui.playGroup);
    boundary_ = loadRoad(*host.levelLoader, levelInfo_.levelId);

    car_ = createIn<Car>(*host.ui.playGroup, *ctx_, openedCar_, app().config.game.carScale);
    car_->start();
    ctx_->parser().registerWithCar(host.levelLoader->allSprites());

    host.camera = camera_ = new CameraManager(host, *car_);
    camera_->start();
    camera_->update();
}

void RaceGame::onStart() {
    startTime_ = engineTime();
    everyTick_ = ruxi::enterFrame().subscribe([this](const FrameEvent&) { enterFrame(); });
}

void RaceGame::startTracking() {
    if (!camera_) return;
    camera_->track();
    camera_->faceTo(camera_->getFocusObject(), approachSpeed);
    if (isPaused()) camera_->pause();
}

void RaceGame::enterFrame() {
    if (ctx_->paused || gameFinished) return;
    car_->drive();
    camera_->setJumping(car_->isInTheAir() && car_->isRighting());
}

bool RaceGame::touch(const TouchEvent& event) {
    if (!carControllable_ || !car_) return false;
    if (event.phase == TouchPhase::began) {
        touchRecord_.push_back({event.id, event.x < screen().CX ? -1 : 1});
        car_->setPower(true);
        car_->setDriveDir(touchRecord_.back().direction);
        ctx_->signals.emit(SIG_CAR_CONTROL);
    } else if (event.phase != TouchPhase::moved) {
        releasePedal(event.id);
    }
    return true;
}

void RaceGame::releasePedal(const TouchId& id) {
    std::erase_if(touchRecord_, [&id](const HeldPedal& pedal) { return pedal.id == id; });
    if (!touchRecord_.empty()) return car_->setDriveDir(touchRecord_.back().direction);
    car_->setPower(false);
    sounds_->carMoveStop();
}

void RaceGame::setCarControllable(bool isControllable) {
    if (!car_) return;
    if (std::exchange(carControllable_, isControllable) != isControllable) {
        touchRecord_.clear();
        car_->setPower(false);
        car_->setCanJump(isControllable);
        listeners_.onControl(isControllable);
    }
    if (!isControllable) sounds_->carMoveStop();
}

void RaceGame::interrupt() {
    if (carControllable_) car_->setPower(false);
    sounds_->carMoveStop();
    // What a finger holds in a game by the road would otherwise never be let go.
    cancelHeldTouches(*view());
    touches().clearAllFocus();
    pause();
}

void RaceGame::onSystemSuspend() {
    if (isPaused() || gameFinished) return;
    interrupt();
    listeners_.onSuspend();
}

// Returns whether the race was still on.
bool RaceGame::end() {
    if (std::exchange(isOver_, true)) return false;
    gameFinished = true;
    interrupt();
    sounds_->stopBg();
    return true;
}

void RaceGame::finish() {
    if (!end()) return;
    freeze(*view());
    // The car of the finish popup smokes in place of this one.
    car_->handleAllAnimations(false);
    setParticleTimeScale(1);
    listeners_.onFinish();
}

void RaceGame::gameFailed() {
    if (end()) listeners_.onFail();
}

// All that moves and does not pause with the level context.
void RaceGame::setWorldPaused(bool isPaused) {
    if (!camera_) return;
    isPaused ? physics::pause() : physics::resume();
    isPaused ? camera_->pause() : camera_->resume();
    background_->setPaused(isPaused);
    car_->setPaused(isPaused);
    setParticleTimeScale(isPaused ? 0 : 1);
}

void RaceGame::onPause() {
    setWorldPaused(true);
    pauseTime_ = engineTime();
}

void RaceGame::onResume() {
    touchRecord_.clear();
    setWorldPaused(false);
    startTime_ += engineTime() - pauseTime_;
}

double RaceGame::getTimeConsuming() const {
    return ((isPaused() ? pauseTime_ : engineTime()) - startTime_) / 1000;
}

void RaceGame::onExit() {
    isOver_ = true;
    listeners_ = {};
    everyTick_.reset();
    ctx_->removeSelf();
    levels::HostServices& host = *ctx_->host;
    if (car_) std::exchange(car_, nullptr)->removeSelf();
    if (background_) std::exchange(background_, nullptr)->removeSelf();
    if (host.levelLoader) host.levelLoader->removeSelf();
    if (camera_) std::exchange(camera_, nullptr)->removeSelf();
    view()->removeChildren();
    levels::clearSheets();
    setParticleTimeScale(1);
    physics::stop();
    ctx_->game = nullptr;
}

}  // namespace ruxi::car
