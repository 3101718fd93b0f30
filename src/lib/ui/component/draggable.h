#pragma once

#include "lib/system/callback.h"
#include "lib/ui/component/held.h"

namespace ruxi::component {

struct DragEvent {
    TouchEvent& touch;
    DisplayObject& target;
    double dx = 0, dy = 0;  // since the last event, in the frame of the target's parent
};

struct DraggableOptions {
    Ref<DisplayObject> touch;  // what the finger takes hold of, in place of the target
    std::function<bool(const TouchEvent&)> touchCheck;  // whether a finger may begin
    bool autoMove = true;                               // the target follows the finger
    Callback<DragEvent&> onBegan, onMoved, onEnded, onCancelled;
};

// Lets a finger drag an object.
class Draggable : public Held {
  public:
    using Options = DraggableOptions;
    Draggable(DisplayObject& target, DraggableOptions options)
        : Held(target, options.touch), options_(std::move(options)) {}

    // Ends a running drag as cancelled.
    void cancel();
    // Another object can be dragged the same way. The callbacks hear its events with it as the target.
    void shareWith(DisplayObject& other) const { component::add<Draggable>(other, options_); }

  private:
    bool accepts(const TouchEvent& event) override {
        return !options_.touchCheck || options_.touchCheck(event);
    }
    void begin(TouchEvent& event) override;
    void move(TouchEvent& event) override;
    void end(TouchEvent& event) override;

    DraggableOptions options_;
    Vec2 place_;  // where the finger was last
};

}  // namespace ruxi::component
