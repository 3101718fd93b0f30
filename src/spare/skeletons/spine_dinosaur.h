#pragma once

#include "app/courses/cutout.h"
#include "app/courses/spine_role.h"

namespace ruxi::spare {

// Whether a slot shows the camera, a place for another role, or scenery, and so is no part of a figure. A
// fixed picture always is one.
bool isStagePart(const Slot& slot);

struct DinosaurOptions {
    CutoutData data;
    bool wireMode = false;  // grey dotted outlines in place of the pictures
    bool isStatic = false;
};

// A role without its stage parts. Each picture, or its outline, lies in a `PartNode`.
class SpineDinosaur : public SpineRole {
  public:
    explicit SpineDinosaur(const std::string& nameOrJsonPath, DinosaurOptions options = {});

    const CutoutData cutoffData;
};

}  // namespace ruxi::spare
