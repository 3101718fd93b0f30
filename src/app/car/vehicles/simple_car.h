#pragma once

#include "app/car/vehicles/sprung_vehicle.h"

namespace ruxi::car {

// The car of a course, for backgrounds: its small picture as one box, on the wheels of its layout. It takes
// no touches, and reports contacts only after initCollisionListener().
class SimpleCar : public SprungVehicle {
  public:
    // `courseDir` ends in "/".
    SimpleCar(levels::LevelContext& ctx, std::string courseDir, double scale = 1);

    using SprungVehicle::initCollisionListener;

  protected:
    void build() override;
    std::vector<physics::Fixture> createBodyShape() const override;

  private:
    std::string courseDir_;
    double scale_;
};

}  // namespace ruxi::car
