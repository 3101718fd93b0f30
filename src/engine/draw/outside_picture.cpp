#include "engine/draw/outside_picture.h"

#include <memory>

#include "engine/draw/picture_codec.h"
#include "engine/files/file_work.h"

namespace ruxi {

namespace {

constexpr std::size_t longestSide = 4096;

}  // namespace

bool isSoundOutsidePicture(std::string_view encoded) {
    return decodeRaw(encoded, longestSide).has_value();
}

void loadOutsidePicture(std::function<std::string()> read, std::function<void(const Ref<Texture>&)> done) {
    const auto pixels = std::make_shared<std::optional<RawPicture>>();
    const auto decode = [pixels, read = std::move(read)] {
        *pixels = decodeRaw(read(), longestSide);
        if (*pixels) premultiply((*pixels)->rgba.data(), (*pixels)->rgba.size());
    };
    doFileWork(decode, [pixels, done = std::move(done)] {
        if (!*pixels) return done(nullptr);
        done(textureFromPixels(std::move(**pixels)));
    });
}

}  // namespace ruxi
