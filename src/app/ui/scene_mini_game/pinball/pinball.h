#pragma once

#include <array>
#include <map>
#include <optional>

#include "app/ui/scene_mini_game/machine.h"
#include "app/ui/scene_mini_game/pinball/eye.h"
#include "app/ui/scene_mini_game/pinball/flippers.h"
#include "app/ui/scene_mini_game/pinball/motor_arm.h"
#include "app/ui/scene_mini_game/pinball/scoring.h"
#include "engine/display/text.h"
#include "engine/physics/collisions.h"

namespace ruxi::mini_game {

// The game on any pinball table: the ball leaves the lane and the gate closes, two eyes follow it,
// two flippers keep it up, and hits are counted. At the end the table's mouth prints a card with a
// random mixture, whatever the score. A subclass builds the table with its plunger, and says when
// the game is over. It runs the physics world.
class Pinball : public Machine {
  public:
    int score() const { return score_; }

  protected:
    // What the game needs of a table.
    struct Table {
        Ref<DisplayObject> stick;
        double laneEnd = 0;  // a ball above this y has left the lane
        double bottomY = 0;  // a ball below this y is lost
        Ref<physics::Joint> leftPivot, rightPivot;
        LaneGate gate;
        std::array<Ref<Group>, 2> eyePlaces;
        std::string eyeFolder;  // of "eye.png" and "eyeball.png"
        Ref<Group> scorePlace;
        double scoreHeight = 0;
        Ref<DisplayObject> mouthLine;
        int pointsPerHit = 0;
    };

    explicit Pinball(const MachineSetup& setup);

    virtual Table buildTable() = 0;
    // At its starting place, with its body.
    virtual Ref<DisplayObject> createBall(const std::string& picture) = 0;
    // The ball is gone by then. Not called once the game is over.
    virtual void onDrained() = 0;
    // Every tick. An override calls this one too.
    virtual void update();

    // Makes an object score when the ball hits it.
    void addTarget(const Ref<DisplayObject>& object, Callback<> onHit = {});
    // The same for one that springs back from these shares of its size.
    void addBumper(const Ref<DisplayObject>& object, Vec2 squash);
    static constexpr Vec2 squashBoth{0.9, 0.9}, squashUpright{1, 0.9}, squashSideways{0.9, 1};

    // Puts a new ball into the lane.
    void startPlay();
    // Ends the game, once, and prints the card. A ball on the table rolls on.
    void complete();

  private:
    void init() final;
    void resetState() final;
    void onRemove() final;

    void initEyes();
    void enterTable();
    void waitInLane();
    void stopPlay();
    void collision(const physics::Collision& event);
    void setScore(int score);
    void printCard();

    std::optional<Table> table_;
    Ref<Flippers> flippers_;
    std::vector<Ref<Eye>> eyes_;
    Ref<Text> scoreMonitor_;
    std::map<const DisplayObject*, Callback<>> targets_;

    Ref<DisplayObject> ball_;
    bool isEntered_ = false;  // the ball has left the lane
    HitCounter hits_;
    int score_ = 0;
    Ref<DisplayObject> card_;  // there is one exactly while the game is over
};

}  // namespace ruxi::mini_game
