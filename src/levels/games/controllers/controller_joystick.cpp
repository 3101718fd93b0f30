/*
 * Turns the motion of a crank into speeds for game objects. Each knob is moved with its arm into a
 * group about the base, and a joystick component on that group reports every turn. A turn is
 * scaled to speeds per second, held within limits that grow with the radius, and handed to
 * `nudge`, and it also asks for a creaking sound.
 */
#include "levels/games/controllers/controller_joystick.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "levels/games/controlled/control.h"
#include "levels/runtime/helper.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

constexpr double ticksPerSecond = 1000 / tickTime;
constexpr double topSpeedPerRadius = 10;
const std::string crankSound = "handauge1";

// A group with its origin on the base, in which the parts keep their places.
Ref<Group> groupAbout(const DisplayObject& base, std::initializer_list<Ref<DisplayObject>> parts) {
    const Ref<Group> group = createIn<Group>(*base.parent(), base.x, base.y);
    for (const Ref<DisplayObject>& part : parts) {
        group->insert(part);
        part->translate(-base.x, -base.y);
    }
    return group;
}

}  // namespace

void ControllerJoystick::build() {
    // The default has to be set before the base class builds the panel under this name.
    if (uiName_.empty()) uiName_ = "joystick";
    ControllerBase::build();
}

void ControllerJoystick::initControl(const Ref<DisplayObject>& knob, const Ref<DisplayObject>& target) {
    // After the first call the knob's parent is the group made below, which carries the component,
    // so a second target of the same knob ends here.
    if (component::get<component::Joystick>(*knob->parent())) return;  // it drives its first target only
    const Ref<DisplayObject> base = partOf(knob, "joystick_base"), body = partOf(knob, "joystick_body");
    const double radius = radiusOf(knob);
    const auto turned = [this, &knob = *knob, target, radius](component::JoystickEvent& turn) {
        creak();
        nudge(knob, target, speedsOf(turn, radius));
    };
    // The list in `components_` is what `disableAll` and `enableAll` switch, so a crank left out
    // of it could not be stopped.
    components_.push_back(component::add<component::Joystick>(
        *groupAbout(*base, {body, knob}),
        {.base = base, .touchRegion = knob, .radius = radius, .onControl = turned}));
}

double ControllerJoystick::radiusOf(const Ref<DisplayObject>& knob) const {
    // The game's own radius wins over the mark. A mark that is absent or no number counts as 0,
    // which throws.
    const double radius =
        game_.stickRadius.value_or(levelObject(knob)->marks["joystick_radius"].toNumber().value_or(0));
    if (radius <= 0) throw missingError("joystick_radius", "above 0", knob);
    return radius;
}

ControlUpdate ControllerJoystick::speedsOf(const component::JoystickEvent& turn, double radius) const {
    // A step against the game's direction gives 0: with direction -1, a step of 2 has the product
    // -2. Other steps are capped at ten times the radius, so a radius of 50 allows -500 to 500.
    const auto speed = [&](double step) {
        if (game_.direction && step * *game_.direction < 0) return 0.0;
        return std::clamp(step * ticksPerSecond, -topSpeedPerRadius * radius, topSpeedPerRadius * radius);
    };
    return {.rotateSpeed = speed(turn.deltaAngle), .moveSpeed = speed(turn.deltaArcLength)};
}

// One sound plays, and one more may wait for its end.
void ControllerJoystick::creak() {
    const HostServices& host = *game_.ctx->host;
    const auto isSilent = [id = host.name + "_" + crankSound] { return !SoundLoader.isPlaying(id); };
    const auto play = [sounds = host.sndMgr] { sounds->play(crankSound); };
    // Dropping the sound that already waits keeps fast turning from piling up a queue of them.
    game_.timerMgr.clearTimer(std::exchange(waitingSound_, {}));
    if (isSilent()) return play();
    waitingSound_ = game_.timerMgr.peroidCheck(tickTime, isSilent, play);
}

void ControllerJoystick::reset() {
    forgetFirstMoves();
    enableAll();
}

Vec2 ControllerJoystick::shownPosition() const {
    return {screen().R - contentWidth(), ControllerBase::shownPosition().y};
}

Vec2 ControllerJoystickThree::shownPosition() const {
    return {screen().CX, ControllerJoystick::shownPosition().y};
}

}  // namespace ruxi::levels
