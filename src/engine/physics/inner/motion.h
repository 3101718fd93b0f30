#pragma once

#include "engine/physics/inner/simulation.h"

// Keeps a body and its object in one place.
namespace ruxi::physics::detail {

// Before the steps of a tick: the body follows an object that was moved by hand.
void followObject(BodyState& state, Scale scale);
// The same at once, without a velocity.
void jumpToObject(BodyState& state, Scale scale);
// After each step. Absurd joints can tear the solver apart: a body that has left
// all numbers behind loses its joints and returns to its object.
void rescue(BodyState& state, Scale scale);
// After the steps: the object follows its body.
void moveObject(BodyState& state, Scale scale);

// Changes what the library takes the body for. Its mass and its contacts stay.
void setLibraryType(BodyState& state, BodyType type);
// Wakes what touches a body or hangs on it. The library does not when a body
// stops being solid or is put elsewhere.
void wakeNeighbours(b2Body& body);

}  // namespace ruxi::physics::detail
