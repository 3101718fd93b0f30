#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ruxi {

// Straight (not premultiplied) pixels, RGBA, row by row from the top.
struct Pixels {
    int width = 0, height = 0;
    std::vector<unsigned char> rgba;
};

// Pixels as textures hold them: premultiplied RGBA, row by row from the top.
struct RawPicture {
    int width = 0, height = 0;
    std::string rgba;
};

// Turn straight colours into premultiplied ones, and back.
void premultiply(void* rgba, std::size_t bytes);
void unpremultiply(void* rgba, std::size_t bytes);

// PNG or JPEG, straight. Nothing when it is neither, damaged or too large.
std::optional<RawPicture> decodeRaw(std::string_view encoded, std::size_t longestSide = 16384);

std::optional<std::string> encodePng(const Pixels& pixels);
std::optional<Pixels> decodePicture(std::string_view encoded);  // PNG or JPEG

}  // namespace ruxi
