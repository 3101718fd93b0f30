#pragma once

#include <memory>
#include <vector>

#include "strokes/canvas/record_canvas.h"

namespace ruxi::spare {

struct LayeredCanvasOptions {
    double width = 1536, height = 2048;
    std::shared_ptr<BaseBrush> brush;  // of all layers; without one they take no touches
    int layerCount = 2;
};

// Record canvases on top of each other, layer 1 uppermost. Fingers, record() and undo() go to
// the current layer, and so do all other questions: ask getCurrentLayer().
class RecordPlayerCanvas : public Group {
  public:
    using Options = LayeredCanvasOptions;
    explicit RecordPlayerCanvas(LayeredCanvasOptions options);

    // Of whichever layer is drawn on.
    Signal<> drawBegan;
    Signal<double, double> drawMoved;
    Signal<> drawReleased;

    void setBrush(const std::shared_ptr<BaseBrush>& brush);

    // Counted from 1. A stroke under way ends.
    void setCurrentLayer(int layer);
    int getCurrentLayerIndex() const { return current_; }
    RecordCanvas& getCurrentLayer() const { return *layers_[current_ - 1]; }

    void record() { getCurrentLayer().record(); }
    Undone undo() { return getCurrentLayer().undo(); }
    // One record list for each layer. Commits what is pending in any of them.
    std::vector<RecordList> getRecordData();

  protected:
    void build() override;

  private:
    LayeredCanvasOptions options_;
    std::vector<Ref<RecordCanvas>> layers_;
    int current_ = 1;
};

}  // namespace ruxi::spare
