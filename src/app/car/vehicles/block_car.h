#pragma once

#include "app/car/vehicles/blocks.h"
#include "app/car/vehicles/sprung_vehicle.h"
#include "strokes/records/drawing_info.h"

namespace ruxi::car {

struct BlockCarOptions {
    Ref<Group> blocks;         // the car takes them out, where they are on the screen
    Ref<Texture> bodyPicture;  // shown in place of all but the wheels once it starts
    const BlockCatalogue* catalogue = &stockBlocks();
    bool hasSimpleShape = false;  // one box, in place of one for each block
};

// What is left out stays as it is.
struct FilterFields {
    std::optional<std::uint16_t> category, mask;
    std::optional<std::int16_t> group;
};

// A car that is put together from blocks, for a world of 60 units a metre. It can fall apart and be mended.
// It reports contacts only after initCollisionListener().
class BlockCar : public SprungVehicle {
  public:
    static constexpr double unitsPerMetre = 60;
    BlockCar(levels::LevelContext& ctx, BlockCarOptions options);

    void start() override;
    using SprungVehicle::initCollisionListener;

    // Out of control it follows neither setSpeed() nor a touch.
    void setControllable(bool isControllable) { isUnderControl_ = isControllable; }
    void setSpeed(double value) override;
    void setAutoSpeed(double value) { SprungVehicle::setSpeed(value); }
    void speedUp(double delta, bool now = false) override;
    void setGravityScale(double factor) override;  // of all members alike; a repair keeps it
    // These count from the next start or repair on.
    void setFilter(physics::Filter filter) { bodyFilter_ = wheelFilter_ = filter; }
    void setWheelCollideFilter(const FilterFields& fields);
    void eachSetProperties(const std::function<void(physics::Body&)>& change) const { eachBody(change); }
    // Forgets what it stands on. It counts as flying until it touches something anew.
    void resetTouch() { contacts_.clear(); }
    // Drops all listeners of `collided`, and is as before its first drive.
    void resetStatus();

    // Glides to the left edge of the target, and stays out of control.
    void stopAt(const Ref<DisplayObject>& target, Callback<> onStopped);
    // The parts fly off, each at a random speed and spin up to these.
    void broken(double speed = 10000, double spin = 720);
    // Whole and at rest where it was started. Also brings it back after clearPhysics().
    void repaired();

  protected:
    void build() override;
    std::vector<physics::Fixture> createBodyShape() const override;
    bool touch(TouchEvent& event) override;
    Vec2 middle() const override { return body_->boundsThrough(body_->transform())->centre(); }

  private:
    void addWheelBlock(const Ref<DisplayObject>& block);
    void showPicture();

    BlockCarOptions options_;
    bool isMirrored_ = false, isUnderControl_ = true;
    double gravityScale_ = 1;
    std::vector<Ref<DisplayObject>> bodyBlocks_;  // until the picture takes their place
    Bounds pictureBox_;
    std::vector<Bounds> boxes_;
    std::vector<std::pair<Ref<DisplayObject>, Placement>> startPlaces_;
};

}  // namespace ruxi::car
