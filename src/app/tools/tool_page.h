#pragma once

#include "app/tools/drawing_sound.h"
#include "engine/display/group.h"
#include "lib/scenes/context.h"
#include "lib/ui/slider.h"
#include "strokes/drawing/drawing_page.h"

namespace ruxi {

// A drawing page as its tools see it. It is the canvas manager's page too: the requests that the
// tools can answer are implemented here, once for all pages.
//
// The page outlives its tools. Its quickSave() is also called whenever a sticker
// was placed, changed or taken away.
class ToolPage : public DrawingPage {
  public:
    virtual Context& context() = 0;  // the screen's tap sound, timers and transitions
    virtual DrawingSound& sound() = 0;
    // Over everything else: for what a finger carries from the tray to the drawing.
    virtual Group& top() = 0;

    Ref<Slider> slider;  // of the brush size; the tray sets it

    double sliderValue() const override;
    void setSliderValue(double value) override;
    void paint(double way) override { sound().paint(way); }
    void stopPaint() override { sound().stopPaint(); }
    Ref<Sticker> newSticker(Group& parent, const std::string& name, const std::string& filename) override;

  protected:
    ~ToolPage() = default;
};

}  // namespace ruxi
