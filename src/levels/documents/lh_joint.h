#pragma once

#include "levels/documents/node_list.h"

namespace ruxi::levels {

// Joins two sprites, which have their bodies already, and attaches the joint to both. What cannot be
// joined gives an entry without a joint.
LevelJoint createDocumentJoint(const JointInfo& info, const NodeList& nodes);

}  // namespace ruxi::levels
