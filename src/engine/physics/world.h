#pragma once

#include <vector>

#include "engine/display/object.h"

namespace ruxi::physics {

// The one world of rigid bodies. The defaults are those of the car game.
struct WorldOptions {
    // Bodies keep their size and mass, so a new value waits for a start without bodies.
    double unitsPerMetre = 128;
    Vec2 gravity{0, 11};  // m/s², y down
    int velocityIterations = 8, positionIterations = 3;
    int stepsPerTick = 1;
};

// A world that runs or is paused takes the new values and keeps its bodies.
void start(const WorldOptions& options = {});
// Freezes all bodies until resume() or start(). They may still be made and changed.
void pause();
void resume();
// Removes all bodies and joints. The world also stops with the engine.
void stop();
bool isRunning();
// Whether bodies can be made: also while it is paused.
bool hasWorld();

Vec2 gravity();
void setGravity(Vec2 gravity);

int bodyCount();
int jointCount();

// Queries are made in the frame of the bodies.

// The objects whose body's bounds meet a box.
std::vector<Ref<DisplayObject>> bodiesIn(const Bounds& box);

struct RayHit {
    Ref<DisplayObject> object;
    Vec2 point, normal;  // where the ray first meets the body
};
// Every body that a ray crosses, sensors too, in no order. A body that holds the
// ray's start is left out.
std::vector<RayHit> castRay(Vec2 from, Vec2 to);

namespace detail {
// For the engine's end: stops without events, and drops the program-wide listeners.
void clear();
}  // namespace detail

}  // namespace ruxi::physics
