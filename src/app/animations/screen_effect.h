#pragma once

#include <string>
#include <vector>

#include "engine/display/group.h"
#include "lib/scenes/context.h"

namespace ruxi::animations {

// A prank or a celebration over the whole screen, in content coordinates. It is made
// idle; removeSelf() ends all of it at once. Its timers are those of its owner, and
// it is heard while the owner has the sounds of `soundGroup` loaded.
class ScreenEffect : public Group {
  public:
    static constexpr const char* soundGroup = "fruit_machine";

    // Nothing happens while it is started.
    void startPlay();
    // Makes nothing new; what is on the screen lives out its time. The effect may be started again.
    void stopPlay();
    bool isStarted() const { return isStarted_; }

  protected:
    explicit ScreenEffect(Context& owner) : owner_(owner) {}

    virtual void onStart() = 0;
    virtual void onStop() {}

    // A timer that also ends when the effect is removed, so its callback may capture `this`.
    Ref<Timer> addTimer(double delay, TimerCallback callback, int iterations = 1);

  private:
    void onRemove() final;

    Context& owner_;
    std::vector<Ref<Timer>> timers_;
    bool isStarted_ = false;
};

}  // namespace ruxi::animations
