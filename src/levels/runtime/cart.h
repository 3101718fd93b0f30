#pragma once

#include "engine/physics/joint.h"
#include "levels/runtime/ground_contacts.h"
#include "levels/runtime/interfaces.h"

namespace ruxi::levels {

// A box on two wheels. Pictures are paths in the resource folder, stretched to fit; without one the part
// is drawn plain.
struct Wagon {
    std::string picture, wheelPicture;
    Vec2 size{360, 130};  // of the box; the axles lie on its lower edge
    double wheelRadius = 50;
    double wheelBase = 230;
};

struct CartOptions {
    std::vector<Wagon> wagons = {Wagon{}};  // the head, then its trailers, which hang on to the left
    Vec2 scale{1, 1};                       // a negative x mirrors the pictures
    physics::Filter filter{.group = -1};
    Ref<GameSounds> sounds = new GameSounds;
    std::string engineSound = "run";
};

// A plain vehicle whose wheels are all driven. It has its bodies from the start, so a world must run.
class Cart : public Vehicle {
  public:
    using Options = CartOptions;
    explicit Cart(CartOptions options = {}) : options_(std::move(options)) {}

    // The size of the whole as it is built, with wheels and trailers.
    double bodyW() const { return size_.x; }
    double bodyH() const { return size_.y; }
    void setPosition(Vec2 centre);  // of the whole, in the parent
    Ref<DisplayObject> getTail() const { return boxes_.back(); }

    // Its owner calls this once a tick. Without power the cart rolls out.
    void drive();
    bool isPowering() const { return isPower_; }

    Ref<DisplayObject> getBody() const override { return boxes_.front(); }
    Ref<DisplayObject> getChassis() const override { return boxes_.front(); }
    std::vector<Ref<DisplayObject>> members() const override;
    std::vector<Ref<DisplayObject>> wheels() const override { return wheels_; }
    bool isInTheAir() const override { return !contacts_.isTouching(); }
    double getSpeed() const override { return driveSpeed_; }
    double getMaxSpeed() const { return maxSpeed_; }

    void setPower(bool isOn) override;
    void setDriveDir(int direction) override { direction_ = direction < 0 ? -1 : 1; }
    void setSpeedScale(double factor) override { maxSpeed_ = initMaxSpeed * factor; }
    void speedUp(double delta, bool /*now*/ = false) override { maxSpeed_ = initMaxSpeed + delta; }
    void stop(Callback<> onStopped) override;
    void stopImmediately() override;
    void bounce(double force) override;

  protected:
    void build() override;
    void onRemove() override;

  private:
    static constexpr double initMaxSpeed = 250;

    void addWagon(const Wagon& wagon, double x);
    void listenTo(DisplayObject& member);
    void setMotors(double speed, double force);

    CartOptions options_;
    std::vector<Ref<DisplayObject>> boxes_, wheels_;
    std::vector<std::pair<Ref<physics::Joint>, double>> motors_;  // with the radius of the wheel
    Vec2 size_;
    GroundContacts contacts_;
    bool isPower_ = false;
    int direction_ = 1;
    double driveSpeed_ = 0, maxSpeed_ = initMaxSpeed;
    std::optional<Callback<>> onStopped_;  // while it brakes
};

}  // namespace ruxi::levels
