#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/draw/painter.h"

namespace ruxi {

// Side of a pixel as seen across an edge of this direction, in units of the
// frame.
double pixelAcross(const Transform& frame, Vec2 edge);

// Leaves out each point that is no further than `least` from the one before. Where two points of a figure
// nearly meet, its soft edge would fold.
std::vector<Vec2> withoutRepeats(std::span<const Vec2> points, bool isClosed, double least = 1e-9);

// Paints a box whose edges fade over one pixel. What is thinner than a pixel
// pales.
void paintSoftBox(Painter& painter, const Fill& fill, const Colour& tint, const Bounds& box);

// A figure in the frame of its object. The first `ring` points are its outline,
// in either direction.
struct Figure {
    std::vector<PaintPoint> points;
    std::size_t ring = 0;
    std::vector<std::uint32_t> triangles;
};

// Paints a figure whose outline fades over one pixel.
void paintSoft(Painter& painter, const Fill& fill, const Colour& tint, Figure figure);

struct Stroke {
    double width = 1;
    bool isClosed = false;
    bool hasSharpCorners = false;  // as far as they are not too pointed; else round
};

// Paints a line through points, with round ends.
void paintStroke(Painter& painter, const Fill& fill, std::span<const Vec2> points, const Stroke& stroke);

// How many straight pieces make a full circle of this radius in pixels look
// round.
int piecesOfCircle(double radius);

}  // namespace ruxi
