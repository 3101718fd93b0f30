#pragma once

#include <map>
#include <memory>

#include "devtools/recorder/course_document.h"
#include "lib/ui/picker_view.h"
#include "strokes/drawing/wheel.h"

namespace ruxi::recorder {

// What the recorder's two canvas managers share: a brush that remembers its size for each preset, an
// outline layer over a colour layer, and wheels. Its origin is its centre.
class DrawingSurface : public Group {
  public:
    const std::shared_ptr<BaseBrush>& brush() const { return brush_; }  // of both layers
    virtual void setBrush(std::shared_ptr<BaseBrush> brush) { brush_ = std::move(brush); }

    // Only the current layer takes touches, and only after setDrawable().
    virtual void setCurrentCanvas(Layer layer) { current_ = layer; }
    virtual void setDrawable(bool isDrawable) = 0;
    Layer getCurrentCanvasType() const { return current_; }
    bool isDrawingOutinle() const { return current_ == outlineLayer && !brush_->isEraserMode(); }

    // A preset that was sized before gets that size again; then the result is where the slider stood.
    std::optional<double> setBrushPreset(const BrushPreset& preset);
    void setBrushSizeScale(double scale, double sliderValue);

    virtual void prepareToDraw();   // hides the wheels
    virtual void prepareToWheel();  // shows them, and nothing can be drawn
    WheelRack& wheels() { return *rack_; }
    // From now on this picker drags the placed wheels, whichever did before.
    void replcaeWheelsTouchListener(PickerView& picker);
    Bounds getBounds() const { return bkg_->contentBounds(); }
    Bounds getMaxBounds() const;  // for wheels

    Group& body() const { return *body_; }  // holds the canvases
    Group& car() const { return *car_; }    // holds the body and the wheels

  protected:
    explicit DrawingSurface(Vec2 size) : size_(size) {}
    void build() override;
    Vec2 size() const { return size_; }
    // The `info` of a document, as far as both managers write it.
    Json infoOf(const DisplayObject& canvas, const std::array<RecordList, 2>& data) const;

  private:
    struct PresetSize {
        double size, sliderValue;
    };
    void showWheels(bool isShown);

    Vec2 size_;
    std::shared_ptr<BaseBrush> brush_ = std::make_shared<BaseBrush>();
    Layer current_ = outlineLayer;
    std::map<std::string, PresetSize> brushPresetDict_;
    Ref<Rect> bkg_;
    Ref<Group> car_, body_;
    std::optional<WheelRack> rack_;
};

}  // namespace ruxi::recorder
