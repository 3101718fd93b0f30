#pragma once

#include "engine/physics/body.h"
#include "engine/physics/collisions.h"
#include "levels/runtime/level_part.h"
#include "lib/game/camera.h"
#include "lib/game/game_context.h"

// What levels ask of the game that hosts them. The camera's interface is `Camera` itself.

namespace ruxi {
class SpineAnimation;
}

namespace ruxi::levels {

class LevelContext;

// The player's car, or one that drives by itself. The group stays at its parent's origin; its members move.
class Vehicle : public Group {
  public:
    // Every contact of the body and of each wheel.
    Signal<const physics::Collision&> collided;

    virtual Ref<DisplayObject> getBody() const = 0;
    virtual Ref<DisplayObject> getChassis() const = 0;
    virtual Ref<DisplayObject> getFocusObject() const { return getChassis(); }
    // An object whose bounds enclose the vehicle.
    virtual Ref<DisplayObject> getOriginBoundary() const { return getBody(); }
    virtual std::vector<Ref<DisplayObject>> members() const = 0;  // all that have a body
    virtual std::vector<Ref<DisplayObject>> wheels() const = 0;
    virtual bool isInTheAir() const = 0;
    virtual double getSpeed() const = 0;  // the drive value, signed; 250 at the top unless changed
    double getLinearSpeed() const;        // of the body, to the right

    virtual void setPower(bool isOn) = 0;
    virtual void setDriveDir(int direction) = 0;  // -1 or 1
    // Each replaces what the other has set.
    virtual void setSpeedScale(double factor) = 0;
    virtual void speedUp(double delta, bool now = false) = 0;

    virtual void stop(Callback<> onStopped) = 0;  // brakes until it stands
    virtual void stopImmediately() = 0;
    void setLinearSpeed(Vec2 velocity);     // of every member
    virtual void bounce(double force) = 0;  // negative is upwards; -220 is a jump
    // Fixed holds the vehicle in place.
    virtual void changeHeadPhysicType(physics::BodyType type);
    // The chassis takes the factor, the wheels 1.2 times it.
    virtual void setGravityScale(double factor);
    void gravityScaleReverse() { setGravityScale(-1); }
    virtual void gravityScaleRestore() { setGravityScale(1); }
    virtual void setScale(double /*factor*/) {}  // of its picture

    // Orders can call these, but no vehicle of the car game answers yet.
    virtual void healing(double /*amount*/) {}
    virtual void setLifeBarVisible(bool /*isVisible*/) {}
    virtual void setGunReadyIndicatorVisible(bool /*isVisible*/) {}
    virtual void setConfig(const Values& /*shooting*/) {}
};

// What a context lists in `npcs` for a placeholder.
class VehicleRecord : public LevelPart {
  public:
    virtual Ref<Vehicle> getCar() const = 0;
};

// The race, or a mini game in it.
class Game : public LevelPart {
  public:
    // Emitted by the root game when a touch begins to drive the car.
    static constexpr const char* SIG_CAR_CONTROL = "game_car_control_began";

    std::string SIG_DEFAULT;  // what orders emit when they name no signal
    bool gameFinished = false;
    bool touchable = false;

    virtual SignalHub& signals() = 0;
    // What "game:start", "game:stop" and "game:gameFailed" of an order call. Unknown names do nothing.
    virtual void callMethod(std::string_view name);
    virtual void start() {}
    virtual void stop() {}

    // Of the root game only.
    virtual void setCarControllable(bool /*isControllable*/) {}
    virtual void finish() {}      // the goal is reached, and the car stands
    virtual void gameFailed() {}  // the run is lost

    // Orders can call these, but no game answers yet.
    virtual void countCoin() {}
    virtual void countTestCoin() {}
    virtual void setConsoleConfig(const Values& /*shooting*/) {}
    virtual void beforeGetin(LevelContext& /*root*/) {}
    virtual void getin(LevelContext& /*root*/, Vehicle& /*car*/) {}
    virtual void afterGetin(LevelContext& /*root*/) {}
    virtual void beforeGetout(LevelContext& /*root*/) {}
    virtual void getout(LevelContext& /*root*/, Vehicle& /*car*/) {}
    virtual void afterGetout(LevelContext& /*left*/) {}
};

// The sounds of a game; names come without its prefix ("car_"). This one is silent.
class GameSounds : public RefCounted {
  public:
    virtual void play(const std::string& /*name*/) {}
    // An engine loops until it is stopped. The player's is "run".
    virtual void truckMove(const std::string& /*name*/) {}
    virtual void setTruckMoveSpeed(const std::string& /*name*/, double /*value*/) {}  // pitch 0.1 + value
    virtual void truckStop(const std::string& /*name*/) {}
    void carMoveStop() { truckStop("run"); }
    virtual void fadeOutAlarm() {}
    virtual void rain() {}
    virtual void rainStop() {}
    virtual void cheer() {}
};

// The scenery behind the road.
class Background : public RefCounted {
  public:
    virtual void addToCamera(Camera& camera) = 0;
    // Empty when it has none. Orders fade the one named "cloud1".
    virtual Ref<DisplayObject> layerNamed(std::string_view /*name*/) const { return {}; }
    virtual void removeSelf() = 0;
};

// A figure that the child paints inside a level. On confirmation it calls reportPainting().
class PaintingLayer : public Group {
  public:
    virtual void show(double time) = 0;  // slides to its place
    virtual void hide() = 0;
    virtual void start() = 0;
    // Another one of the figure, which shows what is painted.
    virtual Ref<SpineAnimation> clonePainting(Group& parent) const = 0;
};

// A scene in which the child cuts a figure out. Its owner removes it after either signal.
class CuttingScene : public Group {
  public:
    Signal<const Ref<DisplayObject>&> completed;  // with what was cut out
    Signal<> cancelled;
};
struct CuttingOptions {
    bool fits = false;  // "cut_fit" rather than "cut"
    std::string coursePath, dataPath;
};

}  // namespace ruxi::levels
