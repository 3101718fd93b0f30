#pragma once

#include "lib/ui/component/component.h"

namespace ruxi::component {

// The base of what one finger takes hold of and nothing interrupts: drags, knobs,
// wheels. Further fingers are ignored.
class Held : public Behaviour {
  public:
    bool isFocused() const { return id_.has_value(); }

    void enable() override { listenTo(touchObject()); }
    // Releases the finger without a callback.
    void disable() override;

  protected:
    // What the finger takes hold of, if not the target itself.
    Held(DisplayObject& target, Ref<DisplayObject> touchObject)
        : Behaviour(target), touchObject_(std::move(touchObject)) {}

    virtual bool accepts(const TouchEvent&) { return true; }
    virtual void begin(TouchEvent&) {}
    virtual void move(TouchEvent& event) = 0;
    virtual void end(TouchEvent&) {}  // ended or cancelled; the finger is free already

    bool touch(TouchEvent& event) override;

  private:
    DisplayObject& touchObject() const { return touchObject_ ? *touchObject_ : target(); }
    bool isHolding() const;
    void letGo();

    Ref<DisplayObject> touchObject_;
    std::optional<TouchId> id_;
};

}  // namespace ruxi::component
