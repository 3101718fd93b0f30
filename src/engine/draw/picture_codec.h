#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace ruxi {

// Pixels as textures hold them: premultiplied RGBA, row by row from the top.
struct RawPicture {
    int width = 0, height = 0;
    std::string rgba;
};

// Straight colours are premultiplied and back.
void premultiply(void* rgba, std::size_t bytes);
void unpremultiply(void* rgba, std::size_t bytes);

// PNG or JPEG, straight. Nothing when it is neither, damaged or too large.
std::optional<RawPicture> decodeRaw(std::string_view encoded, std::size_t longestSide = 16384);

}  // namespace ruxi
