#pragma once

#include "engine/sound/sounds.h"
#include "levels/runtime/interfaces.h"

namespace ruxi::car {

class Car;

// The sounds of a drive. Names come without "car_". The game loads and drops that group of sounds; the
// tap of a button is the scene's.
class CarSounds : public levels::GameSounds {
  public:
    static constexpr const char* group = "car";

    void startBg();
    void stopBg();
    void play(const std::string& name) override { play(name, {}); }
    // Returns whether it got a channel; only then is `onEnd` called, however the sound ends.
    bool play(const std::string& name, Callback<> onEnd);
    void loop(const std::string& name, Callback<> onEnd = {});
    bool horn(Callback<> onEnd) { return play("speak", std::move(onEnd)); }

    void truckMove(const std::string& name) override { truckMove(name, {}); }
    // Without a channel it takes the sound's own, or a free one.
    void truckMove(const std::string& name, std::optional<int> channel);
    void setTruckMoveSpeed(const std::string& name, double value) override;
    void truckStop(const std::string& name) override;

    // The car's lamps and their siren.
    void light(Car& car, bool isOn);
    void fadeOutAlarm() override;
    void rain() override;
    void rainStop() override;
};

}  // namespace ruxi::car
