#pragma once

#include <box2d/box2d.h>

#include <functional>
#include <unordered_map>
#include <vector>

#include "engine/physics/body.h"
#include "engine/physics/joint.h"
#include "engine/physics/world.h"

namespace ruxi::physics::detail {

// The library ends the program on a number it does not like, so every number
// passes through here on its way in.
inline constexpr double farthest = 1e6;    // units
inline constexpr double strongest = 1e12;  // forces, torques and impulses
float bounded(double value, double least, double most);
inline float bounded(double value, double most) {
    return bounded(value, -most, most);
}
inline bool isSane(Vec2 point) {
    return std::abs(point.x) <= farthest && std::abs(point.y) <= farthest;
}

// Between content units and the library's metres.
struct Scale {
    double unitsPerMetre;

    float metres(double units) const { return bounded(units, farthest) / unitsPerMetre; }
    b2Vec2 metres(Vec2 point) const { return {metres(point.x), metres(point.y)}; }
    double units(float metres) const { return metres * unitsPerMetre; }
    Vec2 units(b2Vec2 point) const { return {units(point.x), units(point.y)}; }
};

struct Pose {
    double x = 0, y = 0, rotation = 0;
    bool operator==(const Pose&) const = default;
};

struct BodyState {
    Body* handle = nullptr;
    DisplayObject* object = nullptr;
    ListenerId removalHook = 0;
    b2Body* body = nullptr;
    // A fixed body that is being moved by hand is kinematic to the library.
    BodyType type = BodyType::dynamic;
    b2MassData massData{};
    float torque = 0;  // for the next tick
    std::vector<Joint*> joints;

    Pose shown;             // the object's, when body and object last agreed
    int handTicks = 0;      // above 0 while a move by hand continues the one before
    bool isDriven = false;  // its velocity is that of the hand
};

struct JointState {
    b2Joint* joint = nullptr;              // null while a gear is idle
    BodyState *a = nullptr, *b = nullptr;  // a touch joint has only `b`
    JointProperties applied;
    bool isStale = true;  // a body has changed its type or mass
    float restAngle = 0;
    std::vector<Joint*> coupled;  // the two joints of a gear
    // Makes the library's joint anew, for kinds whose ratio it cannot change.
    std::function<b2Joint*(float ratio)> make;
};

// The started world.
struct Simulation {
    WorldOptions options;
    Scale scale{options.unitsPerMetre};
    b2World world{b2Vec2(0, 0)};
    b2Body* ground = nullptr;  // what touch joints pull against
    std::unordered_map<const DisplayObject*, Ref<Body>> bodies;
    std::vector<Ref<Joint>> joints;

    // In an order that is the same in every run. `visit` must not drop bodies.
    template <class Visit>
    void forEachBody(Visit visit) {
        for (b2Body* body = world.GetBodyList(); body; body = body->GetNext())
            if (body != ground) visit(*reinterpret_cast<BodyState*>(body->GetUserData().pointer));
    }
    // The library would look for them only after the next step.
    void findNewContacts();
};

// Null while the world is stopped.
Simulation* simulation();

inline BodyState& stateOf(b2Fixture& fixture) {
    return *reinterpret_cast<BodyState*>(fixture.GetBody()->GetUserData().pointer);
}
inline int numberOf(b2Fixture& fixture) {
    return static_cast<int>(fixture.GetUserData().pointer);
}

// Hands the library what was written into a joint's fields since the last tick.
void applyProperties(Joint& joint);

}  // namespace ruxi::physics::detail
