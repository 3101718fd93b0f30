#pragma once

#include "engine/geometry/region.h"
#include "levels/exports/godot_bezier_track.h"

namespace ruxi::levels {

// The area of a track's body, in the track's own frame times a scale. An open line encloses no area, and a
// track may have no body: then it is the area of the ground that is drawn.
Region regionOf(const GodotBezierTrack& track, Vec2 scale = {1, 1});

}  // namespace ruxi::levels
