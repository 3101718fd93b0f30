#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "engine/base/geometry.h"
#include "picture.h"

namespace content {

// A line of a scene export, read from SVG path data: one M, then L, Q, C and Z with absolute numbers.
class ExportCurve {
  public:
    explicit ExportCurve(const std::string& path);

    bool isClosed() const { return isClosed_; }
    nlohmann::ordered_json points() const;  // [[x, y, in x, in y, out x, out y] …]
    // Close enough to the curve for a ball to roll on. The first point is not repeated at the end.
    std::vector<ruxi::Vec2> flattened() const;

  private:
    struct Point {
        ruxi::Vec2 place, in, out;
    };
    void curveTo(ruxi::Vec2 control1, ruxi::Vec2 control2, ruxi::Vec2 end);

    std::vector<Point> points_;
    bool isClosed_ = false;
};

nlohmann::ordered_json flatList(const std::vector<ruxi::Vec2>& points);
// The triangles of a closed figure, with its corners counted from `first`.
nlohmann::ordered_json triangleList(const std::vector<ruxi::Vec2>& figure, int first);

// Meshes as exports hold them: [vertices, indices from 1, texture coordinates].
// A figure, filled with a picture that repeats.
nlohmann::ordered_json groundMesh(const std::vector<ruxi::Vec2>& figure, Size picture);
// A band along a line, as high as the picture, which repeats along it.
nlohmann::ordered_json stripMesh(std::vector<ruxi::Vec2> line, bool isClosed, Size picture);

}  // namespace content
