#pragma once

#include "strokes/canvas/multitouch_canvas.h"

namespace ruxi::spare {

// A streaming canvas for one stroke at a time: a second finger joins the stroke under way.
// Signals, drawing region, undo and bounds are those of the multitouch canvas. Its packer is one of
// packStream(StreamLayout::singleTouch), and unpack() reads the stream.
class UserCanvas : public MultitouchCanvas {
  public:
    explicit UserCanvas(MultitouchCanvasOptions options);

    // Takes back the last stroke of a record, wherever that stands. The stream is not told.
    Undone undoTargetStep(int index);

    // Draws strokes that were recorded on a canvas at the content's centre, as a finger would:
    // they are cut at the region, streamed and recorded. With `isFake` nothing is painted.
    void drawRecordDataLocally(const RecordList& records, bool isFake = false);

  protected:
    bool onCreate(CanvasStroke& stroke) override;
    void pressFinger(Finger& finger, const BaseBrush& brush) override;
    void moveFinger(Finger& finger, Vec2 place) override;

  private:
    void replay(const StrokeStep& step);

    bool isFaking_ = false;
};

}  // namespace ruxi::spare
