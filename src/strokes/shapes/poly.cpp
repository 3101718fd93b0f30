#include "strokes/shapes/poly.h"

#include "engine/display/image.h"
#include "engine/draw/capture.h"
#include "engine/files/file.h"
#include "engine/geometry/outline.h"

namespace ruxi {

namespace {

SimplePolygon polygonOf(std::vector<Vec2> points) {
    std::optional<SimplePolygon> polygon = SimplePolygon::make(std::move(points));
    if (!polygon) throw ProgramError("these points make no polygon");
    return *std::move(polygon);
}

std::vector<Vec2> corners(const Bounds& box) {
    return {{box.xMin, box.yMin}, {box.xMax, box.yMin}, {box.xMax, box.yMax}, {box.xMin, box.yMax}};
}

}  // namespace

Poly::Poly(std::vector<Vec2> points, Ref<DisplayObject> target)
    : polygon_(polygonOf(std::move(points))), target_(std::move(target)) {}

Poly Poly::createByImage(const std::string& path, double coarseness, Ref<DisplayObject> target,
                         double scale) {
    const std::optional<PictureSize> size = recordedSize(path);
    if (!size) throw ProgramError("no outline: there is no picture " + path);
    std::vector<Vec2> points;
    const std::optional<Pixels> pixels = decodePicture(readFile(path, Folder::resource).value_or(""));
    if (pixels)
        points =
            outline({pixels->rgba, pixels->width, pixels->height, size->width, size->height}, coarseness);
    if (points.empty()) return createByWH(size->width, size->height, std::move(target), scale);
    for (Vec2& point : points) point = (point - Vec2{size->width / 2, size->height / 2}) * scale;
    return Poly(std::move(points), std::move(target));
}

Poly Poly::createByWH(double width, double height, Ref<DisplayObject> target, double scale) {
    const double x = width / 2 * scale, y = height / 2 * scale;
    return Poly(corners({-x, -y, x, y}), std::move(target));
}

Poly Poly::createByBounds(const Bounds& bounds, Vec2 shift, Ref<DisplayObject> target) {
    return Poly(
        corners({bounds.xMin + shift.x, bounds.yMin + shift.y, bounds.xMax + shift.x, bounds.yMax + shift.y}),
        std::move(target));
}

Bounds Poly::getBounds() const {
    const Vec2 first = polygon_.vertices()[0];
    Bounds box{first.x, first.y, first.x, first.y};
    for (const Vec2 vertex : polygon_.vertices()) box = box.united(vertex);
    return box;
}

bool Poly::contains(Vec2 point) const {
    return polygon_.contains(target_->contentToLocal(point));
}

std::optional<Meeting> Poly::findIntersection(Vec2 from, Vec2 to) const {
    const auto meetings = polygon_.meetings(target_->contentToLocal(from), target_->contentToLocal(to));
    return meetings.empty() ? std::nullopt : std::optional(meetings[0]);
}

std::vector<std::array<Vec2, 3>> Poly::toTriangles(const DisplayObject& space) const {
    const std::vector<std::uint32_t> indices = polygon_.triangles();
    const Transform toSpace = space.contentTransform().inverse() * target_->contentTransform();
    const auto corner = [&](std::size_t index) { return toSpace.apply(polygon_.vertices()[indices[index]]); };
    std::vector<std::array<Vec2, 3>> triangles;
    for (std::size_t i = 0; i < indices.size(); i += 3)
        triangles.push_back({corner(i), corner(i + 1), corner(i + 2)});
    return triangles;
}

}  // namespace ruxi
