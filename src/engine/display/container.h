#pragma once

#include "engine/display/canvas_texture.h"
#include "engine/display/group.h"
#include "engine/display/shape.h"

namespace ruxi {

// A group of fixed size that shows its children only inside its rectangle,
// whose anchor point is the origin. Changing size or anchor moves the rectangle,
// never the children.
class Container : public Group {
  public:
    Container(double x, double y, double width, double height);

    double width() const override { return width_; }
    double height() const override { return height_; }
    void setSize(double width, double height) override;
    std::optional<Bounds> localBounds() const override;
    std::optional<Bounds> boundsThrough(const Transform& transform) const override;
    bool clipsOff(Vec2 point) const override { return !localBounds()->contains(point); }
    const char* kind() const override { return "container"; }

  protected:
    void draw(Painter& painter) override;

  private:
    double width_, height_;
};

// A group of fixed size that is drawn off the screen and shown as one picture,
// so that its alpha, tint, blending and effect apply to the whole. Its origin is
// its centre.
class Snapshot : public Rect {
  public:
    Snapshot(double x, double y, double width, double height);

    // Whether what was painted from the canvas is kept for a full redraw.
    enum class CanvasMode { append, discard };
    CanvasMode canvasMode = CanvasMode::append;

    // What the picture shows after the next invalidate().
    Group& group() { return *group_; }
    // A layer to paint with: what lies in it is painted over the picture by
    // invalidateCanvas().
    Group& canvas() { return *canvas_; }
    void invalidate();
    void invalidateCanvas();
    const Ref<CanvasTexture>& texture() const { return texture_; }

    const char* kind() const override { return "snapshot"; }

  protected:
    void onRemove() override;

  private:
    Ref<Group> group_, canvas_;
    Ref<CanvasTexture> texture_;
};

}  // namespace ruxi
