// Actions that give, change, push and take bodies.

#include "engine/display/shape.h"
#include "engine/time/frames.h"
#include "levels/actions/action_table.h"
#include "levels/actions/body_lookup.h"
#include "levels/actions/runs_once.h"
#include "levels/documents/lh_node.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

using physics::BodyType;

// Builds the body from the properties the node came with. A fixed or dynamic body is left as it
// is; a kinematic one doesn't stop the building. Objects other than an LHNode with
// physicProperties are passed over.
void toPhysic(LevelContext&, Action& action) {
    const Ref<physics::Body> body = physics::bodyOf(*action.target);
    if (body && body->type() != BodyType::kinematic) return;
    auto* node = dynamic_cast<LHNode*>(action.target.get());
    if (node && node->physicProperties) node->createPhysicObjectForSprite(*node->physicProperties);
}

// The first run also takes the body's speed.
class ToDynamic : public Action {
  public:
    using Action::Action;

  private:
    void run(LevelContext&) override {
        // The step through fixed is what takes the speed. Later runs of the same action go
        // straight to dynamic, so a body that already moves keeps its speed.
        if (!std::exchange(isInitialized_, true)) setBodyType(*target, BodyType::fixed);
        setBodyType(*target, BodyType::dynamic);
    }

    bool isInitialized_ = false;
};

void toStatic(LevelContext& context, Action& action) {
    context.physicsJoints.remove(action.target->idText());
    setBodyType(*action.target, BodyType::fixed);
}

// Unlike destroy, this also drops the target's entry in spineObjects, which is kept under its id.
void removeObject(LevelContext& context, Action& action) {
    context.spineObjects.remove(action.target->idText());
    action.target->removeSelf();
}

void giveVelocity(LevelContext&, Action& action) {
    const Ref<physics::Body> body = physics::bodyOf(*action.target);
    if (!body) return;
    // Both speeds are replaced, not added to. With the defaults of 0, an action that gives only x
    // also stops the fall and the spin.
    body->setLinearVelocity({action.number("x"), action.number("y")});
    body->setAngularVelocity(action.number("w"));
}

// Presses a vehicle towards its own underside.
class SteadyForce : public LevelPart {
  public:
    SteadyForce(Ref<Vehicle> vehicle, Vec2 acceleration)
        : vehicle_(std::move(vehicle)),
          acceleration_(acceleration),
          everyTick_(enterFrame().subscribe([this](const FrameEvent&) { push(); })) {}

    void removeSelf() override { everyTick_.reset(); }
    void setPaused(bool isPaused) override { isPaused_ = isPaused; }

  private:
    void push() const {
        if (isPaused_ || vehicle_->isRemoved()) return;
        // At a chassis rotation of 0 the angle is 90, and an acceleration of 34 on both axes gives
        // (0, 34); at a rotation of 90 the angle is 180 and the push is (-34, 0).
        const double angle = radians(vehicle_->getChassis()->rotation + 90);
        const Vec2 along{std::cos(angle) * acceleration_.x, std::sin(angle) * acceleration_.y};
        // The factor of mass gives heavy and light members the same acceleration.
        for (const Ref<DisplayObject>& member : vehicle_->members())
            if (const Ref<physics::Body> body = physics::bodyOf(*member))
                body->applyForce(along * body->mass(), placeOf(member));
    }

    Ref<Vehicle> vehicle_;
    Vec2 acceleration_;  // 0 on an axis that is switched off
    Subscription everyTick_;
    bool isPaused_ = false;
};

void removeEverywhere(LevelContext& context, const std::string& key) {
    context.enterFrames.remove(key);
    for (const Ref<LevelContext>& subLevel : context.subLevels()) removeEverywhere(*subLevel, key);
}

void setForce(LevelContext& context, Action& action) {
    if (!action.ROLE) return;
    const std::string key = action.ROLE->idText() + " force";
    // The force may have been set from another sub-level, so the search starts at the root. This
    // keeps one force for a vehicle, and the newest wins.
    removeEverywhere(context.root(), key);
    const double value = action.number("value");
    // A value of 0 only switches the force off.
    if (value == 0) return;
    const Ref<SteadyForce> force =
        new SteadyForce(action.ROLE, {action.flag("x") ? value : 0, action.flag("y") ? value : 0});
    force->setPaused(context.paused);
    context.enterFrames.add(force, key);
}

void bounce(LevelContext&, Action& action) {
    if (action.ROLE) action.ROLE->bounce(action.number("force"));
}

// A frame around the screen, with mitred corners.
std::vector<physics::Fixture> wallsOf(const Action& action, const DisplayObject& marker) {
    constexpr double gap = 30, thickness = 80;
    // Clockwise from the top left.
    const auto cornersAt = [&](double distance) {
        // A negative inset grows the box: the inner edge lies 30 outside the screen and the outer
        // 110. For a screen from 0 to 480 that makes -30 to 510 and -110 to 590.
        const Bounds box = inset(screen().bounds(), -distance);
        return std::array{
            marker.contentToLocal({box.xMin, box.yMin}), marker.contentToLocal({box.xMax, box.yMin}),
            marker.contentToLocal({box.xMax, box.yMax}), marker.contentToLocal({box.xMin, box.yMax})};
    };
    const auto inner = cornersAt(gap), outer = cornersAt(gap + thickness);
    // from and to index the corners above, clockwise: left runs from 3, bottom left, to 0, top
    // left. The name is also that of the action's flag.
    static constexpr struct {
        const char* name;
        int from, to;
        double friction, bounce;
    } sides[] = {
        {"left", 3, 0, 0.8, 0}, {"right", 1, 2, 0.2, 0.4}, {"top", 0, 1, 0.2, 0.4}, {"bottom", 2, 3, 0.8, 0}};
    // The schema's ranges fit these casts: category ends at 32768 and mask at 65535, and
    // groupIndex stays within 10000 either way.
    const physics::Filter filter{static_cast<std::uint16_t>(action.number("category")),
                                 static_cast<std::uint16_t>(action.number("mask")),
                                 static_cast<std::int16_t>(action.number("groupIndex"))};
    std::vector<physics::Fixture> walls;
    // Neighbouring sides share the slanted edge from inner to outer corner, so they meet without
    // gap or overlap.
    for (const auto& [name, from, to, friction, bounce] : sides)
        if (action.flag(name))
            walls.push_back({.shape = physics::PolygonShape{{outer[from], outer[to], inner[to], inner[from]}},
                             .friction = friction,
                             .bounce = bounce,
                             .filter = filter});
    return walls;
}

// Carries the walls on an invisible fixed marker beside the target. The corners are turned into
// the marker's coordinates once, when the action runs, so a later scroll of the level isn't taken
// into account. The target must have a parent, which setBoundary checks.
class Boundary : public LevelPart {
  public:
    explicit Boundary(const Action& action)
        : marker_(createIn<Rect>(*action.target->parent(), action.target->x, action.target->y, 10, 10)) {
        marker_->isVisible = false;
        physics::BodyOptions body{.type = BodyType::fixed};
        if (std::vector<physics::Fixture> walls = wallsOf(action, *marker_); !walls.empty())
            body.fixtures = std::move(walls);
        physics::addBody(*marker_, body);
    }
    void removeSelf() override { marker_->removeSelf(); }

  private:
    Ref<Rect> marker_;
};

void setBoundary(LevelContext& context, Action& action) {
    const std::string key = action.target->idText() + " boundary";
    // Removed first in either case, so a repeated action puts up new walls for the present screen,
    // and enable false only takes the old ones down.
    context.enterFrames.remove(key);
    if (action.flag("enable") && action.target->parent()) context.enterFrames.add(new Boundary(action), key);
}

}  // namespace

ActionTypes bodyActions() {
    using enum Listed;
    const auto speed = [](std::string_view name) { return numberProperty(name, 0, -100000, 100000); };
    return {
        {"to_physic", outside, {}, runs(toPhysic)},
        {"physic_to_dynamic", inVocabulary, {}, makes<ToDynamic>()},
        {"physic_to_static", inVocabulary, {}, runs(toStatic)},
        {"remove_physic", outside, {}, runs([](LevelContext&, Action& action) {
             physics::dropBody(*action.target);
         })},
        {"remove", outside, {}, runs(removeObject)},
        {"destroy", inVocabulary, {}, runs([](LevelContext&, Action& action) {
             action.target->removeSelf();
         })},
        {"set_velocity", outside, {speed("x"), speed("y"), speed("w")}, runsOnce(giveVelocity)},
        {"set_force",
         outside,
         {numberProperty("value", 34, -100000, 100000), flagProperty("x", true), flagProperty("y", true)},
         runsOnce(setForce)},
        {"bounce", outside, {numberProperty("force", -220, -10000, 10000)}, runs(bounce)},
        {"physic_boundary",
         inVocabulary,
         {flagProperty("enable", true), flagProperty("left", true), flagProperty("right", true),
          flagProperty("top", true), flagProperty("bottom", true),
          numberProperty("groupIndex", -1, -10000, 10000), numberProperty("category", 1, 0, 32768),
          numberProperty("mask", 65535, 0, 65535)},
         runs(setBoundary)},
    };
}

}  // namespace ruxi::levels
