#pragma once

#include <cairo.h>

#include <string>
#include <vector>

namespace content {

struct Point {
    double x = 0, y = 0;
};

// One line of a drawing, as straight pieces shorter than the eye sees.
struct Line {
    std::vector<Point> points;
    bool closed = false;
};

// The lines of an SVG path (its attribute "d"), moved by a matrix. Throws std::runtime_error where
// the path is invalid.
std::vector<Line> readPath(const std::string& text, const cairo_matrix_t& matrix);
// An oval as a hand draws it: from the top, clockwise.
std::vector<Line> oval(Point middle, double xRadius, double yRadius, const cairo_matrix_t& matrix);

// The matrix of an SVG attribute "transform".
cairo_matrix_t readTransform(const std::string& text);

double lengthOf(const Line& line);
// Points at equal distances of about `step`, both ends included.
std::vector<Point> spaced(const std::vector<Point>& points, double step);

}  // namespace content
