#pragma once

#include "app/car/popups/game_popup.h"
#include "app/car/vehicles/car.h"

namespace ruxi::car {

// The goal is reached: ribbons fall, and in a window the car drives on for ever. It runs the physics world
// until it is removed, so what else lies in that must be frozen.
class GameFinish : public GamePopup {
  public:
    GameFinish(GameChoices choices, OpenedCar car)
        : GamePopup(std::move(choices)), openedCar_(std::move(car)) {}

    // All that its layout shows. Whoever makes them ready beforehand lets the card fly in without a halt.
    static std::vector<Ref<Texture>> pictures();

  private:
    void build() override;
    void onRemove() override;
    Ref<Group> addWindow(LayoutNode& layout);
    void addCar(Group& parent, const LayoutRecord& place);
    void follow(const LayoutNode& layout, const Ref<Group>& scenery, const Ref<Group>& lane);
    void celebrate();

    OpenedCar openedCar_;
    Ref<levels::LevelContext> carContext_ = new levels::LevelContext;
    Ref<Car> car_;
    Ref<Camera> camera_;
};

}  // namespace ruxi::car
