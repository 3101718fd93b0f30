/*
 * Reads the orientation tag of a JPEG file and rearranges pixels to match it. orientationOf()
 * walks the segments to the Exif block, then searches its first directory for the tag. All numbers
 * are read through a bounds-checked reader, so damaged data ends the search with the default
 * instead of reading outside the buffer. upright() then copies each pixel to its new place.
 */
#include "spare/capture/photo_orientation.h"

#include <algorithm>
#include <utility>

namespace ruxi::spare {

namespace {

using namespace std::string_view_literals;

constexpr int asStored = 1, lastOrientation = 8;

// Numbers in a block of bytes. What lies beyond its end reads as 0.
struct Numbers {
    std::string_view bytes;
    bool isBigEndian = true;

    std::size_t at(std::size_t place, std::size_t length) const {
        // Subtracting after the first test cannot wrap round, whereas place + length could.
        if (place > bytes.size() || length > bytes.size() - place) return 0;
        std::size_t value = 0;
        // Takes the most significant byte first. The bytes 12 01 in little-endian order are read
        // from the back and give 0x0112.
        for (std::size_t i = 0; i < length; ++i)
            value =
                value << 8 | static_cast<unsigned char>(bytes[place + (isBigEndian ? i : length - 1 - i)]);
        return value;
    }
};

// Empty when the segments before the pixels hold none.
std::string_view exifBlockOf(std::string_view jpeg) {
    constexpr std::size_t startOfImage = 0xffd8, startOfScan = 0xffda, exifMarker = 0xffe1;
    constexpr std::string_view signature = "Exif\0\0"sv;
    const Numbers file{jpeg};
    if (file.at(0, 2) != startOfImage) return {};
    for (std::size_t place = 2;;) {
        const std::size_t marker = file.at(place, 2), length = file.at(place + 2, 2);
        // The length counts its own two bytes. Past the end it reads as 0, so a cut-off file stops
        // here too.
        if (marker == startOfScan || length < 2) return {};
        // A length of 2 or more proves that place + 4 is within the file, so substr() cannot
        // throw; it clips a segment that runs over the end.
        const std::string_view segment = jpeg.substr(place + 4, length - 2);
        if (marker == exifMarker && segment.starts_with(signature)) return segment.substr(signature.size());
        // Skips the marker and the segment. From 2, a length of 16 leads to 2 + 2 + 16 = 20.
        place += 2 + length;
    }
}

}  // namespace

int orientationOf(std::string_view encoded) {
    constexpr std::size_t orientationTag = 0x0112, entryLength = 12, valuePlace = 8;
    const std::string_view block = exifBlockOf(encoded);
    const Numbers exif{block, block.starts_with("MM")};
    // Offsets count from the start of the block. An empty block gives a count of 0, so the loop is
    // skipped.
    const std::size_t directory = exif.at(4, 4), count = exif.at(directory, 2);
    for (std::size_t i = 0; i < count; ++i) {
        // The entries follow the two-byte count. With the directory at 8, the first entry is at 10
        // and its value at 18.
        const std::size_t entry = directory + 2 + i * entryLength;
        if (exif.at(entry, 2) != orientationTag) continue;
        const int value = static_cast<int>(exif.at(entry + valuePlace, 2));
        return value >= asStored && value <= lastOrientation ? value : asStored;
    }
    return asStored;
}

RawPicture upright(RawPicture stored, int orientation) {
    if (orientation == asStored) return stored;
    // The mirroring is done on the stored picture, before its axes are swapped.
    constexpr struct {
        bool mirrorsX, mirrorsY, swapsAxes;
    } ways[lastOrientation] = {{false, false, false}, {true, false, false}, {true, true, false},
                               {false, true, false},  {false, false, true}, {false, true, true},
                               {true, true, true},    {true, false, true}};
    // The orientation must be from 1 to 8. For 6 the rows are mirrored and the axes swapped: in a
    // 4 x 3 picture, pixel (0, 0) becomes (0, 2), then (2, 0), the top right corner of the 3 x 4
    // result.
    const auto way = ways[orientation - 1];
    RawPicture shown{stored.width, stored.height, PixelBytes(stored.rgba.size())};
    if (way.swapsAxes) std::swap(shown.width, shown.height);
    const char* pixel = stored.rgba.data();
    for (int row = 0; row < stored.height; ++row)
        for (int column = 0; column < stored.width; ++column, pixel += 4) {
            std::size_t x = way.mirrorsX ? stored.width - 1 - column : column;
            std::size_t y = way.mirrorsY ? stored.height - 1 - row : row;
            if (way.swapsAxes) std::swap(x, y);
            std::copy_n(pixel, 4, shown.rgba.data() + 4 * (y * shown.width + x));
        }
    return shown;
}

}  // namespace ruxi::spare
