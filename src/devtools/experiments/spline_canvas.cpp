/*
 * Turns finger moves into a smooth run of stamps on the canvas texture. Places are collected in
 * canvas units, each three neighbours give one quadratic piece, and its samples are stamped at
 * once. The list of places and the ribbon outlive a single call, so both are reset when drawing is
 * released. The test draws flowers and a disc through the other ways of drawing.
 */
#include "devtools/experiments/spline_canvas.h"

#include "engine/display/helpers.h"
#include "engine/geometry/curve.h"
#include "lib/graphics/colours.h"
#include "lib/system/screen.h"
#include "strokes/line/brush_objects.h"

namespace ruxi::devtools {

namespace {

// Points on a flower of five petals.
std::vector<Vec2> flower(Vec2 centre, int count) {
    // The radius swings between 150 and 250. With 10 points the angle grows by 36 degrees, so tips
    // and dips alternate. The first point is not repeated at the end.
    std::vector<Vec2> points;
    for (int i = 0; i < count; ++i) {
        const double angle = 2 * pi * i / count;
        points.push_back(centre + Vec2{std::sin(angle), -std::cos(angle)} * (200 + 50 * std::cos(5 * angle)));
    }
    return points;
}

}  // namespace

void SplineCanvas::build() {
    BaseCanvas::build();
    // Without this the next stroke would be joined to the last one.
    drawReleased.add([this] {
        points_.clear();
        ribbon_.end();
    });
}

void SplineCanvas::clear() {
    ribbon_.end();
    BaseCanvas::clear();
}

void SplineCanvas::pressFinger(Finger& finger, const BaseBrush&) {
    // Three equal points make a piece of length 0, which gives a single sample, so a mere tap
    // leaves a mark. Two of them stay, so the first move starts its curve exactly at the press.
    points_.insert(points_.end(), 3, toCanvas(finger.place));
    drawMeshPoints(calculateSmoothLinePoints());
}

void SplineCanvas::moveFinger(Finger& finger, Vec2 place) {
    finger.place = place;
    const Vec2 point = toCanvas(place);
    // There are none when another finger was lifted meanwhile.
    if (points_.empty() || distance(points_.back(), point) > step()) points_.push_back(point);
    drawMeshPoints(calculateSmoothLinePoints());
}

// The last two points stay, so that the next move goes on with the curve.
std::vector<Vec2> SplineCanvas::calculateSmoothLinePoints() {
    std::vector<Vec2> samples;
    for (; points_.size() > 2; points_.erase(points_.begin())) {
        // A piece runs between the midpoints of two neighbouring segments and bends towards the
        // point they share. The next piece starts at this end in the same direction, so there is
        // no corner.
        const Vec2 control = points_[1], start = (points_[0] + control) * 0.5,
                   end = (control + points_[2]) * 0.5;
        // Measured along the chord. With a dab of 50 the step is 1, so midpoints 10 apart give 10
        // steps; closer than one step, only the end is taken.
        const int steps = static_cast<int>(distance(start, end) / step());
        const std::vector<Vec2> piece =
            steps > 0 ? quadraticCurve(start, control, end, steps) : std::vector{end};
        samples.insert(samples.end(), piece.begin(), piece.end());
    }
    return samples;
}

void SplineCanvas::drawMeshPoints(std::span<const Vec2> points) {
    StampBatch batch = brush().newStamps(random());
    for (const Vec2 point : points)
        batch.stamps.push_back(Stamp::make(point, brush().dabSize() / 2, 0, 0, brush().color()));
    texture()->draw(std::move(batch));
    texture()->invalidate();
}

void SplineCanvas::drawMesh(std::span<const Vec2> points) {
    // The ribbon may have no piece to give, and then nothing is drawn.
    if (const Ref<Mesh> piece = ribbon_.extend(points, brush().dabSize(), brush().color()))
        texture()->draw(piece);
    texture()->invalidate();
}

void SplineCanvas::drawCurvePoints(std::span<const Vec2> points) {
    for (const Vec2 point : points) texture()->draw(createDisplayObject(brush(), *this, point));
    texture()->invalidate();
}

void SplineCanvas::drawCurve(std::span<const Vec2> points, double tension) {
    constexpr double steps = 16;
    const auto at = [points](std::size_t index) { return points[index % points.size()]; };
    std::vector<Vec2> samples;
    // Starting at 1 keeps i - 1 from going below 0 in an unsigned type, and the modulo closes the
    // curve. An empty list never enters the loop, so there is no modulo by 0.
    for (std::size_t i = 1; i <= points.size(); ++i) {
        const Vec2 start = at(i), end = at(i + 1);
        // With the default tension a handle is a sixth of the way between the neighbours, as in a
        // Catmull-Rom spline.
        const Vec2 first = start + (end - at(i - 1)) * (tension / 2);
        const Vec2 second = end - (at(i + 2) - start) * (tension / 2);
        // The end is left out because the next segment begins with it: 10 points give 160 discs.
        // As steps is a double, k / steps keeps its fraction.
        for (int k = 0; k < steps; ++k) samples.push_back(cubicPoint(start, first, second, end, k / steps));
    }
    drawCurvePoints(samples);
}

void TestSplineCanvas::init(const std::any&) {
    const Screen area = screen();
    const Ref<SplineCanvas> canvas =
        createIn<SplineCanvas>(layer(), {area.RW, area.RH, std::make_shared<BaseBrush>()});
    putAt(*canvas, {area.CX, area.CY});
    const auto addOperation = [&](const std::string& name, std::function<void()> operation) {
        addControl(name, [canvas, operation] {
            canvas->brush().setColor(randomColour());
            operation();
        });
    };
    addOperation("drawMesh", [canvas] { canvas->drawMesh(flower({-360, -400}, 120)); });
    addOperation("drawCurve", [canvas] { canvas->drawCurve(flower({360, -400}, 10)); });
    addOperation("drawCurvePoints", [canvas] { canvas->drawCurvePoints(flower({-360, 400}, 40)); });
    addOperation("draw", [canvas, area] { canvas->drawDisc({area.CX + 360, area.CY + 400}); });
    addControl("clear", [canvas] { canvas->clear(); });
}

}  // namespace ruxi::devtools
