#include "app/car/scene_game/drive_controls.h"

#include "app/ui/corner_buttons.h"
#include "engine/display/helpers.h"
#include "lib/ui/widget.h"
#include "lib/ui/widget_helper.h"

namespace ruxi::car {

namespace {

constexpr Vec2 pedalInset{180, 200};  // from the lower corners
constexpr double pedalScale = 1.2;
constexpr int off = 0, on = 1;  // the faces of a switch

std::string picture(const std::string& name) {
    return "assets/images/scene/game/" + name + ".png";
}

}  // namespace

void DriveControls::build() {
    steering_ = createIn<Group>(*this);
    addPedal("left", screen().L + pedalInset.x);
    addPedal("right", screen().R - pedalInset.x);
    addHorn();
    addAlarm();
    addPauseButton();
    setControllable(game_->carControllable());
}

void DriveControls::addPedal(const std::string& side, double x) {
    // A button reports one end for all fingers on it; the race must hear of each.
    const auto fingers = std::make_shared<std::vector<TouchEvent>>();
    const auto press = [this, fingers](TouchEvent& event) {
        fingers->emplace_back(event).target = nullptr;  // or the pedal would hold itself
        game_->touch(event);
    };
    const auto lift = [this, fingers] {
        for (TouchEvent& finger : std::exchange(*fingers, {})) {
            finger.phase = TouchPhase::ended;
            game_->touch(finger);
        }
    };
    const Ref<ui::PushButton> pedal = createIn<ui::PushButton>(
        *steering_, {picture(side), picture(side + "-press"), press, lift, lift, lift});
    pedal->scale(pedalScale, pedalScale);
    putAt(*pedal, {x, screen().B - pedalInset.y});
}

void DriveControls::addHorn() {
    const auto sound = [this] {
        if (game_->sounds().horn([horn = horn_] { horn->setDefault(off); })) horn_->setDefault(on);
    };
    horn_ = createIn<ui::SwitchButton>(
        *steering_, {.items = {{.image = picture("horn-off"), .overScale = 0.95, .onRelease = sound},
                               {.image = picture("horn-on"), .overScale = 0.95}},
                     .autoSwitch = false});
    putAt(*horn_, {rightCorner().x, screen().CY});
}

void DriveControls::addAlarm() {
    alarmBttn_ = widget::newSwitchButton(
        *steering_, scene_, picture("light-off"), picture("light-on"), [this] { switchAlarm(true); },
        [this] {
            alarmBttn_->switchBack();
            switchAlarm(false);
        });
    alarmBttn_->isVisible = game_->car().checkHasAlarm();
    putAt(*alarmBttn_, rightCorner());
}

void DriveControls::switchAlarm(bool isOpen) {
    game_->sounds().light(game_->car(), isOpen && game_->carControllable());
}

void DriveControls::addPauseButton() {
    const Ref<Group> panel = createIn<Group>(*this);
    widget::newEasyButton(*panel, scene_,
                          {.image = picture("pauseButton"), .onRelease = [this] { onPause_(); }});
    putAt(*panel, leftCorner());
    createIn<LeftTopHiddenTrigger>(*this, {.panel = panel, .startsHidden = true}, scene_)->hide();
}

void DriveControls::setControllable(bool isControllable) {
    steering_->isVisible = isControllable;
    switchAlarm(alarmBttn_->curIdx() == on);
}

}  // namespace ruxi::car
