#pragma once

#include "app/car/race/game.h"
#include "lib/scenes/context.h"
#include "lib/ui/ui.h"

namespace ruxi::car {

// What lies over a race: two pedals, the horn, the lamp of a car that has one, and the pause button behind
// its tab. It lives as long as that race.
class DriveControls : public Group {
  public:
    DriveControls(Context& scene, Ref<RaceGame> game, Callback<> onPause)
        : scene_(scene), game_(std::move(game)), onPause_(std::move(onPause)) {}

    // Shows or hides all but the pause button. The lamp is dark while its switch is hidden.
    void setControllable(bool isControllable);

  private:
    void build() override;
    void addPedal(const std::string& side, double x);
    void addHorn();
    void addAlarm();
    void addPauseButton();
    void switchAlarm(bool isOpen);

    Context& scene_;
    Ref<RaceGame> game_;
    Callback<> onPause_;
    Ref<Group> steering_;
    Ref<ui::SwitchButton> horn_, alarmBttn_;
};

}  // namespace ruxi::car
