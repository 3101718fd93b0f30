#pragma once

#include "lib/system/callback.h"
#include "lib/ui/button/press.h"
#include "lib/ui/component/component.h"

namespace ruxi::component {

struct ManagedButtonOptions {
    double overScale = 0.96;     // of the whole object, while it is pressed
    std::optional<Vec2> region;  // width and height about its centre, in place of its bounds
    Filter filter;
    Callback<TouchEvent&> onPress, onRelease;
    TouchListener onEvent;  // gets what the button does not handle
    // For cells of lists: the button gives the touch up once the finger is out of
    // the region about the place where it went down, 60 by 60 unless given. What
    // scrolls under the button then takes it over.
    bool tap = false;
};

// A button that yields its touch: to covers raised while it is pressed, and, as a tap,
// to the list it lies in. One finger at a time.
class ManagedButton : public Behaviour {
  public:
    using Options = ManagedButtonOptions;
    ManagedButton(DisplayObject& target, ManagedButtonOptions options);

    Signal<TouchEvent&> onPress;
    Signal<TouchEvent&> onRelease;  // released over the button: its action

  private:
    bool touch(TouchEvent& event) override;
    void begin(TouchEvent& event);
    void move(const TouchEvent& event);
    void end(TouchEvent& event);
    bool isInside(const TouchEvent& event) const;
    void letGo();

    std::optional<Vec2> region_;
    Filter filter_;
    TouchListener onEvent_;
    bool isTap_;
    PressedLook look_;
    FocusWatch watch_{target(), [this](const TouchId&) { letGo(); }};
    std::optional<TouchId> eid_;  // of the touch that holds the button
    Vec2 pressPlace_;             // on the screen
    Vec2 pressPoint_;             // the same from the target's origin
};

}  // namespace ruxi::component
