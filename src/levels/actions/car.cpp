/*
 * Turns car orders into calls on the level's vehicle, or on the ROLE and GAME of the action
 * itself, and lists them with their properties for the order table. A handler whose vehicle, role
 * or game is absent returns without doing anything, so such orders may stand in a level that lacks
 * one. Apart from CarControl, which keeps the vehicle for later control updates, the handlers are
 * functions that hold no state between runs. Getting in and out work on the root context and link
 * it to the context that gave the order.
 */
#include "levels/actions/action_table.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

constexpr double rollingOutDamping = 5, rollingOutSpeed = 200;
constexpr double vanishedScale = 0.01, shrinkTime = 50, fadeTime = 100;

class CarControl : public Action {
  public:
    using Action::Action;

    // An update may carry `speedScale`, `value` or neither; `speedScale` wins when both are there.
    // Updates that come before run() has found a car change nothing, since car_ is still null.
    void onControlUpdate(const ControlUpdate& update) override {
        const std::optional<double> scale = update.speedScale ? update.speedScale : update.value;
        if (scale && car_) car_->setSpeedScale(*scale);
    }

  private:
    void run(LevelContext& context) override {
        car_ = context.car;
        if (!car_) return;
        const double direction = number("dir");
        // A `dir` of 0 means stop: power off, speed scale back to 1, an immediate halt and the end
        // of the driving sound. For other values just the sign counts, so -0.3 drives like -1, and
        // the speed comes from `speedScale`.
        car_->setPower(direction != 0);
        car_->setSpeedScale(direction != 0 ? number("speedScale") : 1);
        if (direction != 0) return car_->setDriveDir(direction < 0 ? -1 : 1);
        car_->stopImmediately();
        context.host->sndMgr->carMoveStop();
    }

    Ref<Vehicle> car_;
};

void setGravity(Vehicle& car, double factor) {
    // Two factors have a meaning of their own: 0 restores the car's gravity instead of making it
    // weightless, and -1 reverses it. Another factor, say 0.5, is passed on as the scale.
    if (factor == 0) return car.gravityScaleRestore();
    factor == -1 ? car.gravityScaleReverse() : car.setGravityScale(factor);
}

void setCarProperties(LevelContext& ctx, Action& action) {
    const Ref<Vehicle> car = ctx.car;
    if (!car) return;
    for (const auto& [key, value] : action.extension) {
        // The order's schema is empty, so its properties come through `extension` unparsed. Values
        // that are none, functions or objects are passed over, and keys not named below have no
        // effect.
        if (value.isNone() || value.function() || value.object()) continue;
        const auto number = [&action](const Property& property, const Value& given) {
            return *parseProperty(property, given, *action.target).number();
        };
        if (key == "gravity") setGravity(*car, number(numberProperty(key, {}, -1000, 1000), value));
        if (key == "potion_healing") car->healing(number(numberProperty(key, {}, 0, 1000), value));
        // The test asks whether the value reads as a flag at all, not whether it is true. So a
        // false value gets in too and hides the bar, while the gun indicator is hidden either way.
        if (key == "lifebar_visible" && value.toFlag()) {
            car->setLifeBarVisible(*value.toFlag());
            car->setGunReadyIndicatorVisible(false);
        }
    }
}

void changeSpeed(LevelContext& ctx, Action& action) {
    if (!ctx.car) return;
    // A gain in speed needs power, so it is switched on first. A delta of zero or less leaves the
    // power as it was.
    if (action.number("delta") > 0) ctx.car->setPower(true);
    ctx.car->speedUp(action.number("delta"), action.flag("now"));
}

void changeSpeedAndControl(LevelContext& ctx, Action& action) {
    if (!ctx.car) return;
    // A positive delta drives the car by itself: power on and control taken from the player. Zero
    // or less hands control back and cuts power and driving sound. The delta is applied last in
    // both cases, so with -200 the car is slowed after its power is off.
    if (action.number("delta") > 0) {
        ctx.car->setPower(true);
        setCarControllable(ctx, false);
    } else {
        setCarControllable(ctx, true);
        ctx.car->setPower(false);
        ctx.host->sndMgr->carMoveStop();
    }
    ctx.car->speedUp(action.number("delta"));
}

void rollOut(LevelContext& ctx, Action&) {
    if (!ctx.car) return;
    // Wheels without a body are passed over. The damping makes the others lose their spin, while
    // the speed set below replaces whatever speed the car had, its vertical part included.
    for (const Ref<DisplayObject>& wheel : ctx.car->wheels())
        if (const Ref<physics::Body> body = physics::bodyOf(*wheel))
            body->setAngularDamping(rollingOutDamping);
    ctx.car->setLinearSpeed({rollingOutSpeed, 0});
    ctx.host->sndMgr->fadeOutAlarm();
}

// Only an order that has `stop` among its properties stops the car.
void takeControl(LevelContext& ctx, Action& action) {
    if (!action.GAME) return;
    setCarControllable(ctx, false);
    action.GAME->touchable = true;
    if (action.flag("stop") && action.ROLE) action.ROLE->stopImmediately();
}

void giveControl(LevelContext& ctx, Action& action) {
    if (!action.GAME) return;
    if (action.ROLE) {
        // The role is put back in order before the player gets control: a scale left behind by
        // `car_ctrl` returns to 1 and the head becomes dynamic again. A game without a role still
        // gets its control back.
        action.ROLE->setSpeedScale(1);
        action.ROLE->changeHeadPhysicType(physics::BodyType::dynamic);
    }
    setCarControllable(ctx, true);
}

// A child changes from its car into another vehicle only if that belongs to another game.
bool canChangeOver(const LevelContext& root, const Action& action) {
    return root.car && root.game && action.ROLE && action.GAME && action.ROLE != root.car &&
           action.GAME != root.game;
}

void getIn(LevelContext& ctx, Action& action) {
    // The root is looked up once, and its parent is set only after the three calls, so the game's
    // hooks still see the root as it was. The parent link then stays until getOut() clears it.
    LevelContext& root = ctx.root();
    if (!canChangeOver(root, action)) return;
    root.game->beforeGetin(root);
    action.GAME->getin(root, *root.car);
    root.game->afterGetin(root);
    root.parent = &ctx;
}

void getOut(LevelContext& ctx, Action& action) {
    LevelContext& root = ctx.root();
    if (!canChangeOver(root, action)) return;
    root.game->beforeGetout(root);
    action.GAME->getout(root, *root.car);
    root.game->afterGetout(ctx);
    root.parent = nullptr;
}

void scaleRole(LevelContext&, Action& action) {
    if (action.ROLE && action.GAME) action.ROLE->setScale(action.number("value"));
}

void disappear(LevelContext& ctx, Action& action) {
    if (!action.ROLE) return;
    // Works in two steps: the target shrinks to a hundredth of its size within 50, then fades to
    // alpha 0 within 100, and only then is its role told to stop updating. The callbacks hold the
    // target by Ref, so it lives until the last one has run. The role is looked up at the end, by
    // the id under which the `spine` order records it, and may be gone by then.
    const Ref<DisplayObject> target = action.target;
    const auto stopRole = [&ctx, target] {
        if (const Ref<LevelPart> role = ctx.spineObjects.find(target->idText())) role->stopUpdate();
    };
    const auto fade = [&ctx, target, stopRole] {
        ctx.transMgr.add(target, {.time = fadeTime, .alpha = 0, .onComplete = stopRole});
    };
    ctx.transMgr.add(
        target, {.time = shrinkTime, .xScale = vanishedScale, .yScale = vanishedScale, .onComplete = fade});
}

}  // namespace

ActionTypes carActions() {
    using enum Listed;
    const Property delta = numberProperty("delta", 0, -10000, 10000);
    // `stop` is true unless the order says otherwise, so a bare `disable_ctrl` halts the role.
    // `set_ctrl_mode` shares the handler but takes the schema without `stop`, so it leaves the
    // role rolling.
    const Schema disabling = {flagProperty("stop", true), textProperty("mode", "hide")};
    const Schema mode = {textProperty("mode", "normal")};
    return {
        {"car_ctrl",
         inVocabulary,
         {numberProperty("dir", {}, -1, 1).required(), numberProperty("speedScale", 1, 0, 10)},
         makes<CarControl>()},
        {"car_prop", inVocabulary, {}, runs(setCarProperties)},
        {"speed", inVocabulary, {delta, flagProperty("now", false)}, runs(changeSpeed)},
        {"stop", inVocabulary, {}, runs(rollOut)},
        {"disable_car_ctrl", inVocabulary, disabling, runs(takeControl)},
        {"disable_ctrl", inVocabulary, disabling, runs(takeControl)},
        {"enable_car_ctrl", inVocabulary, mode, runs(giveControl)},
        {"enable_ctrl", inVocabulary, mode, runs(giveControl)},
        {"speed1", outside, {delta}, runs(changeSpeedAndControl)},
        {"set_ctrl_mode", outside, mode, runs(takeControl)},
        {"get_in", outside, {textProperty("order")}, runs(getIn)},
        {"get_out", outside, {textProperty("order")}, runs(getOut)},
        {"scale_role", outside, {numberProperty("value", {}, -10, 10).required()}, runs(scaleRole)},
        {"disappear", outside, {}, runs(disappear)},
    };
}

}  // namespace ruxi::levels
