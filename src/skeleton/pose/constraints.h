#pragma once

#include "skeleton/pose/skeleton.h"

namespace ruxi {

// Bends what a constraint holds, and places everything below it anew. All turns
// take the short way; the constraint's mixes say how much of each change is made.

// Points one bone at the target, or bends two so that the second ends there.
void applyConstraint(Skeleton& skeleton, const IkConstraint& constraint);
// Makes bones follow another one.
void applyConstraint(Skeleton& skeleton, const TransformConstraint& constraint);
// Lays bones out along the path in a slot.
void applyConstraint(Skeleton& skeleton, const PathConstraint& constraint);

}  // namespace ruxi
