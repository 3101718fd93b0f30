/*
 * Plain value types for flat geometry in doubles: points, upright boxes, and transforms that carry
 * both. Angles are given in degrees and turned into radians just before the trigonometry.
 * Transforms chain with `*`, the right one acting first, and inverse() leads back. Boxes are
 * closed, so their edges belong to them, and nothing here checks that a minimum lies below its
 * maximum.
 */
#pragma once

#include <algorithm>
#include <cmath>

namespace ruxi {

inline constexpr double pi = 3.14159265358979323846;

inline double radians(double degrees) {
    return degrees * (pi / 180);
}
inline double degrees(double radians) {
    return radians * (180 / pi);
}

// Rounds halves up, also below 0.
inline double roundHalfUp(double value) {
    // -2.5 becomes -2 and 2.5 becomes 3, where std::round would give -3 and 3.
    return std::floor(value + 0.5);
}

struct Vec2 {
    double x = 0;
    double y = 0;

    Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
    Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
    Vec2 operator*(double factor) const { return {x * factor, y * factor}; }
    bool operator==(const Vec2&) const = default;
    double length() const { return std::hypot(x, y); }
};

inline double dot(Vec2 a, Vec2 b) {
    return a.x * b.x + a.y * b.y;
}
inline double cross(Vec2 a, Vec2 b) {
    return a.x * b.y - a.y * b.x;
}
inline double distance(Vec2 a, Vec2 b) {
    return (b - a).length();
}

// An upright box.
struct Bounds {
    double xMin = 0;
    double yMin = 0;
    double xMax = 0;
    double yMax = 0;

    double width() const { return xMax - xMin; }
    double height() const { return yMax - yMin; }
    Vec2 centre() const { return {(xMin + xMax) / 2, (yMin + yMax) / 2}; }
    bool contains(Vec2 point) const {
        return point.x >= xMin && point.x <= xMax && point.y >= yMin && point.y <= yMax;
    }
    // Touching edges are enough; common() then has a width or height of 0.
    bool meets(const Bounds& other) const {
        return xMin <= other.xMax && other.xMin <= xMax && yMin <= other.yMax && other.yMin <= yMax;
    }
    // A default Bounds is the point (0, 0) and not an empty box, so start from a first real point
    // or the origin is drawn in.
    Bounds united(const Bounds& other) const {
        return {std::min(xMin, other.xMin), std::min(yMin, other.yMin), std::max(xMax, other.xMax),
                std::max(yMax, other.yMax)};
    }
    Bounds united(Vec2 point) const { return united(Bounds{point.x, point.y, point.x, point.y}); }
    // What lies in both. Where they do not meet it has no width or height, or one below 0.
    Bounds common(const Bounds& other) const {
        return {std::max(xMin, other.xMin), std::max(yMin, other.yMin), std::min(xMax, other.xMax),
                std::min(yMax, other.yMax)};
    }
    bool operator==(const Bounds&) const = default;
};

// A flat transform: point = (a x + c y + x0, b x + d y + y0).
struct Transform {
    double a = 1, b = 0, c = 0, d = 1;
    double x0 = 0, y0 = 0;

    // Scales first, then rotates, then moves. With a rotation of 90 and an xScale of 2, (1, 0)
    // goes to about (x, y + 2). Without rotation the zeros are exact and no sine is needed.
    static Transform place(double x, double y, double rotation, double xScale, double yScale) {
        if (rotation == 0) return {xScale, 0, 0, yScale, x, y};
        const double cosine = std::cos(radians(rotation)), sine = std::sin(radians(rotation));
        return {cosine * xScale, sine * xScale, -sine * yScale, cosine * yScale, x, y};
    }

    Vec2 apply(Vec2 point) const { return {a * point.x + c * point.y + x0, b * point.x + d * point.y + y0}; }
    // First `inner`, then this one.
    Transform operator*(const Transform& inner) const {
        // The inner offset is a point to this transform, so it is turned and scaled before the own
        // offset is added.
        const Vec2 origin = apply(Vec2{inner.x0, inner.y0});
        return {a * inner.a + c * inner.b,
                b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,
                b * inner.c + d * inner.d,
                origin.x,
                origin.y};
    }
    double determinant() const { return a * d - b * c; }
    // Where nothing can be inverted (a scale of 0) every point maps to the origin.
    Transform inverse() const {
        const double det = determinant();
        // The second test catches a determinant so small that dividing by it overflows, and NaN.
        if (det == 0 || !std::isfinite(1 / det)) return {0, 0, 0, 0, 0, 0};
        // The offset is undone too: for a scale of 2 and x0 = 10, a is 0.5 and x0 is -5, so 14
        // leads back to 2.
        return {d / det, -b / det, -c / det, a / det, (c * y0 - d * x0) / det, (b * x0 - a * y0) / det};
    }
    // The upright box around a transformed box.
    Bounds apply(const Bounds& box) const {
        // After a rotation any corner can be the outermost, so all four are joined, beginning with
        // a real one.
        const Vec2 first = apply(Vec2{box.xMin, box.yMin});
        return Bounds{first.x, first.y, first.x, first.y}
            .united(apply(Vec2{box.xMax, box.yMin}))
            .united(apply(Vec2{box.xMax, box.yMax}))
            .united(apply(Vec2{box.xMin, box.yMax}));
    }
    bool operator==(const Transform&) const = default;
};

}  // namespace ruxi
