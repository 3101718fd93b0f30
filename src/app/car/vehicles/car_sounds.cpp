#include "app/car/vehicles/car_sounds.h"

#include "app/car/vehicles/car.h"
#include "lib/config/app.h"
#include "lib/media/sound_list.h"

namespace ruxi::car {

namespace {

constexpr double shortFade = 500, longFade = 1000;
constexpr const char* sirens[] = {"light1", "light2"};

std::string idOf(const std::string& name) {
    return std::string(CarSounds::group) + "_" + name;
}

void keepLooping(const std::string& name, double fadeIn, std::optional<int> channel = {}) {
    SoundLoader.playIfNotPlaying(idOf(name), {.channel = channel, .loops = endlessLoops, .fadeIn = fadeIn});
}

void fadeOut(const std::string& name, double time) {
    for (const SoundPlay& play : SoundLoader.plays(idOf(name))) play.fadeOut(time);
}

}  // namespace

void CarSounds::startBg() {
    if (app().config.music_state) keepLooping("bg_normal", longFade);
}

void CarSounds::stopBg() {
    SoundLoader.stop(idOf("bg_normal"));
}

bool CarSounds::play(const std::string& name, Callback<> onEnd) {
    return static_cast<bool>(
        SoundLoader.play(idOf(name), {.onComplete = [onEnd](const SoundEnd&) { onEnd(); }}));
}

void CarSounds::loop(const std::string& name, Callback<> onEnd) {
    SoundLoader.play(idOf(name),
                     {.loops = endlessLoops, .onComplete = [onEnd](const SoundEnd&) { onEnd(); }});
}

void CarSounds::truckMove(const std::string& name, std::optional<int> channel) {
    keepLooping(name, shortFade, channel);
}

void CarSounds::setTruckMoveSpeed(const std::string& name, double value) {
    for (const SoundPlay& play : SoundLoader.plays(idOf(name)))
        play.setPitch(std::clamp(0.1 + value, 0.8, 2.0));
}

void CarSounds::truckStop(const std::string& name) {
    fadeOut(name, shortFade);
}

void CarSounds::light(Car& car, bool isOn) {
    car.setAlarm(isOn);
    if (isOn && car.checkHasAlarm()) return keepLooping("light2", shortFade);
    for (const char* siren : sirens) SoundLoader.stop(idOf(siren));
}

void CarSounds::fadeOutAlarm() {
    for (const char* siren : sirens) fadeOut(siren, longFade);
}

void CarSounds::rain() {
    keepLooping("weather_rain", shortFade);
}

void CarSounds::rainStop() {
    SoundLoader.stop(idOf("weather_rain"));
}

}  // namespace ruxi::car
