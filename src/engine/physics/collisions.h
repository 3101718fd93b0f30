#pragma once

#include "engine/base/signal.h"
#include "engine/display/object.h"

namespace ruxi::physics {

// Collisions are collected during the steps of a tick and sent after them, in
// order, so listeners may do anything: remove bodies, change types, make joints.
//
// There is one event for each pair of fixtures that begins or ends to touch,
// sensors included. Every "began" gets its "ended", also when a body goes. A pair
// that parts and meets again within one tick is not reported, nor is a meeting
// whose body has gone before its turn. At least one of the two is dynamic.

enum class CollisionPhase { began, ended };

struct Collision {
    CollisionPhase phase;
    Ref<DisplayObject> target, other;  // `other` may have been removed
    int fixture = 0, otherFixture = 0;
};

// The listeners of one object. They stay when it gets another body, and go with it.
Signal<const Collision&>& collisionsOf(DisplayObject& object);
// Hears of every collision once, after the listeners of the two objects.
Signal<const Collision&>& collision();

// Two solid fixtures press on each other during one step.
struct Impact {
    Ref<DisplayObject> a, b;
    int fixtureA = 0, fixtureB = 0;
    Vec2 point;
    double impulse = 0;  // N·s that kept them apart; known in postCollision only
};

// Both come after the steps as well, and cost nothing while nobody listens.
Signal<const Impact&>& preCollision();
Signal<const Impact&>& postCollision();

}  // namespace ruxi::physics
