#include "app/car/vehicles/simple_car.h"

#include "app/car/vehicles/wheel_maker.h"

namespace ruxi::car {

namespace {

constexpr double viewScale = 0.227;  // of "view.png" against the layout

// The body is its own chassis.
constexpr VehicleTuning tuning{.bodyMass = VehicleTuning().chassisMass, .bodyGravity = 1, .wheelGravity = 1};

}  // namespace

SimpleCar::SimpleCar(levels::LevelContext& ctx, std::string courseDir, double scale)
    : SprungVehicle(ctx, tuning), courseDir_(std::move(courseDir)), scale_(scale) {}

void SimpleCar::build() {
    name = "simple car";
    chassis_ = body_ = createIn<Group>(*this);
    createIn<Image>(*body_, courseDir_ + "view.png")->scale(scale_, scale_);
    for (const WheelRecord& record : courseWheels(courseDir_))
        for (const MadeWheel& wheel : makeWheels(record, nullptr, viewScale * scale_, *this, *body_))
            addWheel(wheel.object, wheel.diameter);
}

std::vector<physics::Fixture> SimpleCar::createBodyShape() const {
    return {{.shape = boxOf(*body_->localBounds())}};
}

}  // namespace ruxi::car
