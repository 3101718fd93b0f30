#pragma once

#include <optional>
#include <vector>

#include "engine/display/object.h"
#include "engine/display/transitions.h"

namespace ruxi {

// One transition of a registry; keep it to cancel just this one.
class TransitionRecord : public RefCounted {
  public:
    void cancel();  // without callbacks
    bool isOver() const { return transition_->isOver() && !rest_; }
    const Ref<DisplayObject>& object() const { return rest_ ? rest_->object : transition_->object(); }

  private:
    friend class TransitionManager;
    // What a paused transition starts again with.
    struct Rest {
        Ref<DisplayObject> object;
        TransitionOptions params;
    };
    TransitionRecord(const Ref<DisplayObject>& object, TransitionOptions params) {
        start(object, std::move(params));
    }
    void start(const Ref<DisplayObject>& object, TransitionOptions params);
    void pause();
    void resume();

    Ref<Transition> transition_;
    std::optional<Rest> rest_;
    double timeStarted_ = 0;
};

// The transitions of one owner (a screen, a popup, a level), the `transMgr` that
// all of its transitions are started through: they are paused, resumed and
// cancelled together, and go with the owner. So their callbacks may capture the
// owner's `this`.
//
// What was paused starts again from where the object is, with the time that was
// left; time spent in a delay counts as played, and the delay begins anew.
class TransitionManager {
  public:
    TransitionManager() = default;
    TransitionManager(const TransitionManager&) = delete;
    ~TransitionManager() { cancelAll(); }

    Ref<TransitionRecord> add(const Ref<DisplayObject>& object, TransitionOptions params);
    void cancel(const DisplayObject* object);  // all of one object
    void cancel(const Ref<DisplayObject>& object) { cancel(object.get()); }

    void pauseAll();
    void resumeAll();
    void cancelAll();

  private:
    std::vector<Ref<TransitionRecord>> records_;
};

}  // namespace ruxi
