#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/display/container.h"
#include "strokes/canvas/base_canvas.h"

namespace ruxi {

// Strokes that were committed together.
using StrokeRecord = std::vector<Ref<CanvasStroke>>;

// What undo() took back.
enum class Undone {
    nothing = -1,
    record = 0,       // a record, or the last stroke in one
    stroke = 1,       // a stroke; others are left beside it
    lastPending = 2,  // the last stroke that was in no record yet
};

// A canvas that remembers its strokes, commits them as records, and can take
// them back. One stroke at a time.
class RecordCanvas : public BaseCanvas {
  public:
    explicit RecordCanvas(CanvasOptions options);

    // Commits the strokes since the last time. Nothing when there are none.
    virtual std::shared_ptr<StrokeRecord> record();
    // Takes back the last stroke that is in no record yet, else the last record.
    virtual Undone undo();
    // Takes the last batches of dabs off the surface. The strokes stay in their lists.
    void undoDraw(int count);
    // From now on nothing is taken back. The canvas then keeps its picture, and one stroke for all of a
    // record: it has their bounds.
    void endUndo();
    // Takes back a record, wherever it stands.
    void undoTargetStep(int index);
    int indexOfTargetStep(const std::shared_ptr<StrokeRecord>& record) const;  // -1: not in here

    bool hasUnrecordedSteps() const { return !steps_.empty(); }
    bool hasRecordedSteps(int count) const { return count <= recordCount(); }
    bool isEmpty() const { return steps_.empty() && records_.empty(); }
    int recordCount() const { return static_cast<int>(records_.size()); }
    std::shared_ptr<StrokeRecord> getCurrentRecordSteps() const;
    RecordList getRecordData() const;  // for documents

    // Draws recorded strokes and records them again, after what is there.
    void drawRecordData(const RecordList& records, std::string_view version);

    // Shows only what lies in a rectangle. Returns the container that clips.
    Ref<Container> addDrawingMask(double x, double y, double width, double height);

  protected:
    void onDrawRelease(CanvasStroke& stroke, bool isKept) override;

    std::vector<Ref<CanvasStroke>> steps_;                // in no record yet
    std::vector<std::shared_ptr<StrokeRecord>> records_;  // oldest first, none of them empty

  private:
    void joinRecords();

    Ref<Container> mask_;
};

}  // namespace ruxi
