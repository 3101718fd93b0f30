#pragma once

#include "lib/game/game_context.h"
#include "lib/ui/component/component.h"

namespace ruxi::spare {

struct RLMovingOptions {
    Ref<GameContext> ctx;
    int dir = 1;  // where it walks first, which is also where its picture looks; -1 is left
    std::function<bool()> isArrivedLeftEdge, isArrivedRightEdge;  // without them it walks for ever
    std::function<int(Vec2)> whichDir;                            // leads towards a point of the screen
};

// Lets an object walk left and right. It stands while it turns, and while the game is paused.
class RLMoving : public component::Behaviour {
  public:
    using Options = RLMovingOptions;
    RLMoving(DisplayObject& target, RLMovingOptions options)
        : Behaviour(target), options_(std::move(options)), moveDir_(options_.dir) {}

    // With the edge, -1 or 1. While nobody listens to `enterEdge`, the object turns round by itself.
    Signal<int> enterEdge, leaveEdge;
    Signal<bool> moving;  // after each step: whether it is near an edge

    void move(double speed, std::optional<int> dir = {});  // the picture is not turned
    void noMove() { move(0); }
    void turnDir(std::optional<int> dir = {});  // without one, round; ignored while it turns
    void turnDirToScreenPosition(Vec2 point) { turnDir(options_.whichDir(point)); }
    void turnDirToObject(const DisplayObject& object) { turnDirToScreenPosition(object.localToContent({})); }
    int getMoveDir() const { return moveDir_; }
    double getMoveSpeed() const { return moveSpeed_; }  // in a tick
    bool isNearEdge() const { return nearEdge_ != 0; }

    void enable() override;
    void disable() override;

  private:
    bool isTurning() const { return turn_ && !turn_->isOver(); }
    bool isAt(int edge) const;
    void step();
    void watchEdges();

    RLMovingOptions options_;
    double moveSpeed_ = 0;
    int moveDir_, nearEdge_ = 0;
    Ref<TransitionRecord> turn_;
    Subscription everyTick_;
};

}  // namespace ruxi::spare
