// The sliders, the steering wheel, and the table of all controllers.

#include "levels/games/controllers/controllers.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "levels/games/controlled/control.h"
#include "levels/games/controllers/controller_joystick.h"
#include "levels/runtime/helper.h"
#include "lib/system/screen.h"
#include "lib/ui/component/slider.h"
#include "lib/ui/component/steer.h"

namespace ruxi::levels {

namespace {

// A level line at the knob's height, as long as the region.
Bounds trackOf(const DisplayObject& knob, const DisplayObject& region) {
    // The bounds are in screen coordinates and are brought into those of the region's parent. The
    // knob has to share that parent, because its own `y` is used unconverted. Both ends get this
    // `y`, so the track has no height: a region from 100 to 300 and a knob at 40 give (100, 40) to
    // (300, 40) where the parent is neither moved nor scaled.
    const Bounds box = region.contentBounds();
    const Group& parent = *region.parent();
    return {parent.contentToLocal({box.xMin, box.yMin}).x, knob.y,
            parent.contentToLocal({box.xMax, box.yMin}).x, knob.y};
}

ControlUpdate updateOf(const component::SliderEvent& move) {
    // The time is in milliseconds, so 12 units in 40 ms make 300 per second if a tick is no longer
    // than that. Shorter times count as one tick, which avoids a division by zero and huge speeds
    // from events that come close together.
    const double speed = move.deltaDistance * 1000 / std::max(move.deltaTime, tickTime);
    return {.value = move.value, .rotateSpeed = speed, .moveSpeed = speed};
}

// A slider marked "1", whose speed is handed on; all else are buttons.
class ControllerConsole : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

  private:
    void initControl(const Ref<DisplayObject>& knob, const Ref<DisplayObject>& target) override {
        // Each control of the panel passes through here, and those without the mark "1" get the
        // button handling of the base class.
        if (extIdOf(knob) != "1") return ControllerBase::initControl(knob, target);
        const auto moved = [this, &knob = *knob, target](component::SliderEvent& move) {
            nudge(knob, target, updateOf(move));
        };
        // Unlike the other controllers, this one does not put its component into `components_`,
        // which is why `disableAll` leaves the slider working.
        component::add<component::Slider>(
            *knob, {.region = trackOf(*knob, *partOf(knob, "slider_region")), .onControl = moved});
    }
    Vec2 shownPosition() const override { return {screen().CX, ControllerBase::shownPosition().y}; }
};

// A lever that stays in one of `slider_level` steps.
class ControllerSliderStick : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

  private:
    static constexpr double mostSteps = 1000, aboveEdge = 70;

    void initControl(const Ref<DisplayObject>& knob, const Ref<DisplayObject>& target) override {
        // Every report of the lever sounds a click and goes through `drive`, not `nudge`, since a
        // lever that rests in a step sends no further updates to keep a speed alive.
        const auto stepped = [this, &knob = *knob, target](component::SliderEvent& move) {
            game_.ctx->host->sndMgr->play("slider_stick1");
            drive(knob, target, updateOf(move));
        };
        // A missing mark means one step. The limits apply before the cast, as a number too large
        // for an `int` must not reach it: 0 becomes 1, 5000 becomes 1000, and 3.7 is cut to 3.
        const double steps = levelObject(knob)->marks["slider_level"].toNumber().value_or(1);
        components_.push_back(component::add<component::SliderStick>(
            *knob, {.region = trackOf(*knob, *partOf(knob, "slider_region")),
                    .level = static_cast<int>(std::clamp(steps, 1.0, mostSteps)),
                    .onControl = stepped}));
    }
    // The height is fixed at 70 above the lower edge of the screen and does not depend on the base
    // class.
    Vec2 shownPosition() const override { return {screen().CX, screen().B - aboveEdge}; }
};

// A steering wheel, of which the upper half shows.
class ControllerSteer : public ControllerBase {
  public:
    using ControllerBase::ControllerBase;

  private:
    static constexpr double aboveEdge = 20;

    void initControl(const Ref<DisplayObject>& wheel, const Ref<DisplayObject>& target) override {
        const auto steered = [this, &wheel = *wheel, target](component::SteerEvent& turn) {
            // Only the wheel's value is passed on, without speeds. Every phase other than `moved`
            // is reported as a release, so a touch that is cancelled lets go of the wheel too.
            drive(wheel, target, {.value = turn.value, .isReleased = turn.touch.phase != TouchPhase::moved});
        };
        components_.push_back(component::add<component::Steer>(*wheel, {.onControl = steered}));
    }
    Vec2 shownPosition() const override { return {screen().CX, screen().B - aboveEdge}; }
};

// Gives all controller classes one function signature, so that the table can hold them side by
// side. The new controller becomes a child of the game's view.
template <class T>
Ref<ControllerBase> make(Control& game, const std::vector<Ref<DisplayObject>>& targets,
                         const std::string& uiName) {
    return createIn<T>(*game.view, game, targets, uiName);
}

struct ControllerType {
    std::string_view name;
    decltype(&make<ControllerBase>) create;
};

// A new controller class can be made by name only once it has a line here.
constexpr ControllerType controllerTypes[] = {
    {"controller_base", make<ControllerBase>},
    {"controller_console", make<ControllerConsole>},
    {"controller_joystick", make<ControllerJoystick>},
    {"controller_joystick_three", make<ControllerJoystickThree>},
    {"controller_slider_stick", make<ControllerSliderStick>},
    {"controller_steer", make<ControllerSteer>},
};

}  // namespace

Ref<ControllerBase> createController(const std::string& typeName, Control& game,
                                     const std::vector<Ref<DisplayObject>>& targets,
                                     const std::string& uiName) {
    // The name has to match exactly, including case. An unknown one throws and names the level
    // file, so that the faulty level can be found.
    const auto found = std::ranges::find(controllerTypes, typeName, &ControllerType::name);
    if (found == std::end(controllerTypes))
        throw ProgramError("controller " + typeName + " not exist in " + game.id->levelFile());
    return found->create(game, targets, uiName);
}

}  // namespace ruxi::levels
