#pragma once

#include "skeleton/pose/skeleton.h"

namespace ruxi {

// Works out a bone's world transform from its applied pose and its parent.
void placeBone(Bone& bone);
// The same for everything below a bone that was moved.
void placeBelow(std::vector<Bone>& bones, const Bone& moved);
// Puts a bone where a constraint wants it. Its applied pose follows.
void moveBone(Bone& bone, const Transform& world);
// Expresses the applied pose in the parent's frame, whatever the bone inherits, so
// that a change to it does the same to every bone.
void detachFromInheritance(Bone& bone);

// The short way round, -180 to 180.
double shortTurn(double degrees);

}  // namespace ruxi
