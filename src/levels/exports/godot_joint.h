#pragma once

#include "levels/exports/records.h"
#include "levels/level_piece.h"

namespace ruxi::levels {

// Joins two objects of a piece, which have their bodies already. What cannot be
// joined is a log line, and an entry without a joint.
LevelJoint createGodotJoint(const JointRecord& record, const LevelPiece& piece);

}  // namespace ruxi::levels
