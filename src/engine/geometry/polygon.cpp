#include "engine/geometry/polygon.h"

#include <algorithm>
#include <numeric>

namespace ruxi {

namespace {

// Positive when a, b, c have the winding order of a polygon's vertices.
double turn(Vec2 a, Vec2 b, Vec2 c) {
    return cross(b - a, c - a);
}

bool liesBetween(double value, double a, double b) {
    return value >= std::min(a, b) && value <= std::max(a, b);
}

// Both segments have their ends on both sides of the other.
bool crossProperly(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    const double cSide = turn(a, b, c), dSide = turn(a, b, d), aSide = turn(c, d, a), bSide = turn(c, d, b);
    return ((cSide > 0 && dSide < 0) || (cSide < 0 && dSide > 0)) &&
           ((aSide > 0 && bSide < 0) || (aSide < 0 && bSide > 0));
}

void dropPointsInLine(std::vector<Vec2>& points) {
    // Each loss gives its neighbours new neighbours: go on until a whole round
    // of points has stayed.
    std::size_t index = 0, stayed = 0;
    while (points.size() >= 3 && stayed < points.size()) {
        const std::size_t count = points.size();
        index %= count;
        if (turn(points[(index + count - 1) % count], points[index], points[(index + 1) % count]) != 0) {
            ++index;
            ++stayed;
            continue;
        }
        points.erase(points.begin() + index);
        index += count - 2;  // the one before
        stayed = 0;
    }
}

bool hasCrossingEdges(const std::vector<Vec2>& points) {
    const std::size_t count = points.size();
    for (std::size_t i = 0; i < count; ++i)
        for (std::size_t j = i + 2; j < count; ++j)
            if (crossProperly(points[i], points[i + 1], points[j], points[(j + 1) % count])) return true;
    return false;
}

double doubleArea(std::span<const Vec2> points) {
    double sum = 0;
    for (std::size_t i = 2; i < points.size(); ++i) sum += turn(points[0], points[i - 1], points[i]);
    return sum;
}

// The share of the way from `from` to `to` where it first meets a segment.
std::optional<double> meet(Vec2 from, Vec2 to, Vec2 a, Vec2 b) {
    const Vec2 way = to - from, edge = b - a;
    const double across = cross(way, edge);
    if (across != 0) {
        const double share = cross(a - from, edge) / across, edgeShare = cross(a - from, way) / across;
        const bool isMet = share >= 0 && share <= 1 && edgeShare >= 0 && edgeShare <= 1;
        return isMet ? std::optional(share) : std::nullopt;
    }
    const double length = dot(way, way);
    if (length == 0) {  // a point
        const bool isOnEdge =
            cross(edge, from - a) == 0 && liesBetween(from.x, a.x, b.x) && liesBetween(from.y, a.y, b.y);
        return isOnEdge ? std::optional(0.0) : std::nullopt;
    }
    if (cross(way, a - from) != 0) return {};
    const double aShare = dot(a - from, way) / length, bShare = dot(b - from, way) / length;
    const double first = std::max(0.0, std::min(aShare, bShare)),
                 last = std::min(1.0, std::max(aShare, bShare));
    return first <= last ? std::optional(first) : std::nullopt;
}

// Cuts off one corner after another whose triangle holds no other corner.
class EarCutter {
  public:
    explicit EarCutter(std::span<const Vec2> points) : points_(points), left_(points.size()) {
        std::iota(left_.begin(), left_.end(), 0);
        if (doubleArea(points) < 0) std::ranges::reverse(left_);
    }

    std::vector<std::uint32_t> cut() {
        std::size_t index = 0;
        while (left_.size() > 3) {
            index = nextEar(index % left_.size());
            add(index);
            left_.erase(left_.begin() + index);
        }
        if (left_.size() == 3) add(1);
        return triangles_;
    }

  private:
    std::uint32_t corner(std::size_t index, std::size_t step) const {
        return left_[(index + step) % left_.size()];
    }

    void add(std::size_t index) {
        triangles_.insert(triangles_.end(),
                          {corner(index, left_.size() - 1), corner(index, 0), corner(index, 1)});
    }

    std::size_t nextEar(std::size_t start) const {
        std::optional<std::size_t> bulge;
        for (std::size_t step = 0; step < left_.size(); ++step) {
            const std::size_t index = (start + step) % left_.size();
            const Vec2 a = points_[corner(index, left_.size() - 1)], b = points_[corner(index, 0)];
            const Vec2 c = points_[corner(index, 1)];
            if (turn(a, b, c) <= 0) continue;
            if (isEmpty(a, b, c)) return index;
            if (!bulge) bulge = index;
        }
        return bulge.value_or(start);  // only where edges cross or touch
    }

    bool isEmpty(Vec2 a, Vec2 b, Vec2 c) const {
        return std::ranges::none_of(left_, [&](std::uint32_t number) {
            const Vec2 point = points_[number];
            return !(point == a) && !(point == b) && !(point == c) && turn(a, b, point) >= 0 &&
                   turn(b, c, point) >= 0 && turn(c, a, point) >= 0;
        });
    }

    std::span<const Vec2> points_;
    std::vector<std::uint32_t> left_;
    std::vector<std::uint32_t> triangles_;
};

void keepFarthest(std::span<const Vec2> points, double tolerance, std::vector<Vec2>& kept) {
    const Vec2 first = points.front(), last = points.back(), way = last - first;
    const double length = dot(way, way);
    std::size_t farthest = 0;
    double distanceThere = tolerance;
    for (std::size_t i = 1; i + 1 < points.size(); ++i) {
        const double share = length > 0 ? std::clamp(dot(points[i] - first, way) / length, 0.0, 1.0) : 0;
        const double here = distance(points[i], first + way * share);
        if (here <= distanceThere) continue;
        farthest = i;
        distanceThere = here;
    }
    if (farthest == 0) return kept.push_back(last);
    keepFarthest(points.first(farthest + 1), tolerance, kept);
    keepFarthest(points.subspan(farthest), tolerance, kept);
}

}  // namespace

std::optional<SimplePolygon> SimplePolygon::make(std::vector<Vec2> points) {
    dropPointsInLine(points);
    if (points.size() < 3 || hasCrossingEdges(points)) return {};
    const std::size_t count = points.size();
    const std::size_t left = std::ranges::min_element(points, {}, &Vec2::x) - points.begin();
    if (turn(points[(left + count - 1) % count], points[left], points[(left + 1) % count]) < 0)
        std::ranges::reverse(points);
    SimplePolygon polygon;
    polygon.vertices_ = std::move(points);
    return polygon;
}

Vec2 SimplePolygon::centroid() const {
    const Vec2 first = vertices_[0];
    Vec2 sum;
    for (std::size_t i = 2; i < vertices_.size(); ++i) {
        const Vec2 a = vertices_[i - 1] - first, b = vertices_[i] - first;
        sum = sum + (a + b) * cross(a, b);
    }
    const double area = doubleArea(vertices_);
    return area == 0 ? first : first + sum * (1 / (3 * area));
}

bool SimplePolygon::contains(Vec2 point) const {
    bool isInside = false;
    for (std::size_t i = 0; i < vertices_.size(); ++i) {
        const Vec2 a = vertices_[i], b = vertices_[(i + 1) % vertices_.size()];
        const auto endCounts = [&](Vec2 end, Vec2 other) {
            return end.y == point.y && end.x > point.x && other.y < point.y;
        };
        const bool isAcross = (a.y < point.y && b.y > point.y) || (a.y > point.y && b.y < point.y);
        const bool counts = isAcross ? a.x + (b.x - a.x) * ((point.y - a.y) / (b.y - a.y)) > point.x
                                     : endCounts(a, b) || endCounts(b, a);
        isInside ^= counts;
    }
    return isInside;
}

std::optional<Vec2> findIntersection(Vec2 from, Vec2 to, Vec2 a, Vec2 b) {
    const std::optional<double> share = meet(from, to, a, b);
    return share ? std::optional(from + (to - from) * *share) : std::nullopt;
}

std::vector<Meeting> SimplePolygon::meetings(Vec2 from, Vec2 to) const {
    std::vector<Meeting> all;
    const int count = static_cast<int>(vertices_.size());
    for (int last = count - 1, next = 0; next < count; last = next++)
        if (const std::optional<double> share = meet(from, to, vertices_[last], vertices_[next]))
            all.push_back({from + (to - from) * *share, *share, last, next});
    return all;
}

std::vector<std::uint32_t> SimplePolygon::triangles() const {
    return triangulate(vertices_);
}

std::vector<std::uint32_t> triangulate(std::span<const Vec2> points) {
    return EarCutter(points).cut();
}

bool isConvex(std::span<const Vec2> points) {
    const std::size_t count = points.size();
    bool turnsLeft = false, turnsRight = false;
    double turned = 0;
    for (std::size_t i = 0; i < count; ++i) {
        const Vec2 into = points[(i + 1) % count] - points[i],
                   on = points[(i + 2) % count] - points[(i + 1) % count];
        const double side = cross(into, on);
        turnsLeft |= side < 0;
        turnsRight |= side > 0;
        turned += std::atan2(side, dot(into, on));
    }
    // A star turns one way only, too, but more than once around.
    return count >= 3 && turnsLeft != turnsRight && std::abs(turned) < 3 * pi;
}

std::vector<Vec2> convexHull(std::vector<Vec2> points) {
    std::ranges::sort(points, {}, [](Vec2 point) { return std::pair(point.x, point.y); });
    points.erase(std::ranges::unique(points).begin(), points.end());
    if (points.size() < 3) return points;
    std::vector<Vec2> hull;
    const auto walk = [&](auto begin, auto end) {
        const std::size_t base = hull.size();
        for (auto point = begin; point != end; ++point) {
            while (hull.size() >= base + 2 && turn(hull[hull.size() - 2], hull.back(), *point) <= 0)
                hull.pop_back();
            hull.push_back(*point);
        }
        hull.pop_back();  // begins the way back
    };
    walk(points.begin(), points.end());
    walk(points.rbegin(), points.rend());
    return hull;
}

std::vector<Vec2> simplifyLine(std::span<const Vec2> points, double tolerance) {
    if (points.size() < 3) return {points.begin(), points.end()};
    std::vector<Vec2> kept{points.front()};
    keepFarthest(points, tolerance, kept);
    return kept;
}

}  // namespace ruxi
