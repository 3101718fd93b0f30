#pragma once

#include <string>
#include <vector>

#include "engine/base/geometry.h"

// Closed outlines from resource files, as points around the origin. Details up to `coarseness`
// may be lost in tracing. All throw when their file is missing or invalid.

namespace ruxi {

// The opaque area of a picture, in the units of its recorded size. A picture without one falls
// back on its path file, then on its unscaled box.
std::vector<Vec2> genOutlineByImage(const std::string& path, double coarseness, double scale = 1);
// The opaque area of a sheet's first frame, or else the frame's unscaled box.
std::vector<Vec2> genOutlineBySprite(const std::string& name, double coarseness, double scale = 1);
// The Bézier curves of a path file: [[knot, …]], each knot being [anchor, handle out, handle in].
std::vector<Vec2> genOutlineByPSD(const std::string& path, double scale = 1);
// The outlines of a text file: "x,y;x,y;x,y|x,y;…".
std::vector<std::vector<Vec2>> readOutlines(const std::string& path, double scale = 1);

// Clockwise from the top left.
std::vector<Vec2> cornersOf(const Bounds& box);
std::vector<Vec2> centredBox(Vec2 size);
// The recorded size of a picture, or else the size of the first frame of the sheet of that name.
Vec2 pictureOrFrameSize(const std::string& path);

}  // namespace ruxi
