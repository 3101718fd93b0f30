#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/signal.h"
#include "engine/display/canvas_texture.h"
#include "engine/display/group.h"
#include "engine/display/shape.h"
#include "engine/display/touch_event.h"
#include "strokes/line/brush_stroke.h"
#include "strokes/records/draw_data_pack.h"
#include "strokes/records/stroke_step.h"

namespace ruxi {

// A stroke on a canvas, from its first point until it is undone. Canvases may
// make strokes of their own kind that know more.
class CanvasStroke : public RefCounted {
  public:
    explicit CanvasStroke(const BaseBrush& brush);

    std::unique_ptr<BrushStroke> line;  // until it has ended: a long drawing keeps very many strokes
    StrokeStep step;
    std::vector<std::shared_ptr<const StampBatch>> stamps;  // what it painted, while that can be taken back
    bool isFake = false;  // it paints nothing, since a picture of it is there already

    // For canvases that write a stream.
    std::optional<Bounds> bounds;  // of its points, as they would lie with the canvas at the content's centre
    int layer = 1;
    int fingerId = 0;
    Ref<DrawDataPacker> packer;

    bool hasBegun() const { return !step.points.empty(); }
    bool hasEnded = false;
};

struct CanvasOptions {
    double width = 1536, height = 2048;
    std::shared_ptr<BaseBrush> brush;  // without one it takes no touches until setBrush()
    Ref<CanvasTexture> texture;        // one to draw into; else it makes its own
};

// A surface that fingers paint on. Every stroke is begun, moved and ended through
// the same few operations, whether a finger, a recording or another device draws
// it. All places given are content coordinates; dabs are as large as the brush
// in the canvas's own units. Its origin is its centre.
class BaseCanvas : public Group {
  public:
    using Options = CanvasOptions;
    explicit BaseCanvas(CanvasOptions options);

    // Of fingers on this screen.
    Signal<const TouchEvent&> touched;  // each phase that the canvas took
    Signal<> drawBegan;                 // a finger begins to draw
    Signal<double, double> drawMoved;   // its movement since the last event
    Signal<> drawReleased;              // a finger was lifted, whether it drew or not
    // Of all strokes.
    Signal<> stamped;  // dabs were painted
    Signal<CanvasStroke&> strokeEnded;

    // While it isn't, no stroke begins; those under way go on.
    void setDrawable(bool isDrawable) { isDrawable_ = isDrawable; }
    bool isDrawable() const { return isDrawable_; }
    // The brush that the next strokes take a copy of. Canvases may share one.
    void setBrush(std::shared_ptr<BaseBrush> brush);
    BaseBrush& brush() { return *brush_; }
    void setMode(BrushMode mode) { brush_->setMode(mode); }

    const Ref<CanvasTexture>& texture() const { return texture_; }
    const Ref<Rect>& view() const { return view_; }  // shows the texture
    // What all its dabs have cost so far, see paint_work.h.
    double paintedWork() const { return paintedWork_; }
    // Puts an object onto the surface, its origin at a place, as large and as turned as it is on the
    // screen; one out of the canvas itself keeps its numbers. It is no stroke.
    void paint(const Ref<DisplayObject>& object, Vec2 place);
    // Wipes the surface. What was painted before can't be taken back any more.
    virtual void clear();

    // The touch listener.
    bool touch(TouchEvent& event);
    int getFingerCount() const { return static_cast<int>(fingers_.size()); }
    bool hasLocalFinger() const;  // one on this screen, not on another device
    // Ends every stroke that is under way and lets go of the fingers.
    void endAllFingers();

    // Strokes by program. Nothing when no more fingers can draw.
    Ref<CanvasStroke> beginStroke(const BaseBrush& brush, Vec2 place);
    void moveStroke(CanvasStroke& stroke, Vec2 place);  // a point and the dabs for it
    // A stroke that painted nothing so far leaves one dab at its last point, or no
    // trace at all.
    void endStroke(CanvasStroke& stroke, bool leavesDot = true);
    // For drawing many points in one go: points first, then the dabs for them.
    void addPoint(CanvasStroke& stroke, Vec2 place);
    void drawPoints(CanvasStroke& stroke);
    void drawMeshElement(CanvasStroke& stroke, Vec2 place);  // one dab

    // Scales the canvas; with a negative factor its other children are mirrored,
    // its picture is not.
    void scale(double xFactor, double yFactor);

  protected:
    // How fingers become strokes.
    struct TouchRules {
        bool joinsFingers = true;       // all fingers draw one stroke; else each its own
        bool adoptsMoves = true;        // a finger that comes in from elsewhere draws too
        bool leavesDot = true;          // a tap paints when the finger is lifted …
        bool leavesDotOnCancel = true;  // … or the touch is cancelled
    };
    struct Finger {
        TouchId id;
        Vec2 place;
        Ref<CanvasStroke> stroke;  // nothing for a finger too many
        bool isInside = true;      // of the drawing region
        bool isAdopted = false;    // it came down elsewhere
    };

    void build() override;
    void onRemove() override { endAllFingers(); }

    // From a place to the units of the texture.
    virtual Vec2 toCanvas(Vec2 place) const { return view_->contentToLocal(place); }
    virtual Ref<CanvasStroke> createStroke(const BaseBrush& brush) { return new CanvasStroke(brush); }
    // A stroke is being made. Returns whether there is room for it.
    virtual bool onCreate(CanvasStroke&) { return true; }
    // A stroke has been made. Its first point comes next.
    virtual void onDrawBegan(CanvasStroke&) {}
    virtual void onPoint(CanvasStroke&, Vec2 place, Vec2 local);
    // Dabs that are about to be painted, in the units of the texture.
    virtual void onDraw(const StampBatch&) {}
    // A stroke has ended. One that left no trace is not kept.
    virtual void onDrawRelease(CanvasStroke&, bool /*isKept*/) {}

    virtual void pressFinger(Finger& finger, const BaseBrush& brush);
    virtual void moveFinger(Finger& finger, Vec2 place);
    void releaseFinger(const TouchId& id, Vec2 place, bool leavesDot);
    std::shared_ptr<Finger> finger(const TouchId& id) const;
    std::shared_ptr<Finger> addFinger(const TouchId& id, Vec2 place);
    // Dabs of a stroke.
    void paint(CanvasStroke& stroke, StampBatch stamps);
    // A stroke is made, then started with its first point.
    Ref<CanvasStroke> newStroke(const BaseBrush& brush);
    void startStroke(CanvasStroke& stroke, Vec2 place);
    std::vector<TouchId> fingerIds() const;

    // Takes strokes off the surface, and nothing but their own dabs.
    void erase(const std::vector<Ref<CanvasStroke>>& strokes);

    TouchRules rules_;

  private:
    void listen();

    std::shared_ptr<BaseBrush> brush_;
    double paintedWork_ = 0;
    bool takesTouches_;
    bool isDrawable_ = true;
    Ref<CanvasTexture> texture_;
    Ref<Rect> view_;
    std::vector<std::shared_ptr<Finger>> fingers_;
};

}  // namespace ruxi
