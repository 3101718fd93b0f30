/*
 * Finds photos on disk and decodes them into small, upright pictures. Listing walks the library
 * folder and sorts by time of change. Reading checks the file size, then hands the bytes to
 * decodePhoto(), which premultiplies, shrinks and finally turns the picture. Failures come back as
 * an empty optional, and no state is kept between calls.
 */
#include "spare/capture/photo_library.h"

#include <fcntl.h>

#include <algorithm>

#include "engine/base/lower_case.h"
#include "engine/draw/photos_folder.h"
#include "engine/files/descriptor.h"
#include "spare/capture/photo_orientation.h"

namespace ruxi::spare {

namespace {

namespace fs = std::filesystem;

constexpr std::size_t longestPhotoSide = 10000, largestFile = 128 << 20;

bool isPhotoName(const fs::path& path) {
    const std::string ending = lowerCase(path.extension().string());
    return ending == ".png" || ending == ".jpg" || ending == ".jpeg";
}

// Appends the mean of a square of pixels, as far as it lies in the picture.
void appendMean(PixelBytes& rgba, const RawPicture& picture, int left, int top, int side) {
    const int right = std::min(left + side, picture.width), bottom = std::min(top + side, picture.height);
    const auto* bytes = reinterpret_cast<const unsigned char*>(picture.rgba.data());
    unsigned sums[4] = {};
    for (int y = top; y < bottom; ++y) {
        // The bytes lie row by row, four to a pixel, so i % 4 below picks the channel.
        const unsigned char* row = bytes + std::size_t{4} * (y * picture.width + left);
        for (int i = 0; i < 4 * (right - left); ++i) sums[i % 4] += row[i];
    }
    for (const unsigned sum : sums)
        rgba.push_back(static_cast<char>(sum / ((right - left) * (bottom - top))));
}

RawPicture shrunk(const RawPicture& picture, int factor) {
    // Rounds up, so that leftover pixels get a square of their own. A width of 1001 at factor 4
    // gives 251, and the last square is one pixel wide.
    RawPicture small{(picture.width + factor - 1) / factor, (picture.height + factor - 1) / factor, {}};
    for (int y = 0; y < picture.height; y += factor)
        for (int x = 0; x < picture.width; x += factor) appendMean(small.rgba, picture, x, y, factor);
    return small;
}

}  // namespace

std::optional<std::vector<std::string>> listPhotos() {
    std::error_code error;
    fs::recursive_directory_iterator entry(photosFolder(), fs::directory_options::skip_permission_denied,
                                           error);
    // Only a failure to open the folder gives nothing. An error later on ends the walk, and what
    // was found so far is returned.
    if (error) return std::nullopt;
    std::vector<std::pair<fs::file_time_type, std::string>> found;
    for (; !error && entry != fs::recursive_directory_iterator(); entry.increment(error)) {
        std::error_code ignored;
        // Names with a leading dot are skipped, and such folders are not entered.
        if (entry->path().filename().string().starts_with('.'))
            entry.disable_recursion_pending();
        else if (isPhotoName(entry->path()) && entry->is_regular_file(ignored))
            found.emplace_back(entry->last_write_time(ignored), entry->path().string());
    }
    // Pairs compare by time first; photos of the same time are ordered by path, descending.
    std::ranges::sort(found, std::greater());
    std::vector<std::string> paths;
    for (auto& [time, path] : found) paths.push_back(std::move(path));
    return paths;
}

std::optional<RawPicture> decodePhoto(std::string_view encoded, int longestSide) {
    std::optional<RawPicture> photo = decodeRaw(encoded, longestPhotoSide);
    if (!photo) return std::nullopt;
    // Done before shrinking, so that the colour of transparent pixels does not tint the mean.
    premultiply(photo->rgba.data(), photo->rgba.size());
    // Rounds up, and needs longestSide above 0. For 4000 x 3000 and a limit of 1024 the factor is
    // 5023 / 1024 = 4, which gives 1000 x 750.
    const int factor = (std::max(photo->width, photo->height) + longestSide - 1) / longestSide;
    if (factor > 1) photo = shrunk(*photo, factor);
    // The orientation comes from the encoded bytes, since the decoded pixels do not carry it.
    // Turning last moves fewer pixels, and swapping the sides keeps the longest within the limit.
    return upright(std::move(*photo), orientationOf(encoded));
}

std::optional<RawPicture> readPhoto(const std::string& path, int longestSide) {
    // O_NONBLOCK keeps the opening of a named pipe from waiting for a writer.
    const Descriptor file(path, O_RDONLY | O_NONBLOCK);
    const std::optional<std::uint64_t> size = file.size();
    if (!size || *size > largestFile) return std::nullopt;
    return decodePhoto(file.read(0, *size).value_or(""), longestSide);
}

}  // namespace ruxi::spare
