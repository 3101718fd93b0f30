/*
 * Turns a picture into a PNG of palette entries, giving up where that would be visible or no
 * smaller. The pixels are reduced to a list of distinct shades with their counts, the list is
 * split into boxes of similar shades, and each box becomes one palette entry holding its mean
 * colour. Boxes are views into that one list, and splitting reorders it in place, so the list must
 * outlive them and must not grow meanwhile. The same error measure steers the splitting and
 * decides at the end whether the result is good enough.
 */
#include "palette.h"

#include <png.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <span>
#include <unordered_map>

#include "engine/display/capture.h"

namespace ruxi::pack {

namespace {

// With fewer, a small detail could vanish in a large flat picture.
constexpr std::size_t fewestColours = 64, mostColours = 256;
// Root mean square over what is not clear, of 255 a channel.
constexpr double smallError = 1, largestError = 3;

using Channels = std::array<double, 4>;

// A colour of the picture. Distances are measured premultiplied, as it is shown.
struct Shade {
    std::uint32_t pixel;
    double count;
    Channels channels;
};

// Shades that will share one entry of the palette.
struct Box {
    std::span<Shade> shades;
    Channels mean{}, squaredError{};

    // Needs at least one shade, since the sums are divided by the count. The squared error stays a
    // sum over pixels, so errors of boxes can be added up.
    explicit Box(std::span<Shade> members) : shades(members) {
        double count = 0;
        for (const Shade& shade : shades) {
            count += shade.count;
            for (int c = 0; c < 4; ++c) mean[c] += shade.count * shade.channels[c];
        }
        for (double& sum : mean) sum /= count;
        for (const Shade& shade : shades)
            for (int c = 0; c < 4; ++c)
                squaredError[c] += shade.count * std::pow(shade.channels[c] - mean[c], 2);
    }
    double error() const { return squaredError[0] + squaredError[1] + squaredError[2] + squaredError[3]; }
};

// A clear pixel yields 0 whatever colour hides in it, so all clear ones form a single shade. No
// other pixel can be 0, as its alpha byte is not.
std::uint32_t pixelAt(const Pixels& picture, std::size_t index) {
    std::uint32_t pixel = 0;
    if (picture.rgba[4 * index + 3] > 0) std::memcpy(&pixel, &picture.rgba[4 * index], 4);
    return pixel;
}

std::vector<Shade> shadesOf(const Pixels& picture) {
    std::unordered_map<std::uint32_t, int> counts;
    for (std::size_t i = 0; i < picture.rgba.size() / 4; ++i) ++counts[pixelAt(picture, i)];
    std::vector<Shade> shades;
    for (const auto& [pixel, count] : counts) {
        const auto [r, g, b, a] = std::bit_cast<std::array<std::uint8_t, 4>>(pixel);
        shades.push_back({pixel, 1.0 * count, {r * a / 255.0, g * a / 255.0, b * a / 255.0, 1.0 * a}});
    }
    // The map has no defined order; sorting gives the splitting a fixed start.
    std::ranges::sort(shades, {}, &Shade::pixel);
    return shades;
}

// How many pixels are not clear.
double paintedCount(std::span<const Shade> shades) {
    double count = 0;
    for (const Shade& shade : shades) count += shade.pixel ? shade.count : 0;
    return count;
}

bool isWithin(double limit, const std::vector<Box>& boxes, double painted) {
    double error = 0;
    for (const Box& box : boxes) error += box.error();
    // The limit is squared and scaled up instead of taking a root: 100 painted pixels and a limit
    // of 3 allow 4 * 100 * 9 = 3600.
    return error <= 4 * painted * limit * limit;
}

// Halves the box with the largest error, again and again, across its widest channel.
// The fewer boxes, the better the picture compresses.
std::vector<Box> boxesOf(std::span<Shade> shades) {
    const double painted = paintedCount(shades);
    std::vector<Box> boxes;
    // Clear and opaque shades get boxes of their own, so no mean can mix their alpha with another.
    for (const double alpha : {0, 255}) {
        const auto others =
            std::ranges::partition(shades, [&](const Shade& s) { return s.channels[3] == alpha; });
        if (others.begin() != shades.begin()) boxes.emplace_back(std::span(shades.begin(), others.begin()));
        shades = others;
    }
    if (!shades.empty()) boxes.emplace_back(shades);

    // The goal is checked anew each round: at 100 boxes the loop ends once the error is small,
    // otherwise it goes on up to 256.
    while (boxes.size() < (isWithin(smallError, boxes, painted) ? fewestColours : mostColours)) {
        Box& worst = *std::ranges::max_element(boxes, {}, &Box::error);
        const auto c = std::ranges::max_element(worst.squaredError) - worst.squaredError.begin();
        const std::span<Shade> all = worst.shades;
        const auto upper =
            std::ranges::partition(all, [&](const Shade& s) { return s.channels[c] < worst.mean[c]; });
        // Even the worst box can't be divided, as when each shade has its own: ten colours end
        // with ten boxes.
        if (upper.empty() || upper.size() == all.size()) break;
        // Replaced before the vector grows, which may move the boxes and leave this reference
        // dangling.
        worst = Box({all.begin(), upper.begin()});
        boxes.emplace_back(upper);
    }
    return boxes;
}

std::optional<std::string> encode(const Pixels& picture, const std::vector<Box>& boxes) {
    std::vector<std::uint8_t> palette;
    std::unordered_map<std::uint32_t, std::uint8_t> entryOf;
    for (const Box& box : boxes) {
        // The entry's index is the number written so far, at most 255, so it fits a byte.
        for (const Shade& shade : box.shades) entryOf[shade.pixel] = palette.size() / 4;
        const double alpha = box.mean[3];
        // PNG stores colours not multiplied by alpha: a mean of 50.2 at alpha 128 becomes 100.
        for (int c = 0; c < 3; ++c) palette.push_back(alpha > 0 ? std::lround(box.mean[c] * 255 / alpha) : 0);
        palette.push_back(std::lround(alpha));
    }
    std::vector<std::uint8_t> entries(picture.rgba.size() / 4);
    for (std::size_t i = 0; i < entries.size(); ++i) entries[i] = entryOf[pixelAt(picture, i)];

    png_image png{.version = PNG_IMAGE_VERSION,
                  .width = static_cast<png_uint_32>(picture.width),
                  .height = static_cast<png_uint_32>(picture.height),
                  .format = PNG_FORMAT_RGBA_COLORMAP,
                  .colormap_entries = static_cast<png_uint_32>(boxes.size())};
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string encoded(size, '\0');
    // Takes the buffer's capacity in size and leaves the bytes used there.
    if (!png_image_write_to_memory(&png, encoded.data(), &size, 0, entries.data(), 0, palette.data()))
        return std::nullopt;
    encoded.resize(size);
    return encoded;
}

}  // namespace

std::optional<std::string> withPalette(std::string_view png) {
    const std::optional<Pixels> picture = decodePicture(png);
    if (!picture) return std::nullopt;
    std::vector<Shade> shades = shadesOf(*picture);
    const std::vector<Box> boxes = boxesOf(shades);
    if (!isWithin(largestError, boxes, paintedCount(shades))) return std::nullopt;
    std::optional<std::string> smaller = encode(*picture, boxes);
    return smaller && smaller->size() < png.size() ? smaller : std::nullopt;
}

}  // namespace ruxi::pack
