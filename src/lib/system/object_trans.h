#pragma once

#include "lib/system/transition_manager.h"

namespace ruxi {

// What a TransitionOptions says, as far as showing and hiding need it.
struct ObjectTransOptions {
    double time = 300;  // ms
    double delay = 0;
    Easing transition = Easing::linear;
    std::optional<double> x, y, rotation, xScale, yScale, alpha;
    bool delta = false;
    TransitionCallback onStart, onComplete;
};

// Shows and hides one object by turns: each direction runs only after the other has,
// so a repeated call starts nothing. The first may go in either direction.
class ObjectTrans {
  public:
    ObjectTrans(Ref<DisplayObject> object, TransitionManager& transMgr)
        : object_(std::move(object)), transMgr_(transMgr) {}

    // Both cancel the object's other transitions, and return whether they ran.
    bool in(ObjectTransOptions params) { return turn(State::in, std::move(params)); }
    bool out(ObjectTransOptions params) { return turn(State::out, std::move(params)); }

  private:
    enum class State { unknown, in, out };
    bool turn(State state, ObjectTransOptions params) {
        if (state_ == state) return false;
        state_ = state;
        transMgr_.cancel(object_);
        transMgr_.add(object_, {.time = params.time,
                                .delay = params.delay,
                                .transition = params.transition,
                                .x = params.x,
                                .y = params.y,
                                .rotation = params.rotation,
                                .xScale = params.xScale,
                                .yScale = params.yScale,
                                .alpha = params.alpha,
                                .delta = params.delta,
                                .onStart = std::move(params.onStart),
                                .onComplete = std::move(params.onComplete)});
        return true;
    }

    Ref<DisplayObject> object_;
    TransitionManager& transMgr_;
    State state_ = State::unknown;
};

}  // namespace ruxi
