#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/draw/picture_codec.h"

namespace ruxi::spare {

// The full paths of the PNG and JPEG files in the photo library and its folders, the newest first.
// Nothing when there is no library.
std::optional<std::vector<std::string>> listPhotos();

// Upright, premultiplied, and shrunk by a whole factor until no side is longer than `longestSide`. Nothing
// when the photo is damaged or too large. Both may be called beside the main thread.
std::optional<RawPicture> decodePhoto(std::string_view encoded, int longestSide);
std::optional<RawPicture> readPhoto(const std::string& path, int longestSide);

}  // namespace ruxi::spare
