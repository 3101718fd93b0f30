#pragma once

#include "engine/geometry/region.h"
#include "levels/exports/godot_bezier_track.h"

namespace ruxi::levels {

// The area of a track's body, in the track's own frame times a scale. An open line encloses nothing
// useful, so the ground below it stands in, as it does where there is no body.
Region regionOf(const GodotBezierTrack& track, Vec2 scale = {1, 1});

}  // namespace ruxi::levels
