#include "app/ui/scene_mini_game/pinball/plunger.h"

#include "engine/time/clock.h"
#include "lib/ui/component/draggable.h"

namespace ruxi::mini_game {

namespace {

constexpr double bobHeight = 45, bobPace = 0.008, bobInterval = 20;  // the pace in radians a ms
constexpr double gripForce = 9999999;
constexpr double leastShown = 50;  // of the plunger, above its housing

}  // namespace

Plunger::Plunger(Ref<DisplayObject> stick, const DisplayObject& housing, TimerManager& timerMgr)
    : stick_(std::move(stick)),
      timerMgr_(timerMgr),
      rest_{stick_->x, stick_->y},
      lowestY_(rest_.y + housing.contentBounds().yMin - leastShown - stick_->contentBounds().yMin) {
    hold();
    bobbing_ = timerMgr_.setInterval(
        bobInterval, [this] { grip_->targetY = rest_.y + bobHeight * std::cos(bobPace * engineTime()); });
    const auto take = [this] {
        timerMgr_.clearTimer(bobbing_);
        hold();
    };
    component::add<component::Draggable>(*stick_,
                                         {.autoMove = false,
                                          .onBegan = take,
                                          .onMoved = [this](component::DragEvent& drag) { pull(drag.dy); },
                                          .onEnded = [this] { letGo(); },
                                          .onCancelled = [this] { letGo(); }});
}

void Plunger::hold() {
    letGo();
    grip_ = physics::touchJoint(stick_, {stick_->x, stick_->y});
    grip_->maxForce = gripForce;
}

void Plunger::pull(double dy) {
    if (grip_ && dy > 0) grip_->setTarget({rest_.x, std::min(grip_->targetY + dy, lowestY_)});
}

void Plunger::letGo() {
    if (grip_) std::exchange(grip_, {})->removeSelf();
}

}  // namespace ruxi::mini_game
