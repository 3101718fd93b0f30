/*
 * Ties a checked polygon to a display object and answers questions about it. The factories gather
 * points around the target's origin, or around a given centre, and pass them to the constructor,
 * which refuses what makes no polygon. The vertices stay in the target's own frame and are
 * converted when a question is asked, so a target that moves needs no update here.
 */
#include "strokes/shapes/poly.h"

#include <algorithm>

#include "engine/base/error.h"
#include "strokes/shapes/outlines.h"

namespace ruxi {

namespace {

SimplePolygon polygonOf(std::vector<Vec2> points) {
    std::optional<SimplePolygon> polygon = SimplePolygon::make(std::move(points));
    if (!polygon) throw ProgramError("these points make no polygon");
    return *std::move(polygon);
}

std::vector<Vec2> contentVertices(const Poly& poly, double scale) {
    std::vector<Vec2> points = poly.polygon().vertices();
    // Scaling comes before the conversion, so the corners shrink or grow about the target's
    // origin: at a scale of 0.5 the corner (10, 0) is tested as (5, 0).
    for (Vec2& point : points) point = poly.target()->localToContent(point * scale);
    return points;
}

}  // namespace

Poly::Poly(std::vector<Vec2> points, Ref<DisplayObject> target)
    : polygon_(polygonOf(std::move(points))), target_(std::move(target)) {}

Poly Poly::createByImage(const std::string& path, double coarseness, Ref<DisplayObject> target,
                         double scale) {
    return Poly(genOutlineByImage(path, coarseness, scale), std::move(target));
}

Poly Poly::createBySprite(const std::string& name, double coarseness, Ref<DisplayObject> target,
                          double scale) {
    return Poly(genOutlineBySprite(name, coarseness, scale), std::move(target));
}

Poly Poly::createByPSD(const std::string& path, Ref<DisplayObject> target, double scale) {
    return Poly(genOutlineByPSD(path, scale), std::move(target));
}

std::vector<Poly> Poly::createOffset(const std::string& path, const Ref<DisplayObject>& target,
                                     double scale) {
    std::vector<Poly> polys;
    // Each polygon takes over its own points, while all of them share the one target.
    for (std::vector<Vec2>& points : readOutlines(path, scale)) polys.emplace_back(std::move(points), target);
    return polys;
}

Poly Poly::createByBox(const std::string& path, Ref<DisplayObject> target, double scale) {
    // The size is scaled, not the corners: 100 by 50 at a scale of 2 gives corners from (-100,
    // -50) to (100, 50).
    return Poly(centredBox(pictureOrFrameSize(path) * scale), std::move(target));
}

Poly Poly::createByWH(double width, double height, Ref<DisplayObject> target, double scale) {
    return Poly(centredBox(Vec2{width, height} * scale), std::move(target));
}

Poly Poly::createByRect(Vec2 centre, double width, double height, Ref<DisplayObject> target) {
    // The box is made about the origin and the centre serves as its shift. A centre of (10, 20)
    // with a size of 4 by 2 spans 8 to 12 and 19 to 21.
    return createByBounds({-width / 2, -height / 2, width / 2, height / 2}, centre, std::move(target));
}

Poly Poly::createByBounds(const Bounds& bounds, Vec2 shift, Ref<DisplayObject> target) {
    std::vector<Vec2> corners = cornersOf(bounds);
    for (Vec2& corner : corners) corner = corner + shift;
    return Poly(std::move(corners), std::move(target));
}

Bounds Poly::getBounds() const {
    const Vec2 first = polygon_.vertices()[0];
    // Starts from a vertex, as a box starting at zero would wrongly take in the origin.
    Bounds box{first.x, first.y, first.x, first.y};
    for (const Vec2 vertex : polygon_.vertices()) box = box.united(vertex);
    return box;
}

bool Poly::contains(Vec2 point) const {
    return polygon_.contains(target_->contentToLocal(point));
}

bool Poly::containsPolygon(const Poly& other, double scale) const {
    return std::ranges::all_of(contentVertices(other, scale), [this](Vec2 point) { return contains(point); });
}

bool Poly::containsByPolygons(std::span<const Poly> others, double scale) const {
    const std::vector<Vec2> points = contentVertices(*this, scale);
    const auto covered = std::ranges::count_if(points, [others](Vec2 point) {
        // Different polygons may cover different corners; one hit is enough for each.
        return std::ranges::any_of(others, [point](const Poly& other) { return other.contains(point); });
    });
    // Whole numbers avoid rounding, and exactly nine in ten is too few: of 20 corners 19 pass (190
    // > 180), but 18 do not. Without any others the result is false.
    return covered * 10 > std::ssize(points) * 9;
}

std::optional<Meeting> Poly::findIntersection(Vec2 from, Vec2 to) const {
    const auto meetings = polygon_.meetings(target_->contentToLocal(from), target_->contentToLocal(to));
    return meetings.empty() ? std::nullopt : std::optional(meetings[0]);
}

std::vector<std::array<Vec2, 3>> Poly::toTriangles(const DisplayObject& space) const {
    const std::vector<std::uint32_t> indices = polygon_.triangles();
    // Read from right to left: out of the target's frame into content coordinates, then into the
    // other object's frame. It is worked out once for all corners.
    const Transform toSpace = space.contentTransform().inverse() * target_->contentTransform();
    const auto corner = [&](std::size_t index) { return toSpace.apply(polygon_.vertices()[indices[index]]); };
    std::vector<std::array<Vec2, 3>> triangles;
    for (std::size_t i = 0; i < indices.size(); i += 3)
        triangles.push_back({corner(i), corner(i + 1), corner(i + 2)});
    return triangles;
}

}  // namespace ruxi
