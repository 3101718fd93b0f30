#pragma once

#include "levels/runtime/role.h"

namespace ruxi::levels {

struct RoleBodyOptions {
    physics::BodyType type = physics::BodyType::fixed;
    // The shape: these boxes in the skeleton's space, else the outlines of the parts "body…" and "head…",
    // else the role's whole box.
    std::vector<physics::BoxShape> boxes;
    bool isTraced = false;
};

// Gives a role a body of the material of the object that it has replaced. Where that had none, boxes are
// solid, and any other shape is a sensor.
void addRoleBody(Role& role, const RoleBodyOptions& options);

}  // namespace ruxi::levels
