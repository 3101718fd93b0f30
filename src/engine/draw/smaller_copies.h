#pragma once

#include <vector>

#include "engine/draw/picture_codec.h"

namespace ruxi {

// A picture at a half, a quarter … of its size, down to a single pixel: its mipmaps.
using SmallerCopies = std::vector<RawPicture>;
SmallerCopies smallerCopies(const RawPicture& picture);

}  // namespace ruxi
