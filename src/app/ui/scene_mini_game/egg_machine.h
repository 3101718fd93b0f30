#pragma once

#include <vector>

#include "app/ui/scene_mini_game/machine.h"
#include "engine/physics/body.h"
#include "engine/physics/joint.h"

namespace ruxi::mini_game {

// Ten balls whirl round a bowl, two gates let one of them down the shaft into the tray, and it
// opens on a random mixture. Every pull of the lever brings exactly one: balls that wedge are
// mixed again, and those that get out of the bowl are put back. It runs the physics world.
class EggMachine : public Machine {
  public:
    explicit EggMachine(const MachineSetup& setup);

  private:
    struct Ball {
        Ref<DisplayObject> image;
        std::string picture;
        Vec2 initPos;
    };
    enum class State {
        closed,   // waiting for the lever, or mixing
        open,     // the first ball below the upper gate wins
        falling,  // the prize is on its way to the tray
        offered,  // it can be tapped
        taken,
    };

    void init() override;
    void resetState() override;
    void onRemove() override;

    void initPhysics(const LayoutNode& machine);
    void initBalls(Group& backGroup, const LayoutRecord& range);

    void startMix();
    void stopMix();
    void openGate();
    void update();
    void checkBall(const Ball& ball);
    void complete(const Ball& ball);
    void followCurrent();
    void openPrize();
    static void putBack(const Ball& ball);

    State state_ = State::closed;
    std::vector<Ball> balls_;
    const Ball* current_ = nullptr;  // the one that came out
    Ref<Group> tray_;
    Ref<DisplayObject> resultBall_;  // its copy in the tray; the ball itself lies behind the housing

    Ref<physics::Body> mixer_, upperGate_, lowerGate_;
    Ref<physics::Joint> motor_;
    Vec2 bowlCentre_;
    Bounds shaft_;          // from the top of the upper gate to the bottom of the lower one
    double gateLevel_ = 0;  // the upper gate's lower edge
    Ref<Timer> jamTimer_;
};

}  // namespace ruxi::mini_game
