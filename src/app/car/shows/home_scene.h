#pragma once

#include "app/car/vehicles/block_car.h"
#include "lib/game/base_game.h"

namespace ruxi::car {

// A village road along the lower edge of the screen, with clouds above it and block cars going both ways.
// It owns the physics world from create() to exit().
class HomeScene : public BaseGame {
  public:
    explicit HomeScene(Ref<Group> parent);
    ~HomeScene() override { exit(); }

    // Adds a sky behind the village. After create().
    void loadBg();

    struct Traffic {
        Ref<BlockCar> car;
        double startX = 0, speed = 0;
    };
    const std::vector<Traffic>& traffic() const { return traffic_; }

  protected:
    void onCreate() override;
    void onStart() override;
    void onPause() override;
    void onResume() override;
    void onExit() override;

  private:
    void addPlatform();
    void loadRoad();
    void createCars();
    void step();
    void drive(Traffic& traffic);

    const Ref<levels::LevelContext> ctx_;
    Ref<Group> cloudGroup_, uiGroup_, physicsGroup_;
    Ref<levels::LevelPiece> background_;
    std::vector<Traffic> traffic_;
    Subscription everyTick_;
};

}  // namespace ruxi::car
