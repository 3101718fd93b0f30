#pragma once

#include "lib/system/transition_manager.h"

namespace ruxi {

// Shows and hides one object by turns: each way runs only after the other has,
// so a repeated call starts nothing. The first may go either way. Most last 300 ms.
class ObjectTrans {
  public:
    ObjectTrans(Ref<DisplayObject> object, TransitionManager& transMgr)
        : object_(std::move(object)), transMgr_(transMgr) {}

    // Both end what else moves the object, and answer whether they ran.
    bool in(TransitionOptions params) { return turn(State::in, std::move(params)); }
    bool out(TransitionOptions params) { return turn(State::out, std::move(params)); }

  private:
    enum class State { unknown, in, out };
    bool turn(State state, TransitionOptions params) {
        if (state_ == state) return false;
        state_ = state;
        transMgr_.cancel(object_);
        transMgr_.add(object_, std::move(params));
        return true;
    }

    Ref<DisplayObject> object_;
    TransitionManager& transMgr_;
    State state_ = State::unknown;
};

}  // namespace ruxi
