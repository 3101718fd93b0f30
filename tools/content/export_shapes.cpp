/*
 * Turns SVG path data and lists of points into the JSON arrays of a scene export. A path is parsed
 * into points with handles, which go out as they are or as a flattened line. Such a line is then
 * triangulated into a filled figure or widened into a textured band. Neighbouring points of a band
 * must differ, since its maths divides by their distance.
 */
#include "export_shapes.h"

#include <algorithm>
#include <sstream>

#include "engine/geometry/curve.h"
#include "engine/geometry/polygon.h"

using nlohmann::ordered_json;
using ruxi::Vec2;

namespace content {

namespace {

constexpr int kCurveSteps = 64;
constexpr double kTolerance = 0.4;  // units that a flattened line may stray
constexpr double kLongestMitre = 2;

Vec2 normalOf(Vec2 from, Vec2 to) {
    return Vec2{from.y - to.y, to.x - from.x} * (1 / ruxi::distance(from, to));
}

}  // namespace

// Letters are spaced out so that each is read as a command. The e of 1e3 is set apart too, so
// exponents are refused.
ExportCurve::ExportCurve(const std::string& path) {
    std::string spaced;
    for (const char c : path)
        spaced += std::isalpha(static_cast<unsigned char>(c)) ? std::string{' ', c, ' '}
                                                              : std::string(1, c == ',' ? ' ' : c);
    std::istringstream in(spaced);
    const auto fault = [&] { return std::runtime_error("the path \"" + path + "\" cannot be read"); };
    const auto next = [&] {
        Vec2 point;
        if (!(in >> point.x >> point.y)) throw fault();
        return point;
    };
    for (char command; in >> command;) {
        // M must come first and only there, so that points_.back() below has a point to return;
        // nothing may follow Z.
        if ((command == 'M') != points_.empty() || isClosed_) throw fault();
        if (command == 'M' || command == 'L') {
            points_.push_back({next()});
        } else if (command == 'C') {
            const Vec2 control1 = next(), control2 = next();
            curveTo(control1, control2, next());
        } else if (command == 'Q') {
            // Raised to a cubic, whose controls lie two thirds of the way to the single one: (0,0)
            // Q (30,30) (60,0) gets (20,20) and (40,20).
            const Vec2 start = points_.back().place, control = next(), end = next();
            curveTo(start + (control - start) * (2.0 / 3), end + (control - end) * (2.0 / 3), end);
        } else if (command == 'Z') {
            isClosed_ = true;
            if (points_.back().place != points_.front().place) points_.push_back({points_.front().place});
        } else {
            throw fault();
        }
    }
    if (points_.size() < 2) throw fault();
}

void ExportCurve::curveTo(Vec2 control1, Vec2 control2, Vec2 end) {
    // Handles are offsets from their own point. A straight line leaves them zero, so flattened()
    // can treat it as a cubic too.
    points_.back().out = control1 - points_.back().place;
    points_.push_back({end, control2 - end});
}

ordered_json ExportCurve::points() const {
    ordered_json list = ordered_json::array();
    for (const Point& point : points_) list.push_back(flatList({point.place, point.in, point.out}));
    return list;
}

std::vector<Vec2> ExportCurve::flattened() const {
    std::vector<Vec2> line{points_.front().place};
    for (std::size_t i = 1; i < points_.size(); ++i) {
        const Point &from = points_[i - 1], &to = points_[i];
        const std::vector<Vec2> fine =
            ruxi::cubicCurve(from.place, from.place + from.out, to.place + to.in, to.place, kCurveSteps);
        // Segments share their ends, and a repeated point would make normalOf() divide by zero.
        for (const Vec2 point : ruxi::simplifyLine(fine, kTolerance))
            if (point != line.back()) line.push_back(point);
    }
    if (isClosed_) line.pop_back();
    return line;
}

ordered_json flatList(const std::vector<Vec2>& points) {
    ordered_json list = ordered_json::array();
    for (const Vec2 point : points)
        for (const double value : {point.x, point.y}) list.push_back(std::round(value * 1000) / 1000);
    return list;
}

ordered_json triangleList(const std::vector<Vec2>& figure, int first) {
    if (!ruxi::SimplePolygon::make(figure))
        throw std::runtime_error("its outline crosses itself or has no area");
    ordered_json list = ordered_json::array();
    for (const std::uint32_t corner : ruxi::triangulate(figure)) list.push_back(corner + first);
    return list;
}

ordered_json groundMesh(const std::vector<Vec2>& figure, Size picture) {
    std::vector<Vec2> uv;
    // The picture repeats from the origin: with a width of 256, x = 640 gives 2.5.
    for (const Vec2 point : figure) uv.push_back({point.x / picture.width, point.y / picture.height});
    return ordered_json::array({flatList(figure), triangleList(figure, 1), flatList(uv)});
}

ordered_json stripMesh(std::vector<Vec2> line, bool isClosed, Size picture) {
    if (isClosed) line.push_back(line.front());
    const int last = static_cast<int>(line.size()) - 1;
    std::vector<double> walked{0};
    for (int i = 1; i <= last; ++i) walked.push_back(walked.back() + ruxi::distance(line[i - 1], line[i]));
    // Round a closed line the picture is stretched a little, so that its ends meet.
    const double copies = walked.back() / picture.width;
    // A ring 1000 long with a picture 300 wide has 3.33 copies, rounded to 3; a very short ring
    // still gets one.
    const double perUnit = (isClosed ? std::max(1.0, std::round(copies)) : copies) / walked.back();
    // Half a pixel inside, or the picture's other edge would show.
    const double inset = 0.5 / picture.height;

    std::vector<Vec2> vertices, uv;
    ordered_json indices = ordered_json::array();
    for (int i = 0; i <= last; ++i) {
        // The segments that end and start at point i. An open end uses its one segment twice; a
        // closed line wraps round, so its first and last points get the same side.
        const int before = i > 0      ? i - 1
                           : isClosed ? last - 1
                                      : 0,
                  after = i < last   ? i
                          : isClosed ? 0
                                     : last - 1;
        const Vec2 mean =
            (normalOf(line[before], line[before + 1]) + normalOf(line[after], line[after + 1])) * 0.5;
        // Dividing by the squared length of the mean makes the mitre: at a right angle that is
        // 0.5, and the side becomes 1.41 times half the height. The floor of 1/4 keeps it within
        // twice.
        const double squared = std::max(ruxi::dot(mean, mean), 1 / (kLongestMitre * kLongestMitre));
        const Vec2 side = mean * (picture.height / 2.0 / squared);
        vertices.insert(vertices.end(), {line[i] - side, line[i] + side});
        uv.insert(uv.end(), {{walked[i] * perUnit, inset}, {walked[i] * perUnit, 1 - inset}});
        if (i < last)
            for (const int corner : {1, 2, 3, 2, 4, 3}) indices.push_back(2 * i + corner);
    }
    return ordered_json::array({flatList(vertices), indices, flatList(uv)});
}

}  // namespace content
