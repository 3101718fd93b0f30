#pragma once

#include "levels/documents/document_fields.h"
#include "levels/documents/infos.h"

// The part of document_reader.h that reads bodies and joints. It turns the editor's axes, signs and
// units into the engine's.

namespace ruxi::levels {

BodyInfo readSpriteBody(const DocumentFields& physics);
// `lines` are the track's flattened curves. Nothing for a track without a type or a shape.
std::optional<PhysicProperties> readTrackBody(const DocumentFields& physics,
                                              const std::vector<std::vector<Vec2>>& lines);
// A fixture like `material` for each list of point texts, at this size. Points are stored with y up.
std::vector<physics::Fixture> polygonPointsFromStrings(const Json::array_t& fixtures, Vec2 size,
                                                       const physics::Fixture& material);
JointInfo readJoint(const DocumentFields& joint);
std::optional<BoundariesInfo> readBoundaries(const DocumentFields& boundaries);

}  // namespace ruxi::levels
