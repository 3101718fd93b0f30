#pragma once

#include <string_view>

#include "engine/draw/picture_codec.h"

namespace ruxi::spare {

// A camera stores its pixels as the sensor saw them, and notes in the Exif block of the JPEG file how it was
// held: 1 (upright) to 8. Returns 1 for another kind of file, and for a missing or damaged tag.
int orientationOf(std::string_view encoded);

// The picture turned and mirrored as that orientation asks.
RawPicture upright(RawPicture stored, int orientation);

}  // namespace ruxi::spare
