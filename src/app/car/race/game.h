#pragma once

#include "app/car/document/level_info.h"
#include "app/car/race/background.h"
#include "app/car/race/camera_manager.h"
#include "app/car/vehicles/car_sounds.h"
#include "lib/game/base_game.h"
#include "lib/ui/axis.h"

namespace ruxi::car {

// What a race tells the screen that shows it.
struct RaceListeners {
    Callback<bool> onControl;  // the child may steer, or may not
    // Each comes with the race paused: the program was suspended, the goal is reached, the run is lost.
    Callback<> onSuspend, onFinish, onFail;
};

// One drive of a painted car along one road, in a physics world that ends with it. create() throws when road
// or background cannot be built; exit() must be called in any case. A restart makes a new race.
class RaceGame : public levels::Game, public BaseGame {
  public:
    RaceGame(Ref<Group> view, OpenedCar car, LevelInfo levelInfo, RaceListeners listeners = {});

    using BaseGame::start;
    // The camera begins to follow, with a slow approach.
    void startTracking();
    // A touch of a pedal: left of the middle drives backwards. Of several, the latest counts. Returns false
    // while the child may not steer.
    bool touch(const TouchEvent& event);
    // Takes all fingers off the car and pauses.
    void interrupt();
    // In seconds since the start, without pauses.
    double getTimeConsuming() const;

    // Between create() and exit().
    levels::LevelContext& levelContext() const { return *ctx_; }
    Car& car() const { return *car_; }
    CarSounds& sounds() const { return *sounds_; }
    const Span& boundary() const { return boundary_; }  // of the road
    bool carControllable() const { return carControllable_; }

    SignalHub& signals() override { return ctx_->signals; }
    void setCarControllable(bool isControllable) override;
    // The first of these two ends the race; later calls do nothing.
    void finish() override;
    void gameFailed() override;

  private:
    struct HeldPedal {
        TouchId id;
        int direction;
    };

    void onCreate() override;
    void onStart() override;
    void onPause() override;
    void onResume() override;
    void onExit() override;
    void onSystemSuspend() override;
    void onSystemResume() override {}  // the child resumes it
    void init();
    void enterFrame();
    void releasePedal(const TouchId& id);
    bool end();
    void setWorldPaused(bool isPaused);

    OpenedCar openedCar_;
    LevelInfo levelInfo_;
    RaceListeners listeners_;
    Ref<levels::LevelContext> ctx_;
    Ref<CarSounds> sounds_ = new CarSounds;
    Ref<Background> background_;
    Ref<Car> car_;
    Ref<CameraManager> camera_;
    Span boundary_;
    std::vector<HeldPedal> touchRecord_;  // in the order of pressing
    bool carControllable_ = true, isOver_ = false;
    double startTime_ = 0, pauseTime_ = 0;
    Subscription everyTick_;
};

}  // namespace ruxi::car
