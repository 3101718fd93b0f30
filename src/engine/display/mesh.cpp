/*
 * Builds figures from triangles around an origin at the centre of their box, and draws and
 * hit-tests them with the same index list. A mesh keeps the vertices as given beside a shifted
 * copy for painting, so a change has to pass through update() to reach both the copy and the
 * bounds. A polygon is triangulated once and does not change afterwards. The offset is fixed at
 * construction in both, and an absolute figure is moved by it to show at its given coordinates.
 */
#include "engine/display/mesh.h"

#include <algorithm>
#include <numeric>

#include "engine/display/soft_edges.h"
#include "engine/geometry/polygon.h"

namespace ruxi {

namespace {

template <class Points>
std::optional<Bounds> boxAround(const Points& points) {
    if (points.empty()) return {};
    Bounds box{points[0].x, points[0].y, points[0].x, points[0].y};
    for (const auto& point : points) box = box.united(Vec2{point.x, point.y});
    return box;
}

template <class Points>
bool isInTriangle(const Points& points, std::span<const std::uint32_t> indices, Vec2 point) {
    // The sign tells on which side of the edge from a to b the point lies; zero means on its line.
    const auto side = [&](const auto& a, const auto& b) {
        return cross(Vec2{b.x - a.x, b.y - a.y}, Vec2{point.x - a.x, point.y - a.y});
    };
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        const auto &a = points[indices[i]], &b = points[indices[i + 1]], &c = points[indices[i + 2]];
        const double ab = side(a, b), bc = side(b, c), ca = side(c, a);
        // For three corners on one line, a point anywhere on that line gives three zeros and would
        // pass as a hit, even far outside.
        if (ab == 0 && bc == 0 && ca == 0) continue;  // a triangle without an area
        // Either winding counts, and so do the edges. For (0, 0), (10, 0), (0, 10) and the point
        // (2, 3) the sides are 30, 50 and 20: inside.
        if ((ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0)) return true;
    }
    return false;
}

}  // namespace

// --- Mesh

Mesh::Mesh(std::vector<MeshVertex> vertices, std::vector<std::uint32_t> indices, bool absolute)
    : vertices_(std::move(vertices)), points_(vertices_.size()), indices_(std::move(indices)) {
    if (indices_.empty()) {
        // Rounds down to whole triangles: 8 vertices give 6 indices, and the last two vertices
        // belong to none.
        indices_.resize(vertices_.size() / 3 * 3);
        std::iota(indices_.begin(), indices_.end(), 0);
    }
    // Drawing and hit-testing use the indices unchecked, so a bad one has to be stopped here.
    for (const std::uint32_t index : indices_)
        if (index >= vertices_.size())
            throw ProgramError("a triangle of a mesh names vertex " + std::to_string(index) + " of " +
                               std::to_string(vertices_.size()));
    // Vertices from x 100 to 140 give an offset of 120 and painted points from -20 to 20. Later
    // vertex changes are measured from this same offset, so the origin need not stay at the
    // centre.
    offset_ = boxAround(vertices_).value_or(Bounds()).centre();
    for (int i = 0; i < static_cast<int>(vertices_.size()); ++i) update(i);
    if (absolute) translate(offset_.x, offset_.y);
}

void Mesh::update(int index) {
    const MeshVertex& vertex = vertices_[index];
    points_[index] = {static_cast<float>(vertex.x - offset_.x), static_cast<float>(vertex.y - offset_.y),
                      static_cast<float>(vertex.u), static_cast<float>(vertex.v)};
    // The box is worked out again when next asked for, so changing many vertices in a row costs no
    // repeated passes.
    box_.reset();
}

void Mesh::setVertex(int index, const MeshVertex& vertex) {
    if (index < 0 || index >= static_cast<int>(vertices_.size()))
        throw ProgramError(idText() + " has no vertex " + std::to_string(index));
    vertices_[index] = vertex;
    update(index);
}

void Mesh::setVertices(std::span<const MeshVertex> vertices) {
    // The count has to stay, because the indices were checked against it. The test comes first, so
    // a wrong list changes nothing.
    if (vertices.size() != vertices_.size())
        throw ProgramError(idText() + " has " + std::to_string(vertices_.size()) + " vertices, not " +
                           std::to_string(vertices.size()));
    for (int i = 0; i < static_cast<int>(vertices.size()); ++i) setVertex(i, vertices[i]);
}

std::optional<Bounds> Mesh::localBounds() const {
    if (!box_) box_ = boxAround(points_);
    return box_;
}

double Mesh::width() const {
    return localBounds().value_or(Bounds()).width();
}
double Mesh::height() const {
    return localBounds().value_or(Bounds()).height();
}

bool Mesh::covers(Vec2 point) const {
    return DisplayObject::covers(point) && isInTriangle(points_, indices_, point);
}

void Mesh::draw(Painter& painter) {
    painter.triangles(fill, tint, points_, indices_);
}

// --- Polygon

Polygon::Polygon(std::vector<Vec2> points, bool absolute) : points_(std::move(points)) {
    // Also ensures that the boxes below exist, as they are taken without a test.
    if (points_.size() < 3) throw ProgramError("a polygon needs 3 points");
    offset_ = boxAround(points_)->centre();
    for (Vec2& point : points_) point = point - offset_;
    box_ = *boxAround(points_);
    indices_ = triangulate(points_);
    if (absolute) translate(offset_.x, offset_.y);
}

double Polygon::width() const {
    return box_.width();
}
double Polygon::height() const {
    return box_.height();
}
std::optional<Bounds> Polygon::localBounds() const {
    return box_;
}

bool Polygon::covers(Vec2 point) const {
    // The box spares most distant points the walk through the triangles.
    return box_.contains(point) && isInTriangle(points_, indices_, point);
}

void Polygon::draw(Painter& painter) {
    // The floor avoids a division by zero for points on one level or upright line.
    const double width = std::max(box_.width(), 1e-9), height = std::max(box_.height(), 1e-9);
    Figure figure{{}, points_.size(), indices_};
    // Texture coordinates run from 0 to 1 across the box: with x from -20 to 20, a point at 10
    // gets 30 / 40 = 0.75.
    for (const Vec2 point : points_)
        figure.points.push_back({static_cast<float>(point.x), static_cast<float>(point.y),
                                 static_cast<float>((point.x - box_.xMin) / width),
                                 static_cast<float>((point.y - box_.yMin) / height)});
    paintSoft(painter, fill, tint, std::move(figure));
    // Comes after the fill, so that the outline lies on top.
    drawStroke(painter, points_, false);
}

}  // namespace ruxi
