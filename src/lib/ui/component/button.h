#pragma once

#include "lib/system/callback.h"
#include "lib/ui/button/press.h"
#include "lib/ui/component/component.h"

namespace ruxi::component {

struct ButtonOptions {
    double overScale = 0.96;     // of the whole object, while it is pressed
    std::optional<Vec2> region;  // width and height about its centre, in place of its bounds
    Filter filter;
    Callback<TouchEvent&> onPress, onRelease, onEnsure, onCancel;
};

// A plain button: a firm press that nothing interrupts. The finger may leave and
// come back.
class Button : public Behaviour {
  public:
    using Options = ButtonOptions;
    Button(DisplayObject& target, ButtonOptions options);

    Signal<TouchEvent&> onPress;
    Signal<TouchEvent&> onRelease;  // released over the button: its action
    Signal<TouchEvent&> onEnsure;   // released elsewhere, or after another button won
    Signal<TouchEvent&> onCancel;   // the touch was cancelled
    Signal<bool> onViewChange;      // it has begun to look pressed, or stopped

    void setOverScale(double overScale) { look_.overScale = overScale; }

  private:
    bool touch(TouchEvent& event) override;
    void begin(TouchEvent& event);
    void end(TouchEvent& event);
    void lose(const TouchId& id);
    void showPressed(bool isPressed);

    std::optional<Vec2> region_;
    Filter filter_;
    PressedLook look_;
    FocusWatch watch_{target(), [this](const TouchId& id) { lose(id); }};
    bool isFocused_ = false;
};

}  // namespace ruxi::component
