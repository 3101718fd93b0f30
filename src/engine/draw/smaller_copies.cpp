#include "engine/draw/smaller_copies.h"

#include <algorithm>

namespace ruxi {

namespace {

// Where the pixels of a row, or the rows, of a copy of half the size lie in the whole: between two
// neighbours, at so many 256ths of the way.
struct Between {
    int first, second, share;
};
std::vector<Between> halving(int size) {
    std::vector<Between> places(std::max(1, size / 2));
    for (std::size_t i = 0; i < places.size(); ++i) {
        const double place = (static_cast<double>(i) + 0.5) * size / static_cast<double>(places.size()) - 0.5;
        const int first = static_cast<int>(place);
        places[i] = {first, std::min(first + 1, size - 1), static_cast<int>((place - first) * 256 + 0.5)};
    }
    return places;
}

RawPicture halved(const RawPicture& picture) {
    const std::vector<Between> columns = halving(picture.width), rows = halving(picture.height);
    RawPicture half{static_cast<int>(columns.size()), static_cast<int>(rows.size()), {}};
    half.rgba.resize(std::size_t{4} * half.width * half.height);
    auto* pixel = reinterpret_cast<unsigned char*>(half.rgba.data());
    const auto rowAt = [&](int y) {
        return reinterpret_cast<const unsigned char*>(picture.rgba.data()) +
               std::size_t{4} * picture.width * y;
    };
    for (const Between& row : rows) {
        const unsigned char *upper = rowAt(row.first), *lower = rowAt(row.second);
        for (const Between& column : columns)
            for (int i = 0; i < 4; ++i) {
                const int left = 4 * column.first + i, right = 4 * column.second + i;
                const int above = upper[left] * (256 - column.share) + upper[right] * column.share;
                const int below = lower[left] * (256 - column.share) + lower[right] * column.share;
                *pixel++ = static_cast<unsigned char>(
                    (above * (256 - row.share) + below * row.share + (1 << 15)) >> 16);
            }
    }
    return half;
}

}  // namespace

SmallerCopies smallerCopies(const RawPicture& picture) {
    SmallerCopies copies;
    for (const RawPicture* last = &picture; last->width > 1 || last->height > 1; last = &copies.back())
        copies.push_back(halved(*last));
    return copies;
}

}  // namespace ruxi
