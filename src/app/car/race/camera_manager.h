#pragma once

#include "app/car/vehicles/car.h"
#include "lib/game/camera.h"

namespace ruxi::car {

// The camera of the race. It holds the chassis left of the middle and low on the screen, and zooms out while
// the car is far above or below its start, unless the level has taken the zoom.
class CameraManager : public Camera {
  public:
    // Takes road and background of the host as its layers, and puts the car on the road's start mark.
    CameraManager(levels::HostServices& host, Car& car);

    // Brings the road to its size, and the car to the held point.
    void start();
    void update() override;
    // Takes the zoom until setAutoScale(). With 0 it zooms to what the car's height asks for.
    void scaleBy(double delta, double speed = 0.03, Callback<> done = {}) override;
    void setAutoScale(bool isAutomatic) override { controllableScale_ = !isAutomatic; }

    // It does not follow vertically while the level or a jump asks for that.
    void lockYTracking(bool isLocked) override;
    void setJumping(bool isJumping);

  private:
    std::optional<double> scaleForHeight() const;
    void zoomTo(double target, double speed, Callback<> done = {});

    Ref<DisplayObject> body_;
    double startY_ = 0;
    bool controllableScale_ = false, isLockedByLevel_ = false, isJumping_ = false;
};

}  // namespace ruxi::car
