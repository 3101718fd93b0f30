#pragma once

#include "app/car/painting/color_picker.h"
#include "devtools/test_base.h"
#include "lib/ui/slider.h"
#include "strokes/canvas/base_canvas.h"

namespace ruxi::devtools {

// A canvas for trying brushes by hand: a column of presets, a size slider, a row of colours, and switches for
// the direction of the dabs.
class BrushPage : public TestBase {
  public:
    const BaseBrush& brush() const { return *brush_; }

  protected:
    struct Setup {
        std::vector<std::string> presets;
        std::string sliderFolder;
        bool scrolls = false;  // the column moves a chosen preset towards the middle of the screen
    };
    BrushPage(std::string title, Setup setup) : TestBase(std::move(title)), setup_(std::move(setup)) {}

  private:
    struct Toggle {
        bool BaseBrush::*flag;
        Ref<Text> label;
    };

    void init(const std::any&) override;
    void addSliderAndColours();
    void addPresets();
    void addToggle(const std::string& label, bool BaseBrush::*flag);
    void choosePreset(DisplayObject& tile);
    void chooseColour();
    void loadPreset(const std::string& module);
    void applySlider();
    void scrollTo(const DisplayObject& tile);
    void showToggles();

    const Setup setup_;
    const std::shared_ptr<BaseBrush> brush_ = std::make_shared<BaseBrush>();
    std::string preset_;  // the chosen one, which a colour brings back after the eraser
    Ref<Slider> slider_;
    Ref<car::ColorPicker> colours_;
    Ref<Group> column_;
    std::vector<Toggle> toggles_;
};

class BrushTest : public BrushPage {
  public:
    BrushTest();
};

class TestCanvasObject : public BrushPage {
  public:
    TestCanvasObject();
};

}  // namespace ruxi::devtools
