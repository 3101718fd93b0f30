#include "engine/geometry/outline.h"

#include <algorithm>
#include <cstdint>

#include "engine/geometry/polygon.h"

namespace ruxi {

namespace {

// Which pixels belong to the area, with a free border of one pixel all around,
// so that neighbours need no checks.
class PixelArea {
  public:
    explicit PixelArea(const PixelView& picture)
        : stride_(picture.columns + 2), cells_(static_cast<std::size_t>(stride_) * (picture.rows + 2)) {
        for (int row = 0; row < picture.rows; ++row)
            for (int column = 0; column < picture.columns; ++column)
                if (picture.rgba[(static_cast<std::size_t>(row) * picture.columns + column) * 4 + 3] > 127)
                    cells_[static_cast<std::size_t>(row + 1) * stride_ + column + 1] = opaque;
    }

    // Keeps the largest connected area; corners connect. False: there is none.
    bool keepLargest() {
        std::vector<int> largest;
        for (int cell = 0; cell < static_cast<int>(cells_.size()); ++cell) {
            if (cells_[cell] != opaque) continue;
            std::vector<int> area = spread(cell);
            if (area.size() > largest.size()) largest = std::move(area);
        }
        std::ranges::fill(cells_, 0);
        for (const int cell : largest) cells_[cell] = opaque;
        thicken(std::move(largest));
        const auto first = std::ranges::find(cells_, opaque);
        start_ = static_cast<int>(first - cells_.begin());
        return first != cells_.end();
    }

    // The corners of the border, in pixels, clockwise from the first one on top.
    std::vector<Vec2> border() const {
        // Corner c lies at the top left of cell c. Per heading: the step to the
        // next corner, and the cells ahead to the right and to the left.
        const struct {
            int step, right, left;
        } headings[] = {
            {1, 0, -stride_}, {stride_, -1, 0}, {-1, -stride_ - 1, -1}, {-stride_, -stride_, -stride_ - 1}};
        std::vector<Vec2> corners;
        int corner = start_, heading = 0;
        do {
            corners.push_back({corner % stride_ - 1.0, corner / stride_ - 1.0});
            const int before = heading;
            while (heading == before) {
                corner += headings[heading].step;
                if (!cells_[corner + headings[heading].right])
                    heading = (heading + 1) % 4;
                else if (cells_[corner + headings[heading].left])
                    heading = (heading + 3) % 4;
            }
        } while (corner != start_);
        return corners;
    }

  private:
    static constexpr std::uint8_t opaque = 1, seen = 2;

    std::vector<int> spread(int first) {
        std::vector<int> area{first};
        cells_[first] = seen;
        for (std::size_t next = 0; next < area.size(); ++next) {
            for (const int row : {-stride_, 0, stride_})
                for (const int step : {-1, 0, 1}) {
                    const int cell = area[next] + row + step;
                    if (cells_[cell] != opaque) continue;
                    cells_[cell] = seen;
                    area.push_back(cell);
                }
        }
        return area;
    }

    // Where two pixels meet only at a corner the border would touch itself: one
    // more pixel joins them.
    void thicken(std::vector<int> area) {
        for (std::size_t next = 0; next < area.size(); ++next) {
            const int cell = area[next];
            for (const int row : {-stride_, stride_})
                for (const int step : {-1, 1}) {
                    if (!cells_[cell + row + step] || cells_[cell + row] || cells_[cell + step]) continue;
                    cells_[cell + step] = opaque;
                    area.push_back(cell + step);
                }
        }
    }

    int stride_;
    std::vector<std::uint8_t> cells_;
    int start_ = 0;  // the first cell of the area
};

std::vector<Vec2> simplifyRing(const std::vector<Vec2>& ring, double tolerance) {
    const auto farthest =
        std::ranges::max_element(ring, {}, [&](Vec2 point) { return distance(ring[0], point); });
    const std::size_t half = farthest - ring.begin();
    std::vector<Vec2> wayBack(ring.begin() + half, ring.end());
    wayBack.push_back(ring[0]);
    std::vector<Vec2> result = simplifyLine(std::span(ring).first(half + 1), tolerance);
    const std::vector<Vec2> second = simplifyLine(wayBack, tolerance);
    result.insert(result.end(), second.begin() + 1, second.end() - 1);
    return result;
}

}  // namespace

std::vector<Vec2> outline(const PixelView& picture, double coarseness) {
    if (picture.columns <= 0 || picture.rows <= 0 || !(picture.width > 0) || !(picture.height > 0)) return {};
    PixelArea area(picture);
    if (!area.keepLargest()) return {};
    std::vector<Vec2> ring = area.border();
    for (Vec2& point : ring)
        point = {point.x * picture.width / picture.columns, point.y * picture.height / picture.rows};
    // Too much simplified, a ring may cross itself or collapse: then less.
    for (double tolerance = coarseness / 4; tolerance > 0.01; tolerance /= 2)
        if (const auto polygon = SimplePolygon::make(simplifyRing(ring, tolerance)))
            return polygon->vertices();
    return ring;
}

}  // namespace ruxi
