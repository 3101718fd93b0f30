#pragma once

#include <string>

#include "engine/display/image.h"
#include "strokes/records/drawing_info.h"

namespace ruxi {

// The picture of a photo: its own, or the body of its layout.
std::string photoPicture(std::string filename);

// What a document names, placed as it says. Only pictures that the program ships
// are shown: nothing for any other.
Ref<Image> newPhoto(const PhotoRecord& photo);
Ref<Image> newPlainSticker(const AttachmentRecord& sticker);

}  // namespace ruxi
