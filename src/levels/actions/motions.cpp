// Actions that tie an object to a hidden anchor with a motor joint, and steer the motor.

#include <limits>

#include "engine/display/shape.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "levels/actions/action_table.h"
#include "levels/actions/body_lookup.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

using physics::BodyType;

// Ticks per second. Dividing a speed by it gives the way covered in one tick, which the arrival
// tests use as their measure.
constexpr double frameRate = 1000 / tickTime;
// Just long enough to move a step out of the current call and into a later timer callback.
constexpr double nextTick = 1;  // ms

// Gives 1, -1 or 0: for -5 it is 0 - 1. A zero stays zero, so a Swing whose scale along the axis
// is 0 gets no speed.
double signOf(double value) {
    return (value > 0) - (value < 0);
}

// An object has one motion at a time. Its joint, anchor, timer and test end together: when another motion
// replaces it, or the object or the level goes.
class Motion : public Action {
  public:
    using Action::Action;

    // The tick goes first, because the tests use the joint without asking whether it is there.
    // Members are emptied before their objects are told to go, so a call that comes back here
    // during a removal finds nothing to remove twice.
    void removeSelf() override {
        everyTick_.reset();
        if (timer_) std::exchange(timer_, {})->cancel();
        if (joint_) std::exchange(joint_, {})->removeSelf();
        if (anchor_) std::exchange(anchor_, {})->removeSelf();
        // The hook holds a bare pointer to this motion, so it must leave the object before the
        // motion is gone.
        if (object_) std::exchange(object_, {})->dropRemovalHook(removalHook_);
        body_ = {};
        context_ = nullptr;
    }
    void setPaused(bool isPaused) override { isPaused_ = isPaused; }

  protected:
    // Called at the end of run(), when the object, its body and the context are set and the motion
    // is already listed.
    virtual void start() = 0;

    Ref<DisplayObject> createAnchor(Vec2 place, double size) {
        // Created in the object's own parent, so that both places are measured in the same
        // coordinates.
        anchor_ = createIn<Rect>(*object_->parent(), place.x, place.y, size, size);
        anchor_->isVisible = false;
        // The anchor must not get in the way: a sensor pushes nothing, and fixtures that share a
        // negative group never collide with one another.
        physics::addBody(
            *anchor_, {.type = BodyType::fixed, .fixtures = {{.filter = {.group = -1}}}, .isSensor = true});
        return anchor_;
    }

    void startPiston(const Ref<DisplayObject>& anchor, Vec2 axis, double force, double speed) {
        // Without gravity and rotation, the motor alone moves the body along the axis.
        body_->setGravityScale(0);
        body_->setFixedRotation(true);
        joint_ = physics::pistonJoint(anchor, object_, placeOf(anchor), axis);
        joint_->isMotorEnabled = true;
        joint_->maxMotorForce = force;
        joint_->motorSpeed = speed;
        // A fixed body does not follow a motor, so the motion really begins here. Since `after`
        // holds one step at a time, calling it again before this has run would cancel it.
        after(nextTick, [this] { body_->setType(BodyType::dynamic); });
    }

    // In place of what is still waiting.
    void after(double delay, std::function<void()> step) {
        if (timer_) timer_->cancel();
        // The callback keeps the motion alive through the step, which itself captures only a bare
        // `this`.
        timer_ = context_->timerMgr.setTimeout(delay, [self = Ref(this), step = std::move(step)] { step(); });
    }

    // Calls test() once a tick, until disarm().
    void arm() {
        everyTick_ = enterFrame().subscribe([this](const FrameEvent&) {
            // A pause set here holds back the test alone; the motor and a waiting timer are not
            // touched.
            if (!isPaused_) test();
        });
    }
    void disarm() { everyTick_.reset(); }
    virtual void test() {}

    void arrive() {
        disarm();
        // MoveTo arrives without a joint when it is already at its goal.
        if (joint_) {
            joint_->isMotorEnabled = false;
            joint_->motorSpeed = 0;
        }
        // The body is fixed before the completion is reported, so orders that follow find it
        // standing still.
        after(nextTick, [this] {
            body_->setType(BodyType::fixed);
            // Orders run here may end this motion, which sets context_ to null. The temporary
            // reference keeps the context until the call returns.
            onActionComplete(*Ref(context_), *this);
        });
    }

    void setSpeed(std::optional<double> speed, double factor = 1) {
        // An update may carry no speed, or come while there is no joint. Both leave the motor as
        // it is.
        if (joint_ && speed) joint_->motorSpeed = *speed * factor;
    }

    // Empty without a `goal`. The verb begins the message for one that is missing.
    Ref<DisplayObject> findGoal(const std::string& verb) const {
        const std::string name = text("goal");
        if (name.empty()) return {};
        if (const Ref<DisplayObject> goal = find(name)) return goal;
        throw ProgramError(verb + " to " + name + "! " + name + " not exist!");
    }

    LevelContext* context_ = nullptr;  // that lists it
    Ref<DisplayObject> object_;        // the target when it started
    Ref<physics::Body> body_;
    Ref<physics::Joint> joint_;

  private:
    void run(LevelContext& context) final {
        // Ends this motion's own earlier run, and the next line ends any other listed under the
        // target's id, before a second joint could pull at the same body. Both come before the
        // test for removal, so a removed target still loses its old motion.
        end();
        context.physicsJoints.remove(target->idText());
        if (target->isRemoved()) return;
        body_ = requireBody(target);
        object_ = target;
        context_ = &context;
        isPaused_ = context.paused;
        context.physicsJoints.add(this, object_->idText());
        removalHook_ = object_->addRemovalHook([this] { end(); });
        start();
    }

    void end() {
        // Leaving the list may drop the last reference, so this one keeps the motion until the
        // return. Once context_ is null the call does nothing, and can therefore be repeated.
        const Ref<Motion> alive = this;
        if (context_) context_->physicsJoints.remove(this);
    }

    Ref<DisplayObject> anchor_;  // its own only, never a vehicle
    Ref<Timer> timer_;
    Subscription everyTick_;
    ListenerId removalHook_ = 0;
    bool isPaused_ = false;
};

// Holds what differs between swinging sideways and up and down. The direction also picks the
// coordinate: its dot product with a place or a scale gives just x or just y.
struct SwingAxis {
    Vec2 direction;
    const char *back, *forth;  // the properties that bound the way
    Vec2 anchorOffset;
    double anchorSize;
};
constexpr SwingAxis alongX{{1, 0}, "left", "right", {400, 0}, 500}, alongY{{0, 1}, "up", "down", {}, 50};

// To and fro between two bounds, for ever, with a short rest at each.
class Swing : public Motion {
  public:
    Swing(ActionSetup setup, SwingAxis axis) : Motion(std::move(setup)), axis_(axis) {}

  private:
    static constexpr double speedFactor = 25, force = 200000, restTime = 100, restingShare = 0.01;

    double position() const { return dot(placeOf(object_), axis_.direction); }

    void start() override {
        // Both bounds are measured from where the object stands now: at x = 300 with "left" 50 and
        // "right" 80 it swings between 250 and 380.
        lower_ = position() - number(axis_.back);
        upper_ = position() + number(axis_.forth);
        // A speed of 4 becomes 4 * 25 = 100, and -100 for an object mirrored along the axis, so a
        // mirrored one sets out the other way.
        speed_ =
            number("speed") * speedFactor * signOf(dot({object_->xScale, object_->yScale}, axis_.direction));
        startPiston(createAnchor(placeOf(object_) + axis_.anchorOffset, axis_.anchorSize), axis_.direction,
                    force, speed_);
        arm();
    }

    void test() override {
        if (position() >= lower_ && position() <= upper_) return;
        // The body is still beyond its bound when it turns. With the test left on, the next tick
        // would turn it round again.
        disarm();
        speed_ = -speed_;
        // The new direction is set at a hundredth of the speed while the body rests: 100 becomes
        // -1 here, and -100 once the rest is over.
        joint_->motorSpeed = speed_ * restingShare;
        body_->setType(BodyType::fixed);
        after(restTime, [this] {
            joint_->motorSpeed = speed_;
            body_->setType(BodyType::dynamic);
            // A second rest gives the body time to come back inside the bounds before they are
            // tested again.
            after(restTime, [this] { arm(); });
        });
    }

    SwingAxis axis_;
    double lower_ = 0, upper_ = 0, speed_ = 0;
};

enum class Trip { once, toAndFro };

// Travels in a straight line. A single trip measures the distance to its goal, while the endless
// one reads the joint's own translation between its limits.
class MoveTo : public Motion {
  public:
    MoveTo(ActionSetup setup, Trip trip) : Motion(std::move(setup)), trip_(trip) {}
    void onControlUpdate(const ControlUpdate& update) override { setSpeed(update.moveSpeed); }

  private:
    enum class End { none, start, goal };

    Vec2 goalPoint() const {
        const Ref<DisplayObject> goal = findGoal("Move");
        if (!goal) return placeOf(object_) + Vec2{number("dx"), number("dy")};
        // A coordinate that is switched off keeps the object's own value: with "x" off the object
        // moves only up or down.
        return {flag("x") ? goal->x : object_->x, flag("y") ? goal->y : object_->y};
    }

    void start() override {
        constexpr double there = 0.1, anchorSize = 20;
        goal_ = goalPoint();
        const Vec2 way = goal_ - placeOf(object_);
        // So short a way gives the joint no usable axis. The action completes at once, even when
        // it was meant to go to and fro.
        if (std::abs(way.x) <= there && std::abs(way.y) <= there) return arrive();
        startPiston(createAnchor(placeOf(object_), anchorSize), way, number("max_Force"), number("speed"));
        if (trip_ == Trip::toAndFro) {
            joint_->isLimitEnabled = true;
            // Translation counts from the starting place: a way of (30, 40) gives the limits -1
            // and 50.
            joint_->setLimits(-1, way.length());
            lastEnd_ = End::none;
        }
        // A single trip without "check_complete" is never tested, so its motor keeps running and
        // no completion is reported.
        if (trip_ == Trip::toAndFro || flag("check_complete")) arm();
    }

    void test() override { trip_ == Trip::once ? testArrival() : testEnds(); }

    void testArrival() {
        constexpr double leeway = 1.5, slowest = 200;
        // The goal counts as reached within one and a half ticks of travel, so that a fast body
        // does not jump past it between two tests. At 60 ticks a second, a speed of 1000 allows
        // 25, and a speed of 100 falls back on the minimum, 200 / 60 or about 3.3.
        const double step = std::max(std::abs(joint_->motorSpeed) * leeway, slowest) / frameRate;
        if (step > distance(placeOf(object_), goal_)) arrive();
    }

    void testEnds() {
        constexpr double slack = 0.5;  // a limit may hold the body just short of itself
        const double way = joint_->translation();
        // With limits of -1 and 50 the body turns at -0.5 and at 49.5, so its start at 0 is not
        // yet an end. lastEnd_ keeps the same end from turning it again on the next tick, while it
        // is still within the slack.
        if (way <= joint_->lowerLimit + slack && lastEnd_ != End::start)
            reverseAt(End::start);
        else if (way >= joint_->upperLimit - slack && lastEnd_ != End::goal)
            reverseAt(End::goal);
    }

    void reverseAt(End end) {
        lastEnd_ = end;
        const double speed = -joint_->motorSpeed;
        // An idle time of zero or less means turning without a rest, so the body stays dynamic.
        if (number("idle") <= 0) return setSpeed(speed);
        body_->setType(BodyType::fixed);
        after(number("idle"), [this, speed] {
            body_->setType(BodyType::dynamic);
            setSpeed(speed);
        });
    }

    Trip trip_;
    Vec2 goal_;
    End lastEnd_ = End::none;
};

enum class Turn { endless, toAngle };

class Rotation : public Motion {
  public:
    Rotation(ActionSetup setup, Turn turn) : Motion(std::move(setup)), turn_(turn) {}
    void onControlUpdate(const ControlUpdate& update) override {
        // An endless turn keeps the direction of its "speed" property: an update of 80 turns at
        // -80 when the property is -50. A turn to an angle takes the update as it is.
        setSpeed(update.rotateSpeed, turn_ == Turn::endless ? signOf(number("speed")) : 1);
    }

  private:
    // Brings an angle into the range from -180 to 180: 270 becomes -90, and 450 becomes 90.
    static double folded(double angle) { return std::remainder(std::fmod(angle, 360), 360); }

    void start() override {
        constexpr double torque = 300000, anchorSize = 20;
        const Vec2 pivot = anchorOf(*this, object_);
        const Ref<DisplayObject> goal = findGoal("Rotate"),
                                 vehicle = getNpcCarBodyByExtension(*context_, *this);
        // The rotation of a goal wins over the "angle" property.
        angle_ = folded(goal ? goal->rotation : number("angle"));
        body_->setType(BodyType::dynamic);
        body_->setGravityScale(0);
        // With a vehicle no anchor is created, so anchor_ stays empty and removeSelf cannot take
        // the vehicle away.
        joint_ = physics::pivotJoint(vehicle ? vehicle : createAnchor(pivot, anchorSize), object_, pivot);
        // Returning here also leaves the test off, which would read the joint.
        if (!joint_) return;
        joint_->isMotorEnabled = true;
        joint_->maxMotorTorque = torque;
        joint_->motorSpeed = number("speed");
        if (turn_ == Turn::toAngle) arm();
    }

    void test() override {
        constexpr double leeway = 1.2;
        // The leeway is the turn of 1.2 ticks: at a speed of 50 and 60 ticks a second, that is one
        // degree.
        if (std::abs(folded(object_->rotation) - angle_) < std::abs(joint_->motorSpeed) * leeway / frameRate)
            arrive();
    }

    Turn turn_;
    double angle_ = 0;
};

void steerPath(LevelContext&, Action& action) {
    // A target that is not a level object has no path to steer and is left alone.
    if (LevelObject* object = levelObject(action.target))
        action.flag("play") ? object->startPathMovement() : object->stopPathMovement();
}

// The bounds take their names from the axis, the same ones that Swing::start reads.
Schema swingSchema(const SwingAxis& axis, double topSpeed) {
    return {numberProperty("speed", {}, -topSpeed, topSpeed).required(),
            numberProperty(axis.back, 50, 0, 1e6), numberProperty(axis.forth, 50, 0, 1e6)};
}

constexpr double any = std::numeric_limits<double>::infinity();

// `last` is the one property in which the two moves differ: "check_complete" for the single trip,
// "idle" for the endless one.
Schema moveSchema(Property last) {
    return {numberProperty("speed", 100, -100000, 100000),
            textProperty("goal"),
            flagProperty("x", true),
            flagProperty("y", true),
            numberProperty("dx", 0, -any, any),
            numberProperty("dy", 0, -any, any),
            numberProperty("max_Force", 2000000, 0, any),
            std::move(last)};
}

}  // namespace

// Pairs of actions share a class, and the argument of `makes` tells them apart: the axis for
// Swing, the trip for MoveTo and the turn for Rotation.
ActionTypes motionActions() {
    using enum Listed;
    const Property turnSpeed = numberProperty("speed", 50, -100000, 10000);
    return {
        {"move_left_right", inVocabulary, swingSchema(alongX, 10000), makes<Swing>(alongX)},
        {"move_up_down", inVocabulary, swingSchema(alongY, 100000), makes<Swing>(alongY)},
        {"move_to", inVocabulary, moveSchema(flagProperty("check_complete", true)),
         makes<MoveTo>(Trip::once)},
        {"move_to_and_fro", outside, moveSchema(numberProperty("idle", 1000, -1, any)),
         makes<MoveTo>(Trip::toAndFro)},
        {"rotate", inVocabulary, {turnSpeed, textProperty("anchor")}, makes<Rotation>(Turn::endless)},
        {"rotate_to",
         inVocabulary,
         {turnSpeed, textProperty("anchor"), textProperty("goal"), numberProperty("angle", 0, -360, 360)},
         makes<Rotation>(Turn::toAngle)},
        {"path", inVocabulary, {textProperty("name"), flagProperty("play", true)}, runs(steerPath)},
    };
}

}  // namespace ruxi::levels
