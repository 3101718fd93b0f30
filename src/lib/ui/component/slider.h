#pragma once

#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"
#include "lib/ui/axis.h"
#include "lib/ui/component/held.h"

namespace ruxi::component {

struct SliderEvent {
    TouchEvent& touch;
    double value = 0;          // 0 at the track's start, 1 at its end
    int level = 0;             // of a slider stick: the step it is nearest to, from 0
    double deltaDistance = 0;  // that the knob moved along the track
    double deltaTime = 0;      // ms
};

struct SliderOptions {
    // Where the knob may go, in its parent's frame: a line, upright or level. Required.
    Bounds region;
    int level = 1;  // of a slider stick: into how many steps the track is cut
    Callback<SliderEvent&> onControl;
};

// A knob that slides along a track, and reports every move.
class Slider : public Held {
  public:
    using Options = SliderOptions;
    Slider(DisplayObject& target, SliderOptions options);

    Signal<SliderEvent&> onControl;

  protected:
    // 0 to 1, by where the knob is.
    double value() const;
    virtual void tell(SliderEvent& event) { onControl.emit(event); }

    const Bounds region_;
    const Direction direction_;

  private:
    void begin(TouchEvent& event) override;
    void move(TouchEvent& event) override;

    Vec2 place_;  // where the finger was last
    double time_ = 0;
};

// The same in steps: it reports when it is nearest to another one, and springs to it
// when it is let go.
class SliderStick : public Slider {
  public:
    SliderStick(DisplayObject& target, SliderOptions options);

    void disable() override;  // stops the spring too

  private:
    void tell(SliderEvent& event) override;
    void end(TouchEvent& event) override;
    int nearestLevel() const;

    int levels_;
    int level_ = 0;  // the last one reported
    TransitionManager transMgr_;
};

}  // namespace ruxi::component
