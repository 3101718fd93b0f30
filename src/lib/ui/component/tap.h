#pragma once

#include "lib/system/callback.h"
#include "lib/system/timer_manager.h"
#include "lib/ui/button/press.h"
#include "lib/ui/component/component.h"

namespace ruxi::component {

class Tap;

struct TapOptions {
    Vec2 region = tapRegion;
    Callback<Tap&> onTapBegan, onTapEnded, onTapCancelled;
};

// Notices a tap without taking the touch, so that what lies below can scroll with
// it. The finger may move: only when the object leaves its place by more than half
// the region is the tap cancelled.
class Tap : public Behaviour {
  public:
    using Options = TapOptions;
    Tap(DisplayObject& target, TapOptions options);

    Signal<Tap&> onTapBegan, onTapEnded, onTapCancelled;

    void disable() override;

  private:
    // The finger whose tap may still come.
    struct Watched {
        TouchId id;
        Vec2 place;  // of the target when the finger went down
        bool isComplete = false;
    };
    bool touch(TouchEvent& event) override;
    void begin(const TouchId& id);
    void watch();
    void finish(Signal<Tap&>& how);

    Vec2 region_;
    std::optional<Watched> watched_;
    TimerManager timerMgr_;
    Subscription completions_;
};

// Ends the taps under a finger that was lifted. Whoever took the touch over calls this, because the taps
// can't see its end themselves.
void completeTaps(const TouchId& id);

}  // namespace ruxi::component
