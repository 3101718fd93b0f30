#pragma once

#include "app/car/vehicles/simple_car.h"

namespace ruxi::car {

struct AutoShowOptions {
    bool isPhysicsWorld = true;  // without one there are no cars
};
// Drifting clouds only.
inline constexpr AutoShowOptions galleryBackground{.isPhysicsWorld = false};

// A background: one piece of road whose orders run, with the cars of the courses crossing it from the left.
// The piece marks its middle with the `ext_id` "center", and its clouds with "cloud". It owns the physics
// world while it lives, so a screen ends it in `onHide(will)`.
class AutoShow {
  public:
    // Throws when the piece is missing or has no middle.
    AutoShow(Group& parent, const std::string& levelName, AutoShowOptions options = {});
    AutoShow(const AutoShow&) = delete;
    ~AutoShow() { removeSelf(); }

    // Brings the middle to a point of the screen. On a wide screen the clouds spread out.
    void setPosition(Vec2 point);
    void start();
    // Empty when no course has a car.
    Ref<SimpleCar> createCar();

    const std::vector<Ref<SimpleCar>>& cars() const { return cars_; }
    const std::vector<Ref<DisplayObject>>& clouds() const { return clouds_; }

  private:
    void load(const std::string& levelName);
    void removeSelf();
    void showCloudLayer();
    void driveCars();
    void cloudAutoMove();

    AutoShowOptions options_;
    Ref<levels::LevelContext> ctx_ = new levels::LevelContext;
    Ref<levels::LoaderManager> road_;
    Ref<DisplayObject> center_;
    std::vector<Ref<DisplayObject>> clouds_;
    std::vector<Ref<SimpleCar>> cars_;
    double untilNextCar_ = 0;  // ms
    Subscription everyTick_;
};

}  // namespace ruxi::car
