#pragma once

#include "engine/display/image.h"
#include "lib/system/callback.h"
#include "lib/ui/axis.h"

namespace ruxi {

class Slider;

struct SliderOptions {
    std::string top, bottom;  // pictures of the knob and the track
    bool isHorizontal = false;
    Vec2 touchRange{60, 80};  // by how much the knob's touch area is wider and higher than its picture
    Callback<Slider&> onPress, onMove, onRelease;
};

// A knob on a track: upright from 0 at the top to 1 at the bottom, or level from
// left to right. A press on the track takes the knob there. A new one stands in the
// middle and holds 0 until it is set.
class Slider : public Group {
  public:
    using Options = SliderOptions;
    explicit Slider(SliderOptions options) : options_(std::move(options)) {}

    Signal<Slider&> onPress, onMove, onRelease;
    Ref<Group> top;  // the knob

    double value() const { return value_; }
    // Whether the program set the value last, and no finger.
    bool isFake() const { return isFake_; }
    // Also emits onMove.
    void setSliderValue(double value);
    void setSliderTopFill(Fill fill) { knob_->fill = std::move(fill); }
    void setSliderTopColor(const Colour& colour) { knob_->setFillColor(colour); }

  protected:
    void build() override;

  private:
    bool fetchKnob(TouchEvent& event);
    void follow(double way);
    void moveKnob(double place);
    // The knob's travel: its middle moves half of this to either side of the track's.
    double travel() const;
    Direction direction() const {
        return options_.isHorizontal ? Direction::horizontal : Direction::vertical;
    }

    SliderOptions options_;
    Ref<Image> track_, knob_;
    double value_ = 0;
    bool isFake_ = false;
    bool isFirstMove_ = true;  // since the press
};

}  // namespace ruxi
