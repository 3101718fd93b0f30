#include "engine/draw/picture_file.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <bit>
#include <cstdint>
#include <cstring>
#include <thread>
#include <utility>

#include "engine/files/file.h"

namespace ruxi {

namespace {

// Pictures beyond the edge of a screen, or of its next page, may never be seen.
constexpr std::size_t mostUnseenBytes = 16 << 20;
std::atomic<std::size_t> unseenBytes = 0;

std::shared_ptr<void> claimUnseen(std::size_t bytes) {
    unseenBytes += bytes;
    return {nullptr, [bytes](void*) { unseenBytes -= bytes; }};
}

LoadedPicture loadPicture(const std::string& path, Folder folder) {
    const std::optional<std::string> encoded = readFile(path, folder);
    if (!encoded) return {.isMissing = true};
    std::optional<RawPicture> pixels = decodeRaw(*encoded);
    if (!pixels) return {};
    premultiply(pixels->rgba.data(), pixels->rgba.size());
    LoadedPicture loaded{.isOpaque = isOpaque(*pixels), .claimOnMemory = claimUnseen(pixels->rgba.size())};
    loaded.pixels = std::make_shared<const RawPicture>(std::move(*pixels));
    return loaded;
}

}  // namespace

PictureFile::PictureFile(const std::string& path, Folder folder)
    : work_([path, folder] { return loadPicture(path, folder); }) {}

void PictureFile::beginEarly() {
    work_.begin(pictureWorkers(), [] { return unseenBytes < mostUnseenBytes; });
}

void PictureFile::begin() {
    work_.begin(pictureWorkers());
}

// A row at a time, without a branch for each pixel.
bool isOpaque(const RawPicture& picture) {
    const std::size_t stride = std::size_t{4} * picture.width;
    for (int y = 0; y < picture.height; ++y) {
        const char* const row = picture.rgba.data() + y * stride;
        std::uint32_t common = ~0u;
        for (std::size_t at = 0; at < stride; at += 4) {
            std::uint32_t pixel;
            std::memcpy(&pixel, row + at, 4);
            common &= pixel;
        }
        if (std::bit_cast<std::array<unsigned char, 4>>(common)[3] != 255) return false;
    }
    return true;
}

// One core is left to the main thread.
Workers& pictureWorkers() {
    static Workers workers(std::clamp(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1, 7));
    return workers;
}

}  // namespace ruxi
