/*
 * Builds the visible parts of a track from its record and the physics shapes that go with them.
 * build() creates the ground and the strip, then fills lhFixture with points held in the frame of
 * the part they belong to. When a body is wanted, shapes() carries those points back into the
 * frame of the track and createBody gives each shape the same material. An empty lhFixture means
 * that the track gets no body.
 */
#include "levels/exports/godot_bezier_track.h"

#include <algorithm>

#include "engine/display/container.h"
#include "engine/display/helpers.h"
#include "lib/system/logger.h"

namespace ruxi::levels {

namespace {

// Tracks without a group of their own share this one, and so pass through each other.
constexpr std::int16_t trackGroup = -11;

std::vector<Vec2> pointsOf(const MeshRecord& mesh) {
    std::vector<Vec2> points;
    for (const MeshVertex& vertex : mesh.vertices) points.push_back({vertex.x, vertex.y});
    return points;
}

double heightOf(const std::vector<CurvePoint>& curve) {
    // minmax needs at least one element. Only the places of the points count, so a bulge of the
    // curve between them adds nothing: places at 120 and 200 give 80.
    if (curve.empty()) return 0;
    const auto [top, bottom] =
        std::ranges::minmax(curve, {}, [](const CurvePoint& point) { return point.place.y; });
    return bottom.place.y - top.place.y;
}

}  // namespace

TrackMesh::TrackMesh(const MeshRecord& record) : Mesh(record.vertices, record.indices, true) {
    changeMaterial({record.texture.width, record.texture.height, record.texture.path});
    tint = record.colour;
}

// Compares file names only, so the same picture with another size changes nothing. The picture is
// checked before anything is set, so after a throw the mesh keeps its old fill.
void TrackMesh::changeMaterial(const Material& material) {
    if (material.filename == material_.filename) return;
    if (!recordedSize(material.filename)) throw ProgramError("there is no picture " + material.filename);
    fill = Picture(material.filename);
    fill.effect = "tiling";
    material_ = material;
}

void GodotBezierTrack::build() {
    Log.debug("track " + godotData.name);
    introduce(*this, godotData.name, godotData.customInfo);
    physicProperties = godotData.physicProperties;
    if (godotData.ground) createGround();
    if (godotData.track) createTrack();
    // Needs the parts created above, and has to run before the centre is reset, while the parts
    // still stand where the record's points expect them.
    createFixturesData();
    applyPlacement(*this, godotData.placement);
    resetGroupCenter(*this);
    // Taken after the centre is reset, so that it holds how far the track now stands from its
    // recorded place.
    anchorOffset = {x - godotData.placement.x, y - godotData.placement.y};
}

void GodotBezierTrack::createGround() {
    ground = createIn<TrackMesh>(*this, *godotData.ground);
    if (!options_.groundHeightOffset || godotData.isClosed) return;
    // Shows only the upper band of the ground on an open track. A curve 80 high with an offset of
    // 50 leaves 130, and a strongly negative offset leaves 0.
    const double band = std::max(0.0, heightOf(godotData.curve) + *options_.groundHeightOffset);
    const double top = ground->y - ground->height() / 2;
    const Ref<Container> clip = createIn<Container>(*this, ground->x, top + band / 2, ground->width(), band);
    clip->insert(ground);
    // Inside the container the ground is placed relative to it, so this takes the container's
    // position off again and the ground stays where it was.
    ground->translate(-clip->x, -clip->y);
}

void GodotBezierTrack::createTrack() {
    track = createIn<Group>(*this);
    for (const MeshRecord& mesh : *godotData.track) createIn<TrackMesh>(*track, mesh);
}

// Without a ground there is no filled area to use, so any type but `track` becomes an edge.
std::optional<FixtureType> GodotBezierTrack::getPhysicsFixtureType() const {
    if (!physicProperties) return {};
    const FixtureType type = physicProperties->fixtureType;
    return ground || type == FixtureType::track ? type : FixtureType::edge;
}

void GodotBezierTrack::createFixturesData() {
    // Past this test at least one part exists, which the choice of `coordinate` below relies on.
    if (options_.nophysic || !physicProperties || !physicProperties->objectType || (!ground && !track))
        return;
    DisplayObject& coordinate = ground ? static_cast<DisplayObject&>(*ground) : *track;
    // A box or circle on a ground also stores the triangles. shapes() does not use them, but
    // without an entry no body would be made.
    if (getPhysicsFixtureType() == FixtureType::edge)
        addFixtureData(coordinate, godotData.edgePoints ? *godotData.edgePoints
                                                        : sampleCurve(godotData.curve, godotData.spacing));
    else if (ground)
        addFixtureData(coordinate, pointsOf(*godotData.ground), godotData.ground->indices);
    else
        for (const MeshRecord& mesh : *godotData.track)
            addFixtureData(coordinate, pointsOf(mesh), mesh.indices);
}

// Takes points in the frame of the track and stores them in that of the part, so they follow the
// part if it is moved afterwards. An edge passes no indices.
void GodotBezierTrack::addFixtureData(DisplayObject& coordinate, std::vector<Vec2> points,
                                      std::vector<std::uint32_t> indices) {
    const Transform toPart = frameOf(coordinate).inverse();
    for (Vec2& point : points) point = toPart.apply(point);
    lhFixture.push_back({&coordinate, std::move(points), std::move(indices)});
}

// From the frame of a part to the track's own.
Transform GodotBezierTrack::frameOf(const DisplayObject& part) const {
    Transform frame;
    // Climbs through the parents, since a clipped ground lies one level deeper, in its container.
    // It stops below the track, so the track's own placement is not included.
    for (const DisplayObject* object = &part; object && object != this; object = object->parent())
        frame = object->transform() * frame;
    return frame;
}

std::vector<physics::FixtureShape> GodotBezierTrack::shapes() const {
    const std::optional<FixtureType> type = getPhysicsFixtureType();
    // The body turns with the track, so its size is taken unturned.
    const double halfWidth = std::abs(width() * xScale) / 2, halfHeight = std::abs(height() * yScale) / 2;
    if (type == FixtureType::box) return {physics::BoxShape{halfWidth, halfHeight}};
    if (type == FixtureType::circle) return {physics::CircleShape{halfWidth}};
    std::vector<physics::FixtureShape> all;
    for (const auto& [coordinate, vertices, indices] : lhFixture) {
        // Only the scale of the track goes into the points; its position and rotation are left to
        // the body.
        const Transform toBody = Transform::place(0, 0, 0, xScale, yScale) * frameOf(*coordinate);
        std::vector<Vec2> points;
        for (const Vec2 vertex : vertices) points.push_back(toBody.apply(vertex));
        if (type == FixtureType::edge) all.push_back(physics::ChainShape{points, godotData.isClosed});
        // An edge has no indices, so it adds its chain and no polygons.
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3)
            all.push_back(
                physics::PolygonShape{{points[indices[i]], points[indices[i + 1]], points[indices[i + 2]]}});
    }
    return all;
}

// Depends on build() having filled lhFixture.
void GodotBezierTrack::createPhysicObjectForSprite(const PhysicProperties& properties) {
    if (!lhFixture.empty()) createBody(properties, shapes());
}

// The first fixture of the record serves as the pattern for every shape, so further ones are
// ignored. Six triangles give six fixtures with equal material and filter. A group of 0 counts as
// not given.
void GodotBezierTrack::createBody(const PhysicProperties& properties,
                                  std::vector<physics::FixtureShape> shapes) {
    const std::vector<physics::Fixture>& given = properties.body.fixtures;
    physics::Fixture fixture = given.empty() ? physics::Fixture{} : given.front();
    if (fixture.filter.group == 0) fixture.filter.group = trackGroup;
    std::vector<physics::Fixture> fixtures;
    for (physics::FixtureShape& shape : shapes) {
        fixture.shape = std::move(shape);
        fixtures.push_back(fixture);
    }
    createPhysicObject(*this, properties, std::move(fixtures));
}

}  // namespace ruxi::levels
