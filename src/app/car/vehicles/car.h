#pragma once

#include "app/car/document/car_document.h"
#include "app/car/vehicles/sprung_vehicle.h"

namespace ruxi::car {

class CarSticker;
class ParticleObject;

// A saved car as a vehicle: its painted cells and stickers are its shape, and the stickers come alive on the
// road. It enters itself as the `car` of the context, and is heard through the context's `host->sndMgr`.
class Car : public SprungVehicle {
  public:
    Car(levels::LevelContext& ctx, OpenedCar car, double carScale);
    ~Car() override;

    // Physics, contacts, the jump at a touch, and the stickers' animations.
    void start() override;
    void clearPhysics() override;  // the smoke goes too
    void handleAllAnimations(bool isOn);
    // Holds stickers and lamps on their current frame. Smoke follows setParticleTimeScale().
    void setPaused(bool isPaused);
    bool checkHasAlarm() const { return !alarms_.empty(); }
    // Flashes the lamps. CarSounds::light() calls this and adds the siren.
    void setAlarm(bool isOn);
    // Scales the picture of the body only.
    void setScale(double factor) override;
    // A hidden box around paint, stickers and wheels. The body is larger: it is the page.
    Ref<DisplayObject> getOriginBoundary() const override { return boundary_; }

    // Where the smoke is drawn: its last child, until a camera takes it as a layer.
    const Ref<Group>& particleParent() const { return particleParent_; }
    double scaleRatio() const { return scaleRatio_; }

  protected:
    void build() override;
    void onRemove() override;
    std::vector<physics::Fixture> createBodyShape() const override;

  private:
    class Lamp;

    void addSticker(const AttachmentRecord& record);
    void addWheelOf(const WheelRecord& record);
    void placeChassis(double leastWidth);
    void addBoundary();
    Vec2 placeOf(const GridCell& cell) const;  // in the body

    OpenedCar car_;
    Span ownWidth_;  // of the painted picture; beyond it lies scenery
    double carScale_, scaleRatio_, axleY_ = 0;
    Vec2 canvasMiddle_;  // in the picture of the body
    Ref<Group> picture_, particleParent_;
    Ref<DisplayObject> bodyImage_, boundary_;
    std::vector<physics::Fixture> outlines_;  // of stickers and hubs, as they were placed
    std::vector<Ref<CarSticker>> animated_;
    std::vector<Ref<Lamp>> alarms_;
    std::vector<Ref<ParticleObject>> pipes_;
    Subscription everyTick_;
};

}  // namespace ruxi::car
