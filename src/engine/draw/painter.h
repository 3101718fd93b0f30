#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/base/geometry.h"
#include "engine/draw/fill.h"

namespace ruxi {

struct Mask;
struct DrawList;

// A vertex: position in the frame of the object, texture
// coordinate from 0 to 1 over the object, and how much of it is covered (below
// 1 at softened edges).
struct PaintPoint {
    float x = 0, y = 0;
    float u = 0, v = 0;
    float coverage = 1;
};

// Collects what display objects paint, in order, as triangles in the pixels of
// a target. It knows nothing of windows; painting the finished list is the
// renderer's job. Two pictures are the same when their lists are: that is how a
// still screen costs nothing.
class Painter {
  public:
    // `base` leads from content space to the target's pixels.
    Painter(DrawList& list, const Transform& base);
    ~Painter();

    // Everything until pop() is painted in this frame and with this alpha.
    void push(const Transform& frame, double alpha);
    void pop();
    // Everything until popClip() shows only inside a box of the present frame,
    // however that is turned. Clips nest.
    void pushClip(const Bounds& box);
    // The same with the first clip only: for what covers the whole window from inside the screen. Inside a
    // mask nothing changes.
    void pushFirstClip();
    void popClip();
    // Everything until popMask() shows through the mask, in the present frame.
    void pushMask(const Mask& mask);
    void popMask();

    // Side of a pixel in units of the present frame, for softened edges.
    double pixel() const;
    const Transform& frame() const;  // from the present frame to pixels
    double alpha() const;

    // A box covered by a fill.
    void box(const Fill& fill, const Colour& tint, const Bounds& box);
    // Any triangles, by index.
    void triangles(const Fill& fill, const Colour& tint, std::span<const PaintPoint> points,
                   std::span<const std::uint32_t> indices);

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace ruxi
