#include "devtools/trials/yard_services.h"

#include "devtools/trials/trial_button.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/text.h"
#include "levels/runtime/helper.h"
#include "lib/graphics/display.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

constexpr double engineFade = 500, alarmFade = 1000;

std::string idOf(const std::string& name) {
    return std::string(YardSounds::group) + "_" + name;
}

void fadeOut(const std::string& name, double time) {
    for (const SoundPlay& play : SoundLoader.plays(idOf(name))) play.fadeOut(time);
}

}  // namespace

YardSounds::YardSounds() {
    SoundLoader.dynamicLoadSounds(group);
}

void YardSounds::unload() {
    SoundLoader.removeDynamicSounds(group);
}

void YardSounds::play(const std::string& name) {
    SoundLoader.play(idOf(name));
}

void YardSounds::truckMove(const std::string& name) {
    SoundLoader.playIfNotPlaying(idOf(name), {.loops = endlessLoops, .fadeIn = engineFade});
}

void YardSounds::setTruckMoveSpeed(const std::string& name, double value) {
    for (const SoundPlay& play : SoundLoader.plays(idOf(name)))
        play.setPitch(std::clamp(0.1 + value, 0.8, 2.0));
}

void YardSounds::truckStop(const std::string& name) {
    fadeOut(name, engineFade);
}

void YardSounds::fadeOutAlarm() {
    for (const char* name : {"light1", "light2"}) fadeOut(name, alarmFade);
}

void PaintingSheet::build() {
    const Vec2 middle = screen().bounds().centre();
    addFullScreenColorBackground(*this, house::paper)->addTouchListener([](TouchEvent&) { return true; });
    createIn<Text>(*this, {figure_, middle.x, middle.y - 200, 96, Font::rounded, house::ink});
    addTrialButton(*this, "confirm", middle, [this] { confirm(); });
}

void PaintingSheet::show(double time) {
    isVisible = true;
    ctx_->transMgr.add(this, {.time = time, .y = 0});
}

void PaintingSheet::hide() {
    ctx_->transMgr.cancel(this);
    isVisible = false;
    y = screen().RH;
}

void PaintingSheet::confirm() {
    hide();
    levels::reportPainting(*Ref(ctx_), Ref(tag_));
}

}  // namespace ruxi::devtools
