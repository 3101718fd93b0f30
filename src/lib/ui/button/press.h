#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/display/object.h"
#include "lib/system/timer_manager.h"
#include "lib/ui/button/filter.h"

namespace ruxi {

// What all kinds of buttons have in common.

// The buttons of one kind that are pressed now, by touch.
class HeldButtons {
  public:
    void hold(const TouchId& id, const Filter& filter) { held_.push_back({id, filter}); }
    void drop(const TouchId& id);
    // False once another button won.
    bool isHeld(const TouchId& id) const;
    // A button was released: those that conflict with it lose their press.
    void release(const Filter& winner);

  private:
    struct Held {
        TouchId id;
        Filter filter;
    };
    std::vector<Held> held_;
};

// Makes an object smaller while it is pressed, whatever its own scale.
class PressedLook {
  public:
    PressedLook(DisplayObject& object, double overScale) : overScale(overScale), object_(object) {}

    double overScale;

    // Returns whether that changed anything.
    bool show(bool isPressed);
    bool isShown() const { return isShown_; }

  private:
    DisplayObject& object_;
    Vec2 restScale_, pressedScale_;
    bool isShown_ = false;
};

// Notices within a tick that an object has lost a touch, because somebody took it over or freed it. The
// engine does not tell the object.
class FocusWatch {
  public:
    FocusWatch(const DisplayObject& object, std::function<void(const TouchId&)> onLost)
        : object_(object), onLost_(std::move(onLost)) {}

    void start(const TouchId& id);
    void stop(const TouchId& id);
    bool isEmpty() const { return ids_.empty(); }

  private:
    void check();

    const DisplayObject& object_;
    std::function<void(const TouchId&)> onLost_;
    std::vector<TouchId> ids_;
    TimerManager timerMgr_;
};

// A finger that stays within this width and height about the place where it went down taps.
constexpr Vec2 tapRegion{60, 60};

// Whether a point lies on an object: within its bounds, or within a region of
// this width and height about their centre.
bool isOn(const DisplayObject& object, const std::optional<Vec2>& region, Vec2 point);
// Whether a point is at most half of this width and height away from another.
bool isNear(Vec2 centre, Vec2 region, Vec2 point);

}  // namespace ruxi
