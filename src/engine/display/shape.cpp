/*
 * Turns rectangles, circles and lines into outlines and triangles for the painter. Rect and Circle
 * build an outline in their own frame, make a Figure of it, hand that to paintSoft() and lay the
 * stroke along the same outline. A Rect with plain corners is painted as a box instead, and a Line
 * is a stroke only. The number of points on curves depends on painter.pixel(), so outlines are
 * made anew at each draw. A Figure must begin with its outline, counted in ring, because
 * paintSoft() builds the fading rim from those points.
 */
#include "engine/display/shape.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/display/soft_edges.h"
#include "engine/geometry/polygon.h"

namespace ruxi {

namespace {

// Upright and more than a hairline. Such boxes have hard edges: they are crisp,
// and no gap shows between neighbours.
bool isCrisp(const Transform& frame, const Bounds& box) {
    // The frame's a and b say where the width goes on the screen, c and d the height. After a
    // quarter turn b and c carry the lengths, hence the second case. A width of 100 with b at
    // 0.00005 leans by 0.005 and passes; with b at 0.001 it leans by 0.1 and does not.
    const double w = box.width(), h = box.height();
    const auto leansLess = [&](double x, double y) {
        return std::abs(x) * w < 0.01 && std::abs(y) * h < 0.01;
    };
    const auto isThick = [&](double x, double y) { return std::abs(x) * w >= 1.5 && std::abs(y) * h >= 1.5; };
    return (leansLess(frame.b, frame.c) && isThick(frame.a, frame.d)) ||
           (leansLess(frame.a, frame.d) && isThick(frame.b, frame.c));
}

std::vector<Vec2> cornersOf(const Bounds& box) {
    return {{box.xMin, box.yMin}, {box.xMax, box.yMin}, {box.xMax, box.yMax}, {box.xMin, box.yMax}};
}

// Points on a part of a circle about the origin, from an angle on clockwise.
template <class Add>
void walkArc(double startDegrees, double sweepDegrees, int steps, Add add) {
    // Sine and cosine of the step are taken once, and the direction is turned bit by bit. Both
    // ends are passed on, steps + 1 points in all, so a full circle gives its first point twice.
    const double step = radians(sweepDegrees / steps), cosine = std::cos(step), sine = std::sin(step);
    Vec2 way{std::cos(radians(startDegrees)), std::sin(radians(startDegrees))};
    for (int i = 0; i <= steps; ++i) {
        add(way);
        way = {way.x * cosine - way.y * sine, way.x * sine + way.y * cosine};
    }
}

Figure convexFigure(std::span<const Vec2> outline, const Bounds& box) {
    Figure figure;
    figure.ring = outline.size();
    // Leaves room for the rim that paintSoft() adds: one more point per outline point and six
    // indices per edge. For 20 points that makes 54 + 120 = 174 indices of the 180 reserved.
    figure.points.reserve(outline.size() * 2);
    figure.triangles.reserve(outline.size() * 9);
    for (const Vec2 point : outline)
        figure.points.push_back({static_cast<float>(point.x), static_cast<float>(point.y),
                                 static_cast<float>((point.x - box.xMin) / box.width()),
                                 static_cast<float>((point.y - box.yMin) / box.height())});
    // A fan from the first point, which fits convex outlines only.
    for (std::uint32_t i = 2; i < outline.size(); ++i)
        figure.triangles.insert(figure.triangles.end(), {0, i - 1, i});
    return figure;
}

// Leads from the unit square to four corners as a flat card is seen in space:
// straight lines stay straight. Corners that no card can show are joined evenly.
class CardView {
  public:
    explicit CardView(const std::array<Vec2, 4>& corners) : corners_(corners) {
        const auto [a, b, c, d] = corners;
        // `rest` is 0 for a parallelogram, and then so are g and h. For the corners (0, 0), (100,
        // 0), (75, 100), (25, 100) it is (-50, 0), which gives g = 0 and h = 1.
        const Vec2 right = b - c, left = d - c, rest = a - b + c - d;
        const double area = cross(right, left);
        if (area == 0) return;
        const double g = cross(rest, left) / area, h = cross(right, rest) / area;
        // These are the divisors in place() at b, d and c. Close to 0 they would throw points far
        // away, and below 0 to the wrong side.
        if (1 + g <= 0.05 || 1 + h <= 0.05 || 1 + g + h <= 0.05) return;
        g_ = g;
        h_ = h;
        isCard_ = true;
    }

    Vec2 place(Vec2 share) const {
        const auto [u, v] = share;
        const auto [a, b, c, d] = corners_;
        if (!isCard_) return (a * (1 - u) + b * u) * (1 - v) + (d * (1 - u) + c * u) * v;
        const Vec2 across = b - a + b * g_, down = d - a + d * h_;
        // With g = 0 and h = 1 from the corners above, the middle becomes (75, 100) / 1.5 = (50,
        // 66.7), just where the diagonals cross.
        return (a + across * u + down * v) * (1 / (1 + g_ * u + h_ * v));
    }

    // How far straight pieces between the corners would stray from the picture.
    double bend() const {
        const auto [a, b, c, d] = corners_;
        const Vec2 middle = place({0.5, 0.5});
        return std::max({distance(middle, (a + c) * 0.5), distance(middle, (b + d) * 0.5),
                         distance(place({0.5, 0}), (a + b) * 0.5), distance(place({1, 0.5}), (b + c) * 0.5),
                         distance(place({0.5, 1}), (c + d) * 0.5), distance(place({0, 0.5}), (d + a) * 0.5)});
    }

  private:
    std::array<Vec2, 4> corners_;
    double g_ = 0, h_ = 0;
    bool isCard_ = false;
};

// The points of a card's outline as shares of its size, with more of them on the
// long pieces.
std::vector<Vec2> dividedOutline(std::span<const Vec2> outline, const Bounds& box, int cells) {
    std::vector<Vec2> points;
    const auto share = [&](Vec2 point) {
        return Vec2{(point.x - box.xMin) / box.width(), (point.y - box.yMin) / box.height()};
    };
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vec2 from = share(outline[i]), way = share(outline[(i + 1) % outline.size()]) - from;
        // A piece as long as the whole side is cut into `cells` parts. The 1e-6 keeps a rounding
        // error from adding one more. Each edge leaves its end point to the next.
        const int pieces = std::max(1, static_cast<int>(std::ceil(way.length() * cells - 1e-6)));
        for (int piece = 0; piece < pieces; ++piece) points.push_back(from + way * (piece * 1.0 / pieces));
    }
    return points;
}

// Rings from the outline to the centre, fine enough that no seam shows between
// the triangles. Leaves the outline where it is seen.
Figure cardFigure(const CardView& view, std::vector<Vec2>& outline, const Bounds& box, double pixel) {
    // The error of straight pieces falls with the square of their number, hence the root. A bend
    // of 20.8 at a pixel of 1 gives 12.9, so 13 cells; no bend gives 1.
    const int cells = std::clamp(static_cast<int>(std::ceil(std::sqrt(view.bend() / pixel * 8))), 1, 40);
    const std::vector<Vec2> shares = dividedOutline(outline, box, cells);
    const std::uint32_t around = static_cast<std::uint32_t>(shares.size());
    const Vec2 centre{0.5, 0.5};
    // The centre is half a card away, so half the cells will do: 7 rings for 13.
    const int rings = (cells + 1) / 2;
    Figure figure;
    figure.ring = around;
    for (int ring = 0; ring <= rings; ++ring)
        for (std::uint32_t i = 0; i < around; ++i) {
            const Vec2 share = centre + (shares[i] - centre) * (1 - ring * 1.0 / rings),
                       place = view.place(share);
            figure.points.push_back({static_cast<float>(place.x), static_cast<float>(place.y),
                                     static_cast<float>(share.x), static_cast<float>(share.y)});
            if (ring == 0) continue;
            const std::uint32_t a = ring * around + i, b = ring * around + (i + 1) % around;
            figure.triangles.insert(figure.triangles.end(), {a - around, b - around, b, a - around, b, a});
        }
    // The caller strokes this outline next, so it must follow the moved corners as the figure
    // does.
    outline.clear();
    for (const Vec2 share : shares) outline.push_back(view.place(share));
    return figure;
}

}  // namespace

void Shape::drawStroke(Painter& painter, std::span<const Vec2> outline, bool hasSharpCorners) const {
    if (strokeWidth <= 0) return;
    Fill line(strokeColour);
    line.blendMode = fill.blendMode;
    paintStroke(painter, line, outline, {strokeWidth, true, hasSharpCorners});
}

// --- Rect

Rect::Rect(double x, double y, double width, double height, double cornerRadius)
    : cornerRadius(cornerRadius), width_(width), height_(height) {
    this->x = x;
    this->y = y;
}

void Rect::setSize(double width, double height) {
    width_ = width;
    height_ = height;
}

bool Rect::hasMovedCorners() const {
    return std::ranges::any_of(corners, [](Vec2 way) { return way.x != 0 || way.y != 0; });
}

std::array<Vec2, 4> Rect::cornerPlaces() const {
    const std::vector<Vec2> places = cornersOf(anchoredBox(width_, height_));
    return {places[0] + corners[0], places[1] + corners[1], places[2] + corners[2], places[3] + corners[3]};
}

std::vector<Vec2> Rect::roundOutline(Painter& painter, const Bounds& box) const {
    // Larger arcs would overlap: a radius of 15 on a box of 40 by 20 becomes 10.
    const double radius = std::min({cornerRadius, box.width() / 2, box.height() / 2});
    // A quarter of the circle's pieces, rounded up: a radius of 10 pixels has 20, so 5 steps per
    // corner.
    const int steps = (piecesOfCircle(radius / painter.pixel()) + 3) / 4;
    const Vec2 centres[] = {{box.xMin + radius, box.yMin + radius},
                            {box.xMax - radius, box.yMin + radius},
                            {box.xMax - radius, box.yMax - radius},
                            {box.xMin + radius, box.yMax - radius}};
    std::vector<Vec2> points;
    for (int i = 0; i < 4; ++i)
        walkArc(180 + 90 * i, 90, steps, [&](Vec2 way) { points.push_back(centres[i] + way * radius); });
    // When the radius is half a side, one arc ends where the next begins, and that point would
    // come twice.
    return withoutRepeats(points, true, painter.pixel() / 8);
}

void Rect::draw(Painter& painter) {
    const Bounds box = anchoredBox(width_, height_);
    if (box.width() == 0 || box.height() == 0) return;
    if (cornerRadius <= 0 && !hasMovedCorners()) {
        if (isCrisp(painter.frame(), box))
            painter.box(fill, tint, box);
        else
            paintSoftBox(painter, fill, tint, box);
        if (strokeWidth > 0) drawStroke(painter, cornersOf(box), true);
        return;
    }
    std::vector<Vec2> outline = cornerRadius > 0 ? roundOutline(painter, box) : cornersOf(box);
    // cardFigure() rewrites `outline` on the way, so the stroke has to come after it.
    paintSoft(painter, fill, tint,
              hasMovedCorners() ? cardFigure(CardView(cornerPlaces()), outline, box, painter.pixel())
                                : convexFigure(outline, box));
    drawStroke(painter, outline, cornerRadius <= 0);
}

bool Rect::covers(Vec2 point) const {
    if (!hasMovedCorners()) return anchoredBox(width_, height_).contains(point);
    const std::array<Vec2, 4> places = cornerPlaces();
    const auto card = SimplePolygon::make({places.begin(), places.end()});
    return card && card->contains(point);
}

// --- Circle

Circle::Circle(double x, double y, double radius) : radius(radius) {
    this->x = x;
    this->y = y;
}

// setWidth() passes the old height and setHeight() the old width. With a radius of 10, (20, 50)
// gives 25 and (30, 50) gives 15: the width wins when both differ.
void Circle::setSize(double width, double height) {
    // It stays round: the side that was changed counts.
    radius = (width != this->width() ? width : height) / 2;
}

bool Circle::covers(Vec2 point) const {
    return distance(point, anchoredBox(width(), height()).centre()) <= std::abs(radius);
}

void Circle::draw(Painter& painter) {
    const Bounds box = anchoredBox(width(), height());
    if (box.width() == 0) return;
    const int pieces = piecesOfCircle(box.width() / 2 / painter.pixel());
    std::vector<Vec2> outline;
    outline.reserve(pieces + 1);
    walkArc(0, 360, pieces, [&](Vec2 way) { outline.push_back(box.centre() + way * (box.width() / 2)); });
    outline.pop_back();  // the first one again
    paintSoft(painter, fill, tint, convexFigure(outline, box));
    drawStroke(painter, outline, false);
}

// --- Line

Line::Line(std::vector<Vec2> points, double strokeWidth) : points_(std::move(points)) {
    // The first point becomes the origin, and width() and height() read the bounds without
    // checking that there are any.
    if (points_.empty()) throw ProgramError("a line needs points");
    this->strokeWidth = strokeWidth;
    start_ = points_[0];
    x = start_.x;
    y = start_.y;
    // Uses the copy in start_, because the loop turns points_[0] into (0, 0) before it reaches the
    // others.
    for (Vec2& point : points_) point = point - start_;
}

void Line::append(Vec2 point) {
    points_.push_back(point - start_);
}

std::optional<Bounds> Line::localBounds() const {
    // The stroke's width does not count here: a level line has a height of 0.
    Bounds box;
    for (const Vec2 point : points_) box = box.united(point);
    return box;
}

double Line::width() const {
    return localBounds()->width();
}
double Line::height() const {
    return localBounds()->height();
}

void Line::draw(Painter& painter) {
    Fill line(Colour{strokeColour.r * tint.r, strokeColour.g * tint.g, strokeColour.b * tint.b,
                     strokeColour.a * tint.a});
    line.blendMode = fill.blendMode;
    paintStroke(painter, line, points_, {strokeWidth});
}

}  // namespace ruxi
