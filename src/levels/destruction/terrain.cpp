/*
 * Cuts holes into a ground, in its picture and in its body alike. A cutter given in screen
 * coordinates goes through the render target into the frame of the track's parent, where an
 * erasing polygon is put, and from there into the frame of the body, where it is subtracted from
 * the outline. The body is then rebuilt from that outline, which carries the state from one cut to
 * the next.
 */
#include "levels/destruction/terrain.h"

namespace ruxi::levels {

namespace {

// Such a triangle is left out of the body.
bool isSliver(const Region::Triangle& corners) {
    constexpr double leastArea = 8, leastSide = 1;
    const auto& [a, b, c] = corners;
    // A right triangle with legs 4 and 4 has area 8 and is dropped; with 4 and 5 it has 10 and
    // stays.
    return std::abs(cross(b - a, c - a)) / 2 <= leastArea ||
           std::min({distance(a, b), distance(b, c), distance(c, a)}) < leastSide;
}

Region::Ring mapped(Region::Ring points, const Transform& transform) {
    for (Vec2& point : points) point = transform.apply(point);
    return points;
}

}  // namespace

Cutter Cutter::round(Vec2 worldPosition, double radius) {
    constexpr int corners = 16;
    Cutter cutter{.worldPosition = worldPosition};
    for (int i = 0; i < corners; ++i)
        cutter.shapeVertices.push_back(Vec2{std::cos(2 * pi * i / corners), std::sin(2 * pi * i / corners)} *
                                       radius);
    return cutter;
}

Cutter Cutter::at(const DisplayObject& object, std::vector<Vec2> shapeVertices) {
    return {std::move(shapeVertices), object.rotation, object.contentBounds().centre()};
}

// The parameter is moved from first, so the other members read track_, which must stay declared
// before them.
Terrain::Terrain(Ref<GodotBezierTrack> track, Ref<RenderTarget> rt)
    : track_(std::move(track)),
      rt_(std::move(rt)),
      isChain_(track_->getPhysicsFixtureType() != FixtureType::polygon),
      outline_(regionOf(*track_, {track_->xScale, track_->yScale})) {}

// The track must have a parent here; the public methods check that before they convert anything.
Vec2 Terrain::toParent(Vec2 worldPosition) const {
    return track_->parent()->contentToLocal(rt_->contentToLocal(worldPosition));
}

Transform Terrain::parentToBody() const {
    // The scale stays 1 because outline_ already contains it.
    return Transform::place(track_->x, track_->y, track_->rotation, 1, 1).inverse();
}

bool Terrain::contains(Vec2 worldPosition) const {
    return track_->parent() && outline_.contains(parentToBody().apply(toParent(worldPosition)));
}

Region::Ring Terrain::cornersInParent(const Cutter& cutter) const {
    const Vec2 centre = toParent(cutter.worldPosition);
    return mapped(cutter.shapeVertices, Transform::place(centre.x, centre.y, cutter.rotation, 1, 1));
}

Region::Ring Terrain::cornersInBody(const Cutter& cutter) const {
    return mapped(cornersInParent(cutter), parentToBody());
}

bool Terrain::meets(const Cutter& cutter) const {
    if (!track_->parent()) return false;
    return contains(cutter.worldPosition) ||
           std::ranges::any_of(cornersInBody(cutter), [&](Vec2 corner) { return outline_.contains(corner); });
}

void Terrain::createDestruction(const Cutter& cutter) {
    if (!track_->parent() || cutter.shapeVertices.size() < 3) return;
    addEraser(cutter);
    const Region hole = Region::of(cornersInBody(cutter));
    // A chain is solid at its border alone. A hole wholly inside the ground would add a new solid
    // ring there, so outline and body stay as they are and just the eraser remains.
    if (isChain_ && hole.minus(outline_).isEmpty()) return;
    outline_ = outline_.minus(hole);
    if (!track_->physicProperties) return;
    // For a polygon body this list can be empty while the outline is not, when slivers are all
    // that is left.
    if (std::vector<physics::FixtureShape> left = shapes(); left.empty())
        physics::dropBody(*track_);
    else
        track_->createBody(*track_->physicProperties, std::move(left));
}

void Terrain::addEraser(const Cutter& cutter) {
    Group& parent = *track_->parent();
    const Ref<Polygon> eraser = createIn<Polygon>(parent, cornersInParent(cutter), true);
    eraser->fill.blendMode = BlendMode::erase;
    parent.insert(parent.indexOf(track_.get()) + 1, eraser);
}

std::vector<physics::FixtureShape> Terrain::shapes() const {
    std::vector<physics::FixtureShape> all;
    if (isChain_) {
        // Closed: a ring begins anywhere, and a missing edge might be the road.
        for (const Region::Part& part : outline_.parts())
            for (const Region::Ring& ring : part) all.push_back(physics::ChainShape{ring, true});
        return all;
    }
    for (const Region::Triangle& corners : outline_.triangles())
        if (!isSliver(corners)) all.push_back(physics::PolygonShape{{corners.begin(), corners.end()}});
    return all;
}

}  // namespace ruxi::levels
