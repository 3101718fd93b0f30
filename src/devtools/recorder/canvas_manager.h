#pragma once

#include "devtools/recorder/drawing_surface.h"
#include "strokes/canvas/record_canvas.h"

namespace ruxi::recorder {

using Record = std::shared_ptr<StrokeRecord>;

// The sheet of the recorder: a record canvas for each layer.
class CanvasManager : public DrawingSurface {
  public:
    explicit CanvasManager(Vec2 size) : DrawingSurface(size) {}

    void setBrush(std::shared_ptr<BaseBrush> brush) override;
    void setDrawable(bool isDrawable) override;
    RecordCanvas& getTargetCanvas(Layer layer) const { return *canvasList_[layer]; }
    RecordCanvas& getCurrentCanvas() const { return getTargetCanvas(getCurrentCanvasType()); }

    // Draws a saved layer. Returns what each of its records has become, nothing for one that left no trace.
    std::vector<Record> restore(Layer layer, const RecordList& records, std::string_view version);
    // The `info` of the course document. Strokes that are in no record yet are committed.
    Json toData(const std::vector<BoneEntry>& partsData);

  protected:
    void build() override;

  private:
    std::array<Ref<RecordCanvas>, 2> canvasList_;
};

}  // namespace ruxi::recorder
