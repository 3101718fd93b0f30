#pragma once

#include <optional>
#include <string_view>

#include "engine/geometry/polygon.h"
#include "strokes/canvas/record_canvas.h"
#include "strokes/records/draw_data_reader.h"

namespace ruxi {

struct MultitouchCanvasOptions {
    double width = 1536, height = 2048;
    std::shared_ptr<BaseBrush> brush;  // without one it takes no touches until setBrush()
    int layerIndex = 1;                // 1 or 2, for the stream
    Ref<DrawDataPacker> packer;        // shared by the canvases of a page; without one nothing is written
};

// What one canvas tells its listeners, or several that share them.
struct CanvasSignals {
    Signal<const TouchEvent&, int> onTouch;  // each phase that a canvas took, and its layer
    Signal<> onDraw;                         // once for each dab
    Signal<CanvasStroke&> onDrawRelease;     // a stroke is done, whoever drew it
};

// A canvas for up to 64 fingers at once. Each draws a stroke of its own, with the
// brush as it was when the finger came down; all is written to the packer as it
// happens, and undo takes back one stroke at a time, whatever was drawn across it.
class MultitouchCanvas : public RecordCanvas {
  public:
    using Options = MultitouchCanvasOptions;
    explicit MultitouchCanvas(MultitouchCanvasOptions options);

    CanvasSignals& signals() const { return *signals_; }
    // Gives up its own signals for those of another canvas: their listeners hear both.
    void copyNewCanvas(const MultitouchCanvas& other) { signals_ = other.signals_; }

    int layerIndex() const { return layerIndex_; }
    // For the strokes that begin from now on.
    void setPacker(Ref<DrawDataPacker> packer);
    const Ref<DrawDataPacker>& packer() const { return packer_; }

    std::shared_ptr<StrokeRecord> record() override;
    Undone undo() override;
    // Where a canvas shows several layers: takes back the last stroke of one. With `noDraw` the stroke is
    // only forgotten: its dabs stay, and the stream is not told.
    Undone undoLayer(std::optional<int> layer, bool noDraw = false);

    // Strokes under fingers are cut off at the edge of a rectangle. Place and
    // size are content coordinates at the time of the call.
    void addDrawingRegion(double x, double y, double width, double height);
    // The same for a figure in the canvas's own units.
    void setDrawingRegion(std::optional<SimplePolygon> region) { region_ = std::move(region); }
    // One phase of a finger on another device, whose id carries a text.
    bool touchRemote(const TouchEvent& event, const BaseBrush& brush);
    // The same from a message with a place in the units of the canvas, drawn with
    // its own brush. False when it is invalid.
    bool drawRemoteData(std::string_view text);
    // Ends the strokes of another device. To be called when that has left.
    void endRemoteFingers();
    // The points of the stroke that a finger is drawing, in content coordinates. None while it draws none.
    std::vector<Vec2> strokeUnder(const TouchId& finger) const;

    // Draws a whole stream onto this one canvas. With `isFake` only the strokes
    // are remembered, since a picture of them is there already.
    void drawRecordDataLocally(DrawDataReader& reader, bool isFake = false);

    // The box around all strokes, as they would lie with the canvas at the
    // content's centre. Nothing when there are none.
    std::optional<Bounds> getRecordBound() const;
    // The same where another object (this canvas, unless told) shows them.
    std::optional<Bounds> getRecordBoundWithTransform(const DisplayObject* object = nullptr) const;
    // A container around the strokes, in the canvas's parent. Nothing when there are none.
    Ref<Container> createViewContainer();
    // A second picture of the whole canvas, on top of it.
    Ref<Rect> createTextureView();

  protected:
    bool onCreate(CanvasStroke& stroke) override;
    void onDrawBegan(CanvasStroke& stroke) override;
    void onPoint(CanvasStroke& stroke, Vec2 place, Vec2 local) override;
    void onDraw(const StampBatch& batch) override;
    void onDrawRelease(CanvasStroke& stroke, bool isKept) override;
    void pressFinger(Finger& finger, const BaseBrush& brush) override;
    void moveFinger(Finger& finger, Vec2 place) override;

  private:
    void enterRegion(Finger& finger, Vec2 edge);
    void leaveRegion(Finger& finger, Vec2 edge);

    std::shared_ptr<CanvasSignals> signals_ = std::make_shared<CanvasSignals>();
    int layerIndex_;
    Ref<DrawDataPacker> packer_;
    std::optional<SimplePolygon> region_;
    int remotePieces_ = 0;  // that other devices' strokes were cut into at its edge
};

// An empty clipping container, 32 units wider than a box on each side.
Ref<Container> createContainerAround(Group& parent, const Bounds& box);

}  // namespace ruxi
