#pragma once

#include "lib/system/callback.h"
#include "lib/ui/component/component.h"

namespace ruxi::component {

struct TabEvent {
    Ref<DisplayObject> tab;       // the one selected …
    Ref<DisplayObject> previous;  // … and the one before; nothing at first
    bool isFake = false;          // the program selected it, not a finger
};

struct TapControlOptions {
    std::vector<Ref<DisplayObject>> tabs;  // else the children of the target
    Ref<DisplayObject> currentTab;         // else the first
    TouchPhase triggerPhase = TouchPhase::began;
    std::function<bool(const TabEvent&)> onTriggered;  // returns whether the touch is taken
    // Called for each tab that is not selected. The event's `tab` is that tab, not the selected one.
    Callback<const TabEvent&> otherTabsCall;
};

// Several tabs of which one is selected, from the start.
class TapControl : public Behaviour {
  public:
    using Options = TapControlOptions;
    TapControl(DisplayObject& target, TapControlOptions options);

    void selectTab(const Ref<DisplayObject>& tab) { select(tab, true); }
    const Ref<DisplayObject>& getCurrentTab() const { return currentTab_; }
    const Ref<DisplayObject>& getPreviousTab() const { return previousTab_; }

    void enable() override;
    void disable() override;

  private:
    bool touch(TouchEvent& event) override;
    bool select(const Ref<DisplayObject>& tab, bool isFake);

    TapControlOptions options_;
    Ref<DisplayObject> currentTab_, previousTab_;
};

}  // namespace ruxi::component
