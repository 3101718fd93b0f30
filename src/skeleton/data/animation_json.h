#pragma once

#include "skeleton/data/skeleton_data.h"

namespace ruxi {

// Adds the animations of a skeleton document to its data, which must be complete otherwise.
void readAnimations(const Json& animations, SkeletonData& data, double scale);

}  // namespace ruxi
