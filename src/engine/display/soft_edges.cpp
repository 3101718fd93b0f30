/*
 * Paints figures, boxes and strokes whose edges fade out over about a pixel, by giving each
 * triangle corner a coverage. The solid part is pulled in by half a pixel and a rim with coverage
 * 0 is set as far outside, so the fade is centred on the true edge. paintSoft() does this in
 * pixels, with the painter's frame undone; paintSoftBox() and Band stay in the own frame and ask
 * pixelAcross() how large a pixel is there. paintStroke() feeds a Band with ribs in order along
 * the line, then paints it once.
 */
#include "engine/display/soft_edges.h"

#include <algorithm>
#include <array>

namespace ruxi {

namespace {

// With y pointing down, (1, 0) becomes (0, -1), which is upwards and so to the left.
Vec2 turnedLeft(Vec2 way) {
    return {way.y, -way.x};
}

Vec2 unit(Vec2 way) {
    const double square = dot(way, way);
    return square > 1e-18 ? way * (1 / std::sqrt(square)) : Vec2{};
}

bool isNothing(Vec2 way) {
    return way.x == 0 && way.y == 0;
}

// From a corner to where the edges meet when they are moved outwards by 1, but no
// further than the limit. `first` and `second` are the edges' normals.
Vec2 cornerBetween(Vec2 first, Vec2 second, double limit) {
    if (isNothing(first)) return second;
    const double closeness = 1 + dot(first, second);
    // The edges meet sqrt(2 / closeness) away, compared here without a root. The normals (0, -1)
    // and (1, 0) have closeness 1 and meet at (1, -1), 1.41 away.
    if (closeness * limit * limit > 2) return (first + second) * (1 / closeness);
    const Vec2 middle = unit(first + second);
    return isNothing(middle) ? first : middle * limit;
}

bool showsNothing(const Painter& painter, const Fill& fill, const Colour& tint) {
    // Callers rely on the second test: paintSoft() inverts the frame, and paintSoftBox() divides
    // by a pixel size that would be 0.
    return fill.colour.a * tint.a * painter.alpha() <= 0 || painter.frame().determinant() == 0;
}

// Lays a line down as a band: one rib after another, each from the left edge to
// the right one and a fading pixel beyond both.
class Band {
  public:
    Band(Painter& painter, const Stroke& stroke)
        : frame_(painter.frame()), half_(stroke.width / 2), hasSharpCorners_(stroke.hasSharpCorners) {
        const double radius = half_ / painter.pixel();
        arcStep_ = 2 * pi / piecesOfCircle(radius);
    }

    // `left` and `right` lead from the middle to the edges, 1 long where the
    // edge runs straight on.
    void rib(Vec2 middle, Vec2 left, Vec2 right) {
        const std::uint32_t first = static_cast<std::uint32_t>(points_.size());
        edge(middle, left);
        edge(middle, right);
        if (first == 0) return;
        // Outer left, left, right, outer right of this rib and the one before.
        for (const auto& [a, b] : {std::pair(0, 1), std::pair(1, 3), std::pair(3, 2)}) {
            // edge() adds the outer point first, so a rib holds outer left, left, outer right,
            // right as 0 to 3; the pairs above follow from that.
            const std::uint32_t before = first - 4;
            triangles_.insert(triangles_.end(),
                              {before + a, before + b, first + b, before + a, first + b, first + a});
        }
    }

    void corner(Vec2 place, Vec2 into, Vec2 on, double room) {
        const Vec2 before = turnedLeft(into), after = turnedLeft(on);
        // Positive for a right turn, as y points down: from (1, 0) to (0, 1) is +90 degrees.
        const double turn = std::atan2(cross(into, on), dot(into, on));
        const bool isSharp = std::abs(turn) < arcStep_ || (hasSharpCorners_ && std::abs(turn) < 1.9);
        const Vec2 inner = cornerBetween(before, after, 1e3);
        // The inner edges meet this far back along the line: half the width at a right angle, more
        // at tighter turns. If a neighbouring edge is shorter, that point would lie beyond it. The
        // 1.57 stays just below pi / 2, where the tangent grows without bound.
        const bool hasRoom = half_ * std::tan(std::min(std::abs(turn) / 2, 1.57)) <= room;
        if (isSharp && hasRoom) return rib(place, inner, inner * -1);

        const int steps = std::max(1, static_cast<int>(std::ceil(std::abs(turn) / arcStep_)));
        const double side = turn > 0 ? 1 : -1;  // turning right, the left edge is the outer one
        // Without room the band comes in square, swings its outer edge about the point itself, and
        // leaves square again after the loop.
        if (!hasRoom) rib(place, before, before * -1);
        for (int i = 0; i <= steps; ++i) {
            const Vec2 outer = Transform::place(0, 0, degrees(turn) * i / steps, 1, 1).apply(before * side);
            const Vec2 within = hasRoom ? inner * -side : Vec2{};
            rib(place, side > 0 ? outer : within, side > 0 ? within : outer);
        }
        if (!hasRoom) rib(place, after, after * -1);
    }

    // A half circle; `out` leads away from the line.
    void end(Vec2 place, Vec2 out, bool isStart) {
        const int steps = std::max(2, static_cast<int>(std::ceil(pi / 2 / arcStep_)));
        // At the start `out` points against the line, so it is reversed; otherwise left and right
        // would swap and the band would twist.
        const Vec2 left = turnedLeft(isStart ? out * -1 : out);
        for (int i = 0; i <= steps; ++i) {
            // At angle 0 both edges lie on the tip, at 90 degrees a full width apart. A start
            // opens from the tip, an end closes to it.
            const double angle = pi / 2 * (isStart ? i : steps - i) / steps;
            const Vec2 forward = out * std::cos(angle), aside = left * std::sin(angle);
            rib(place, forward + aside, forward - aside);
        }
    }

    void paint(Painter& painter, const Fill& fill) { painter.triangles(fill, Colour(), points_, triangles_); }

  private:
    void edge(Vec2 middle, Vec2 way) {
        // Below a pixel's width the line pales in place of getting thinner.
        const double halfPixel = pixelAcross(frame_, turnedLeft(unit(way))) / 2;
        // A half width of 5 with a half pixel of 0.5 fades from 4.5 to 5.5. A half width of 0.25
        // gets coverage 0.5 in the middle and fades out at 1.
        const double coverage = halfPixel > 0 ? std::min(1.0, half_ / halfPixel) : 1;
        add(middle + way * (std::max(half_, halfPixel) + halfPixel), 0);
        add(middle + way * std::max(0.0, half_ - halfPixel), coverage);
    }

    void add(Vec2 place, double coverage) {
        points_.push_back(
            {static_cast<float>(place.x), static_cast<float>(place.y), 0, 0, static_cast<float>(coverage)});
    }

    Transform frame_;
    double half_;
    double arcStep_;
    bool hasSharpCorners_;
    std::vector<PaintPoint> points_;
    std::vector<std::uint32_t> triangles_;
};

}  // namespace

std::vector<Vec2> withoutRepeats(std::span<const Vec2> points, bool isClosed, double least) {
    std::vector<Vec2> rest;
    for (const Vec2 point : points)
        if (rest.empty() || distance(rest.back(), point) > least) rest.push_back(point);
    if (isClosed)
        while (rest.size() > 1 && distance(rest.front(), rest.back()) <= least) rest.pop_back();
    return rest;
}

double pixelAcross(const Transform& frame, Vec2 edge) {
    const double area = std::abs(frame.determinant());
    const Vec2 shown{frame.a * edge.x + frame.c * edge.y, frame.b * edge.x + frame.d * edge.y};
    // The stretched area divided by the stretched edge is the scale across the edge, and this is
    // its inverse. With scales of 2 in x and 4 in y, an upright edge gives 4 / 8 = 0.5.
    return area > 0 ? std::sqrt(dot(shown, shown)) / area : 0;
}

// In n pieces the stray is about radius * pi² / (2 n²); an eighth is reached at n = pi * sqrt(4 *
// radius), so 63 pieces for a radius of 100.
int piecesOfCircle(double radius) {
    // Each piece strays an eighth of a pixel from the curve at most.
    return std::clamp(static_cast<int>(std::ceil(pi * std::sqrt(4 * std::max(radius, 0.0)))), 12, 512);
}

void paintSoftBox(Painter& painter, const Fill& fill, const Colour& tint, const Bounds& box) {
    if (showsNothing(painter, fill, tint) || box.width() == 0 || box.height() == 0) return;
    const double x = pixelAcross(painter.frame(), {0, 1}) / 2, y = pixelAcross(painter.frame(), {1, 0}) / 2;
    const double width = std::abs(box.width()), height = std::abs(box.height());
    // The insets stop at the middle so that opposite sides never cross. A width of 0.5 with x at
    // 0.5 gets an inset of 0.25 and coverage 0.5.
    const double insetX = std::min(x, width / 2), insetY = std::min(y, height / 2);
    const float coverage =
        static_cast<float>(std::min(1.0, width / (2 * x)) * std::min(1.0, height / (2 * y)));
    std::array<PaintPoint, 8> points;
    for (int i = 0; i < 4; ++i) {
        const bool isRight = i == 1 || i == 2, isLower = i >= 2;
        const double sideX = isRight ? 1 : -1, sideY = isLower ? 1 : -1;
        const double cornerX = isRight ? box.xMax : box.xMin, cornerY = isLower ? box.yMax : box.yMin;
        const double u = isRight ? 1 - insetX / width : insetX / width;
        const double v = isLower ? 1 - insetY / height : insetY / height;
        points[i] = {static_cast<float>(cornerX - sideX * insetX),
                     static_cast<float>(cornerY - sideY * insetY), static_cast<float>(u),
                     static_cast<float>(v), coverage};
        // The picture ends at the edge: beyond it a repeating one would begin anew.
        points[i + 4] = {static_cast<float>(cornerX + sideX * x), static_cast<float>(cornerY + sideY * y),
                         isRight ? 1.0f : 0.0f, isLower ? 1.0f : 0.0f, 0};
    }
    // Points 0 to 3 are the inner corners, 4 to 7 their outer partners: two triangles for the
    // middle, then two per side.
    static constexpr std::uint32_t triangles[] = {0, 1, 2, 0, 2, 3, 0, 4, 5, 0, 5, 1, 1, 5, 6,
                                                  1, 6, 2, 2, 6, 7, 2, 7, 3, 3, 7, 4, 3, 4, 0};
    painter.triangles(fill, tint, points, triangles);
}

void paintSoft(Painter& painter, const Fill& fill, const Colour& tint, Figure figure) {
    if (showsNothing(painter, fill, tint) || figure.ring < 3) return;
    // In pixels, so that the fringe is equally wide all around.
    const Transform frame = painter.frame();
    std::vector<Vec2> ring(figure.ring);
    for (std::size_t i = 0; i < figure.points.size(); ++i) {
        PaintPoint& point = figure.points[i];
        const Vec2 place = frame.apply(Vec2{point.x, point.y});
        if (i < figure.ring) ring[i] = place;
        point.x = static_cast<float>(place.x);
        point.y = static_cast<float>(place.y);
    }
    double area = 0;
    for (std::size_t i = 2; i < ring.size(); ++i) area += cross(ring[i - 1] - ring[0], ring[i] - ring[0]);
    // The sign tells which way round the outline runs on the screen, which a mirrored frame
    // reverses. It keeps `way` pointing outwards in both cases.
    const double half = area < 0 ? -0.5 : 0.5;

    const std::uint32_t count = static_cast<std::uint32_t>(ring.size());
    const std::uint32_t outer = static_cast<std::uint32_t>(figure.points.size());
    Vec2 before = turnedLeft(unit(ring[0] - ring[count - 1]));
    for (std::uint32_t i = 0; i < count; ++i) {
        const std::uint32_t next = i + 1 == count ? 0 : i + 1;
        const Vec2 after = turnedLeft(unit(ring[next] - ring[i]));
        const Vec2 way = cornerBetween(before, after, 3) * half;
        // Copied before the point is pulled in, with its picture coordinates. One is added per
        // outline point in order, so outer + i is always the partner of i.
        PaintPoint faded = figure.points[i];
        faded.x = static_cast<float>(ring[i].x + way.x);
        faded.y = static_cast<float>(ring[i].y + way.y);
        faded.coverage = 0;
        figure.points[i].x = static_cast<float>(ring[i].x - way.x);
        figure.points[i].y = static_cast<float>(ring[i].y - way.y);
        figure.points.push_back(faded);
        figure.triangles.insert(figure.triangles.end(), {i, outer + i, outer + next, i, outer + next, next});
        // An edge without length has no normal, so the last real one stays in use.
        if (!isNothing(after)) before = after;
    }
    // The points are in pixels already and must not pass through the frame again.
    painter.push(frame.inverse(), 1);
    painter.triangles(fill, tint, figure.points, figure.triangles);
    painter.pop();
}

void paintStroke(Painter& painter, const Fill& fill, std::span<const Vec2> given, const Stroke& stroke) {
    if (stroke.width <= 0 || showsNothing(painter, fill, Colour())) return;
    const std::vector<Vec2> points = withoutRepeats(given, stroke.isClosed);
    const std::size_t count = points.size();
    if (count == 0) return;
    Band band(painter, stroke);
    if (count == 1) {  // a dot
        band.end(points[0], {-1, 0}, true);
        band.end(points[0], {1, 0}, false);
        return band.paint(painter, fill);
    }
    const auto corner = [&](std::size_t index) {
        const Vec2 place = points[index % count];
        // Adds count - 1 in place of taking 1 away, since the unsigned index 0 would wrap.
        const Vec2 into = place - points[(index + count - 1) % count],
                   on = points[(index + 1) % count] - place;
        band.corner(place, unit(into), unit(on), std::min(into.length(), on.length()));
    };
    // Two points enclose nothing, so a closed stroke of them is drawn as an open one with round
    // ends.
    if (stroke.isClosed && count > 2) {
        // Starts and ends in the middle of an edge, where no corner is in the way.
        const Vec2 middle = (points[count - 1] + points[0]) * 0.5;
        const Vec2 left = turnedLeft(unit(points[0] - points[count - 1]));
        band.rib(middle, left, left * -1);
        for (std::size_t i = 0; i < count; ++i) corner(i);
        band.rib(middle, left, left * -1);
        return band.paint(painter, fill);
    }
    band.end(points[0], unit(points[0] - points[1]), true);
    for (std::size_t i = 1; i + 1 < count; ++i) corner(i);
    band.end(points[count - 1], unit(points[count - 1] - points[count - 2]), false);
    band.paint(painter, fill);
}

}  // namespace ruxi
