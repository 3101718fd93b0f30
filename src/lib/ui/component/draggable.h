#pragma once

#include "lib/ui/callback.h"
#include "lib/ui/component/component.h"

namespace ruxi::component {

struct DragEvent {
    TouchEvent& touch;
    double dx = 0, dy = 0;  // since the last event, in the frame of the target's parent
};

struct DraggableOptions {
    Ref<DisplayObject> touch;  // what the finger takes hold of, in place of the target
    std::function<bool(const TouchEvent&)> touchCheck;  // whether a finger may begin
    bool autoMove = true;                               // the target follows the finger
    Callback<DragEvent&> onBegan, onMoved, onEnded, onCancelled;
};

// Lets one finger drag an object; nothing interrupts it.
class Draggable : public Behaviour {
  public:
    using Options = DraggableOptions;
    Draggable(DisplayObject& target, DraggableOptions options)
        : Behaviour(target), options_(std::move(options)) {}

    // Ends a running drag as cancelled.
    void cancel();
    bool isFocus() const { return id_.has_value(); }

    void enable() override { listenTo(touchObject()); }
    void disable() override;

  private:
    bool touch(TouchEvent& event) override;
    bool begin(TouchEvent& event);
    void letGo();
    DisplayObject& touchObject() const { return options_.touch ? *options_.touch : target(); }

    DraggableOptions options_;
    std::optional<TouchId> id_;  // of the finger that drags
    Vec2 place_;                 // where it was last
};

}  // namespace ruxi::component
