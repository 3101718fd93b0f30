#pragma once

#include "engine/display/image.h"
#include "lib/ui/slider_scale_manager.h"
#include "strokes/drawing/calibrate_line.h"
#include "strokes/drawing/sticker.h"

namespace ruxi {

struct OutlineGroupOptions {
    bool noOutline = false;
};

// A sticker that can be resized with a slider. Its coloured rim shows when it is the
// one that the slider is for.
class OutlineGroup : public Sticker, public ScaleTarget {
  public:
    OutlineGroup(std::string name, std::string filename, OutlineGroupOptions options = {})
        : Sticker(std::move(name), std::move(filename)), options_(options) {}

    // -1 takes half of the sticker's own size off, 1 adds 0.6 of it. It stays mirrored
    // if it was.
    void setScaleValue(double value) override;
    double getScaleValue() const override;
    void setOutlineVisible(bool isVisible) override;
    // Shows the ground under the sticker, in a group at the screen's origin.
    void updateCalibrateLine(bool isShown, Group& parent);

  protected:
    void build() override;
    void onRemove() override;

  private:
    void scaleOutline();

    OutlineGroupOptions options_;
    Ref<DisplayObject> view_;
    Ref<Image> selectedOutline_;
    Ref<CalibrateLine> calibrateLine_;
    double initScaleValue_ = 0;  // 0 before it was resized
};

}  // namespace ruxi
