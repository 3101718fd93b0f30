#pragma once

#include "app/tools/brush_preview.h"
#include "lib/layout/layout_node.h"

namespace ruxi {

// The bubble over the knob of the size slider, with a sample of the brush.
class BrushPreviewLayout : public Group {
  public:
    explicit BrushPreviewLayout(const BaseBrush& brush) : brush_(brush) {}

    // Stands above the knob, and shows the brush as it is now, or another one from now on.
    void update(const DisplayObject& thumb, const BaseBrush* brush = nullptr);

  protected:
    void build() override;

  private:
    const BaseBrush& brush_;
    Ref<BrushPreview> preview_;
};

}  // namespace ruxi
