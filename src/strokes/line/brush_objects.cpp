/*
 * Turns marks of a brush into display objects: a disc for a single place, or a mesh of textured
 * squares for a whole stroke. The points of a stroke are first smoothed into samples, the samples
 * become stamps, and each stamp becomes a square of two triangles. Callers that have samples
 * already can enter at the second step.
 */
#include "strokes/line/brush_objects.h"

#include "lib/graphics/display.h"
#include "strokes/line/smooth_line.h"
#include "strokes/line/stamping.h"

namespace ruxi {

namespace {

// Stamps hold half sizes in sixteenths of a unit and angles in 65536ths of a turn: 160 is 10
// units, 16384 is 90 degrees. The batch must not be empty, since its first stamp chooses the frame
// for the whole mesh.
Ref<Mesh> meshOf(const StampBatch& batch, Group& group) {
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices;
    for (const Stamp& stamp : batch.stamps) {
        const double half = stamp.halfSize / 16.0;
        const Transform frame = Transform::place(stamp.x, stamp.y, stamp.angle * (360.0 / 65536), half, half);
        const auto first = static_cast<std::uint32_t>(vertices.size());
        for (const std::uint32_t index : {0, 1, 2, 1, 2, 3}) indices.push_back(first + index);
        for (const Vec2 share : {Vec2{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
            const Vec2 corner = frame.apply(share * 2 - Vec2{1, 1});
            vertices.push_back({corner.x, corner.y, share.x, share.y});
        }
    }
    const Ref<Mesh> mesh = createIn<Mesh>(group, std::move(vertices), std::move(indices));
    if (batch.sheet) mesh->fill = batch.sheet->picture(batch.stamps.front().frame);
    if (batch.effect) mesh->fill.effect = *batch.effect;
    mesh->fill.blendMode = batch.blendMode;
    return mesh;
}

}  // namespace

Ref<Rect> createDisplayObject(const BaseBrush& brush, Group& parent, Vec2 place) {
    const Ref<Rect> disc = newCircle(parent, place.x, place.y, brush.dabSize() / 2, 3 / brush.dabSize());
    if (brush.isEraserMode())
        disc->fill.blendMode = BlendMode::erase;
    else
        disc->setFillColor(brush.color());
    return disc;
}

Ref<Mesh> drawPointsDirectly(std::span<const Vec2> points, const BaseBrush& brush, Group& group) {
    SmoothLine line;
    for (const Vec2 point : points) line.add(point);
    const std::vector<Vec2> samples = line.takeSamples(brush.getDistance());
    // The line holds back a lone sample, so a stroke too short for two dabs is drawn from what
    // waits there. Fewer than three points give neither.
    return drawMeshPointsDirectly(samples.empty() ? line.waiting() : samples, brush, group);
}

Ref<Mesh> drawMeshPointsDirectly(std::span<const Vec2> samples, const BaseBrush& brush, Group& group) {
    // One mesh has one fill colour, so colour change is switched off, in a copy. Random sizes
    // become 0.5 to 1 times the brush's size.
    BaseBrush plain = brush;
    plain.colorChange = false;
    if (plain.randomSize) plain.randomSize = StepRange{5, 10, 0.1};
    const StampBatch batch = stampsAlong(plain, samples, random());
    if (batch.stamps.empty()) return nullptr;
    const Ref<Mesh> mesh = meshOf(batch, group);
    mesh->setFillColor(plain.dabColour());
    return mesh;
}

}  // namespace ruxi
