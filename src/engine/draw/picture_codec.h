#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace ruxi {

// Straight (not premultiplied) pixels, RGBA, row by row from the top.
struct Pixels {
    int width = 0, height = 0;
    std::vector<unsigned char> rgba;
};

// For bytes that are all written right after they were asked for: growing does not fill them with zeros.
template <class T>
struct Unfilled : std::allocator<T> {
    template <class U>
    struct rebind {
        using other = Unfilled<U>;
    };
    template <class U, class... Args>
    void construct(U* place, Args&&... args) {
        if constexpr (sizeof...(args) == 0)
            ::new (static_cast<void*>(place)) U;
        else
            ::new (static_cast<void*>(place)) U(std::forward<Args>(args)...);
    }
};
using PixelBytes = std::vector<char, Unfilled<char>>;

// Pixels as textures hold them: premultiplied RGBA, row by row from the top.
struct RawPicture {
    int width = 0, height = 0;
    PixelBytes rgba;
};

// Turn straight colours into premultiplied ones, and back.
void premultiply(void* rgba, std::size_t bytes);
void unpremultiply(void* rgba, std::size_t bytes);

// PNG or JPEG, straight. Nothing when it is neither, damaged or too large.
std::optional<RawPicture> decodeRaw(std::string_view encoded, std::size_t longestSide = 16384);

std::optional<std::string> encodePng(const Pixels& pixels);
std::optional<Pixels> decodePicture(std::string_view encoded);  // PNG or JPEG

}  // namespace ruxi
