#pragma once

#include "engine/display/image.h"
#include "lib/ui/slider_scale_manager.h"
#include "strokes/drawing/sticker.h"

namespace ruxi {

// A sticker that can be resized with a slider. Its coloured rim shows when it is the
// one that the slider is for.
class OutlineGroup : public Sticker, public ScaleTarget {
  public:
    using Sticker::Sticker;

    // -1 takes half of the sticker's own size off, 1 adds 0.6 of it. It stays mirrored
    // if it was.
    void setScaleValue(double value) override;
    double getScaleValue() const override;
    void setOutlineVisible(bool isVisible) override { selectedOutline_->isVisible = isVisible; }

  protected:
    void build() override;

  private:
    void scaleOutline();

    Ref<Image> selectedOutline_;
    double initScaleValue_ = 0;  // 0 before it was resized
};

}  // namespace ruxi
