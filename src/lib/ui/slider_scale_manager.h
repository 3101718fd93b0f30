#pragma once

#include <utility>

#include "lib/system/transition_manager.h"
#include "lib/ui/slider.h"

namespace ruxi {

// What a thing on a drawing offers so that a slider can set its size. Implemented by
// display objects.
class ScaleTarget {
  public:
    // From -1, the smallest it may be, over 0, as large as it was at first, to 1.
    virtual void setScaleValue(double value) = 0;
    virtual double getScaleValue() const = 0;
    // For a target whose getScaleValue() ends short of -1 and 1: how far it goes below and above 0.
    virtual std::pair<double, double> getScaleRange() const { return {1, 1}; }
    virtual void setOutlineVisible(bool isVisible) = 0;
    // Wheels come in steps, and stay on the ground.
    virtual bool isWheel() const { return false; }

  protected:
    ~ScaleTarget() = default;
};

// Uses a slider to resize what is selected on a drawing. It fades in when something
// is selected, and out when that is let go.
class SliderScaleManager {
  public:
    // `checkBounds` brings a thing back inside the drawing once it has its size.
    SliderScaleManager(TransitionManager& transMgr, Ref<Slider> slider,
                       Callback<DisplayObject&> checkBounds = {});
    SliderScaleManager(const SliderScaleManager&) = delete;

    // Nothing happens for what is no scale target.
    void setCurrentScaleTarget(const Ref<DisplayObject>& object);
    // Hiding it also lets go of what is selected.
    void makeScaleSliderVisible(bool isVisible);
    // The slider is needed for something else now.
    void prepareToDraw();
    void prepareToFrame() { prepareToDraw(); }
    void prepareToSave() { makeScaleSliderVisible(false); }
    // The slider resizes again, beginning with the topmost sticker or wheel, if there is one.
    // For stickers it shows at once, for wheels only with one of them.
    void prepareToAttach(const Ref<DisplayObject>& topActiveObject);
    void prepareToWheel(const Ref<DisplayObject>& topActiveObject);

  private:
    bool hasTarget() const { return object_ && object_->isOnDisplay(); }
    void resize();
    void resizeWheel(double value);

    TransitionManager& transMgr_;
    Ref<Slider> slider_;
    Callback<DisplayObject&> checkBounds_;
    Ref<DisplayObject> object_;      // what is selected …
    ScaleTarget* target_ = nullptr;  // … the same
    Subscription moves_, releases_;
};

}  // namespace ruxi
