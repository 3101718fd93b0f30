/*
 * Turns SVG path data, ovals and transform lists into plain lines of points. Text is read piece by
 * piece, and the shapes are drawn as paths with cairo under the caller's matrix. Cairo then
 * flattens the curves, and the result is copied out as lines in the coordinates of the figure.
 * Nothing is painted; cairo serves only for its geometry. Text that cannot be read ends in a
 * std::runtime_error. Further helpers measure lines and spread points evenly along them.
 */
#include "outline.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <numbers>
#include <stdexcept>

#include "../picture.h"

namespace content {

namespace {

// Reads the numbers and letters of SVG attributes.
class Words {
  public:
    // Keeps a reference to the text and a pointer into it, so the string must outlive the reader
    // and stay unchanged.
    explicit Words(const std::string& text) : text(text), at(text.c_str()) {}

    bool atEnd() { return skip(), !*at; }
    bool atNumber() {
        // Looks only at the first character. A lone sign passes here and is turned down in
        // number(), where strtod moves no further.
        return skip(), *at && std::string_view("+-.0123456789").find(*at) != std::string::npos;
    }
    char letter() { return skip(), *at ? *at++ : '\0'; }
    double number() {
        if (!atNumber()) fail();
        char* end = nullptr;
        // strtod stops where the number ends, so numbers may touch: "10-5" gives 10 and -5, ".5.5"
        // gives .5 twice.
        const double value = std::strtod(at, &end);
        if (end == at) fail();
        at = end;
        return value;
    }
    bool flag() {  // flags of arcs may stand without a blank behind them
        // Takes a single character, as number() would swallow too much: in "0110" the flags are 0
        // and 1, and 10 is left as the next coordinate.
        skip();
        if (*at != '0' && *at != '1') fail();
        return *at++ == '1';
    }
    std::string name() {
        skip();
        std::string word;
        while (std::isalpha(static_cast<unsigned char>(*at))) word += *at++;
        return word;
    }
    [[noreturn]] void fail() const {
        throw std::runtime_error("\"" + text.substr(0, 40) + "\" makes no sense at \"" +
                                 std::string(at).substr(0, 12) + "\"");
    }

  private:
    void skip() {
        while (*at && std::string_view(" ,\t\r\n").find(*at) != std::string::npos) ++at;
    }
    const std::string& text;
    const char* at;
};

// An elliptic arc from where the pen is, by its end, as SVG gives it.
void arcTo(cairo_t* pen, double rx, double ry, double degrees, bool large, bool clockwise, Point end) {
    Point start;
    cairo_get_current_point(pen, &start.x, &start.y);
    rx = std::abs(rx), ry = std::abs(ry);
    // Without a radius there is no ellipse, and with equal ends the division by `way` below would
    // be by zero.
    if (rx == 0 || ry == 0 || (start.x == end.x && start.y == end.y)) return cairo_line_to(pen, end.x, end.y);
    const double turn = degrees * std::numbers::pi / 180, c = std::cos(turn), s = std::sin(turn);
    const double dx = (start.x - end.x) / 2, dy = (start.y - end.y) / 2;
    // Turned back and divided by the radii, the ellipse becomes a circle of radius 1. Seen from
    // the middle between both ends, the start is (x, y) and the end is (-x, -y).
    double x = (c * dx + s * dy) / rx, y = (c * dy - s * dx) / ry;  // half the way, on the unit circle
    const double far = std::hypot(x, y);
    // Radii too small to span the ends grow until they just do; the chord is then a diameter.
    if (far > 1) rx *= far, ry *= far, x /= far, y /= far;
    const double way = x * x + y * y;
    // The centre lies at right angles to the chord, and the two flags choose its side. With radii
    // 10 from (0, 0) to (12, 0), x is -0.6 and `way` 0.36, so the centre is 0.8 away, or 8 in the
    // drawing. The max() catches a `way` that rounding has lifted just above 1.
    const double aside = std::sqrt(std::max(0.0, 1 / way - 1)) * (large == clockwise ? -1 : 1);
    const Point middle{aside * y, -aside * x};
    cairo_matrix_t before;
    // Only the arc needs the stretched matrix. Points already in the path are not moved by later
    // changes of it, and restoring it lets the next command measure in the old units.
    cairo_get_matrix(pen, &before);
    cairo_translate(pen, (start.x + end.x) / 2, (start.y + end.y) / 2);
    cairo_rotate(pen, turn);
    cairo_scale(pen, rx, ry);
    // The angles need no adjusting: cairo_arc raises the second one by full turns until it follows
    // the first, and cairo_arc_negative lowers it. As y points down, growing angles run clockwise.
    const double from = std::atan2(y - middle.y, x - middle.x), to = std::atan2(-y - middle.y, -x - middle.x);
    (clockwise ? cairo_arc : cairo_arc_negative)(pen, middle.x, middle.y, 1, from, to);
    cairo_set_matrix(pen, &before);
}

void drawPath(cairo_t* pen, const std::string& text) {
    Words words(text);
    Point now, start, control;  // `control`: of the last curve, for those that go on smoothly
    char command = 0, last = 0;
    while (!words.atEnd()) {
        // Numbers without a new letter repeat the last command. That is impossible at the
        // beginning and after Z, which takes no numbers.
        if (!words.atNumber())
            command = words.letter();
        else if (!command || command == 'Z' || command == 'z')
            words.fail();
        const bool relative = std::islower(static_cast<unsigned char>(command));
        // Fixed once for the whole command, so all points of a relative curve count from where the
        // curve starts.
        const Point from = relative ? now : Point{};
        const auto point = [&] {
            const double x = words.number();
            return Point{from.x + x, from.y + words.number()};
        };
        const char kind = char(std::toupper(static_cast<unsigned char>(command)));
        const auto mirrored = [&](const char* kinds) {
            // Mirrors the control point about the pen: pen (10, 0) and control (8, 4) give (12,
            // -4). After a command of another kind `control` is out of date, and the pen's place
            // is used instead.
            return last && std::string_view(kinds).find(last) != std::string::npos
                       ? Point{2 * now.x - control.x, 2 * now.y - control.y}
                       : now;
        };
        const auto curve = [&](Point a, Point b, Point end) {
            cairo_curve_to(pen, a.x, a.y, b.x, b.y, end.x, end.y);
            now = end;
        };
        const auto softCurve = [&](Point c, Point end) {  // with one control point
            // Keeps the single control point for a following T, then raises the curve to a cubic
            // one, whose control points lie two thirds of the way to it. From (0, 0) to (6, 0)
            // with (3, 3) they are (2, 2) and (4, 2).
            control = c;
            curve({now.x + (c.x - now.x) * 2 / 3, now.y + (c.y - now.y) * 2 / 3},
                  {end.x + (c.x - end.x) * 2 / 3, end.y + (c.y - end.y) * 2 / 3}, end);
        };
        switch (kind) {
            case 'M':
                now = start = point();
                cairo_move_to(pen, now.x, now.y);
                command = relative ? 'l' : 'L';  // further points are lines
                break;
            case 'L':
                now = point();
                cairo_line_to(pen, now.x, now.y);
                break;
            case 'H':
                now.x = from.x + words.number();
                cairo_line_to(pen, now.x, now.y);
                break;
            case 'V':
                now.y = from.y + words.number();
                cairo_line_to(pen, now.x, now.y);
                break;
            case 'C': {
                // Points are read in statements of their own because C++ leaves the order of
                // evaluating arguments open.
                const Point a = point();
                control = point();
                curve(a, control, point());
                break;
            }
            case 'S': {
                const Point a = mirrored("CS");
                control = point();
                curve(a, control, point());
                break;
            }
            case 'Q': {
                const Point c = point();
                softCurve(c, point());
                break;
            }
            case 'T': {
                const Point c = mirrored("QT");
                softCurve(c, point());
                break;
            }
            case 'A': {
                const double rx = words.number(), ry = words.number(), turn = words.number();
                const bool large = words.flag(), clockwise = words.flag();
                now = point();
                arcTo(pen, rx, ry, turn, large, clockwise, now);
                break;
            }
            case 'Z':
                cairo_close_path(pen);
                // The pen returns to the start of the outline, from where a relative command after
                // Z counts.
                now = start;
                break;
            default:
                words.fail();
        }
        last = kind;
    }
}

std::vector<Line> linesOf(cairo_t* pen) {
    const std::unique_ptr<cairo_path_t, void (*)(cairo_path_t*)> path(cairo_copy_path_flat(pen),
                                                                      cairo_path_destroy);
    std::vector<Line> lines;
    // Each element is a header followed by its points, and its length counts the header too. The
    // flat copy holds moves, lines and closings, but no curves.
    for (int i = 0; i < path->num_data; i += path->data[i].header.length) {
        const cairo_path_data_t* data = &path->data[i];
        if (data->header.type == CAIRO_PATH_CLOSE_PATH) {
            lines.back().closed = true;
            // Repeats the first point so that the closing edge counts in lengthOf() and spaced().
            lines.back().points.push_back(lines.back().points.front());
            continue;
        }
        if (data->header.type == CAIRO_PATH_MOVE_TO) lines.emplace_back();
        lines.back().points.push_back({data[1].point.x, data[1].point.y});
    }
    // Drops lines without extent, among them the lone move that cairo adds after a closed path.
    std::erase_if(lines, [](const Line& line) { return lengthOf(line) == 0; });
    return lines;
}

// Draws with the matrix, so that the flattened lines lie where the figure shows them.
template <class Draw>
std::vector<Line> flattened(const cairo_matrix_t& matrix, const Draw& draw) {
    const Picture sheet(1, 1);
    const Pen pen(sheet);
    // Must be set before drawing, since cairo also splits arcs by it. It applies after the matrix,
    // so enlarged shapes stay just as smooth.
    cairo_set_tolerance(pen, 0.05);
    cairo_set_matrix(pen, &matrix);
    draw(pen);
    // Cairo hands out points in the units of the current matrix. Without this reset it would undo
    // the matrix that the shape was drawn with.
    cairo_identity_matrix(pen);
    return linesOf(pen);
}

}  // namespace

std::vector<Line> readPath(const std::string& text, const cairo_matrix_t& matrix) {
    return flattened(matrix, [&](cairo_t* pen) { drawPath(pen, text); });
}

std::vector<Line> oval(Point middle, double xRadius, double yRadius, const cairo_matrix_t& matrix) {
    return flattened(matrix, [&](cairo_t* pen) {
        cairo_translate(pen, middle.x, middle.y);
        cairo_scale(pen, xRadius, yRadius);
        // One full turn from the top. Neither radius may be 0, as cairo rejects a matrix that
        // cannot be inverted.
        cairo_arc(pen, 0, 0, 1, -std::numbers::pi / 2, 1.5 * std::numbers::pi);
        cairo_close_path(pen);
    });
}

cairo_matrix_t readTransform(const std::string& text) {
    cairo_matrix_t all;
    cairo_matrix_init_identity(&all);
    for (Words words(text); !words.atEnd();) {
        const std::string kind = words.name();
        if (words.letter() != '(') words.fail();
        std::vector<double> v;
        while (words.atNumber()) v.push_back(words.number());
        if (words.letter() != ')' || v.empty()) words.fail();
        cairo_matrix_t one;
        cairo_matrix_init_identity(&one);
        if (kind == "translate") {
            cairo_matrix_translate(&one, v[0], v.size() > 1 ? v[1] : 0);
        } else if (kind == "scale") {
            cairo_matrix_scale(&one, v[0], v.size() > 1 ? v[1] : v[0]);
        } else if (kind == "rotate") {
            const double x = v.size() > 2 ? v[1] : 0, y = v.size() > 2 ? v[2] : 0;
            // Each call puts its step before the earlier ones, so a point is moved by -x, -y
            // first, then rotated, then moved back.
            cairo_matrix_translate(&one, x, y);
            cairo_matrix_rotate(&one, v[0] * std::numbers::pi / 180);
            cairo_matrix_translate(&one, -x, -y);
        } else {
            throw std::runtime_error("\"" + kind + "\": shapes are moved with translate, scale and rotate");
        }
        // The last entry of the list acts first, as in SVG: "translate(10 0) scale(2)" takes (1,
        // 0) to (2, 0) and then to (12, 0). Empty text leaves the identity.
        cairo_matrix_multiply(&all, &one, &all);
    }
    return all;
}

double lengthOf(const Line& line) {
    double length = 0;
    for (size_t i = 1; i < line.points.size(); ++i)
        length +=
            std::hypot(line.points[i].x - line.points[i - 1].x, line.points[i].y - line.points[i - 1].y);
    return length;
}

std::vector<Point> spaced(const std::vector<Point>& points, double step) {
    const double length = lengthOf({points});
    // Adjusts the step so that it fits a whole number of times: length 10 and step 3 give 3 gaps
    // of 3.33. A line shorter than half a step keeps just its ends. `points` must not be empty and
    // `step` must be above 0.
    const int count = std::max(1, int(std::lround(length / step)));
    std::vector<Point> result{points.front()};
    double passed = 0;
    for (size_t i = 1; i < points.size(); ++i) {
        const Point a = points[i - 1], b = points[i];
        const double piece = std::hypot(b.x - a.x, b.y - a.y);
        // The number of points so far is also the index of the next one, and a long piece may take
        // several. Testing `piece` keeps repeated points from dividing by zero. Corners that fall
        // between two steps are cut off.
        for (double next; int(result.size()) < count &&
                          (next = length * double(result.size()) / count) <= passed + piece && piece > 0;) {
            const double share = (next - passed) / piece;
            result.push_back({a.x + (b.x - a.x) * share, a.y + (b.y - a.y) * share});
        }
        passed += piece;
    }
    // Added as it is, not calculated, so the end is exact and closed lines still meet.
    result.push_back(points.back());
    return result;
}

}  // namespace content
