#pragma once

#include <optional>
#include <vector>

#include "engine/base/signal.h"
#include "engine/display/object.h"
#include "engine/display/touch_event.h"

namespace ruxi {

enum class FocusStrength {
    yielding,  // a blocker in front of the owner gets the phase: canvases, buttons in lists, strips
    firm,      // a blocker raised later does not interrupt: plain buttons, pulled stickers, sliders
};

// Brings every phase of every finger to the object it belongs to: to the one
// that holds the focus of the touch, else front to back to what lies under the
// finger now, until a listener takes it.
class Touches {
  public:
    // From now on the touch goes only to this object, wherever the finger is.
    // Replaces an earlier owner without notice. The engine lets go after the end
    // of the touch, or when the object is removed.
    void setFocus(DisplayObject& object, const TouchId& id, FocusStrength strength = FocusStrength::firm);
    void unsetFocus(const TouchId& id);
    // Whether the touch is free, or this object's already.
    bool canFocus(const TouchId& id, const DisplayObject& object) const;
    Ref<DisplayObject> owner(const TouchId& id) const;
    std::vector<TouchId> touchesOf(const DisplayObject& object) const;
    void clearAllFocus();

    // Tells the owner of this touch that it is cancelled, with a copy of the
    // event, and frees it.
    void cancelTouch(const TouchEvent& event);

    // Delivers a synthetic, replayed or remote phase. Returns whether somebody took it.
    bool deliver(TouchEvent& event);
    // Calls the touch listeners of one object. Returns whether it took the touch.
    bool send(DisplayObject& object, TouchEvent& event);

    // Listeners for the touches that no object took.
    ListenerList<TouchListener>& unhandled() { return unhandled_; }

    // Where fingers come from: the window, the mouse, a played file, a test. A
    // finger is any number of the source's own; time is the engine clock's.
    // One that comes down beside the screen, in a wide window, begins where it crosses the edge.
    void press(long finger, Vec2 place, double time);
    void move(long finger, Vec2 place, double time);
    void release(long finger, Vec2 place, double time);
    void cancel(long finger);
    void cancelAll();
    bool isPressed(long finger) const;
    // Whether the press goes on. Always true for synthetic touches.
    bool isDown(const TouchId& id) const;
    Vec2 placeOf(long finger) const;

    // The fingers that are down, and those of them whose press this object took.
    int getAllTouchCount() const { return static_cast<int>(fingers_.size()); }
    int getTargetTouchCount(const DisplayObject& object) const;

    // While a screen change runs new touches are ignored.
    void setSwallowing(bool isSwallowing) { isSwallowing_ = isSwallowing; }
    // Ignores the fingers that come down in the next milliseconds, until they are lifted: they were not
    // meant for what has just come up under them.
    void holdBackPresses(double milliseconds);
    // What was tapped last goes away. Of a double tap on it the second half is ignored, in place of
    // reaching what lay below.
    void endDoubleTap() { isTapOver_ = true; }
    // Empties the focus table; fingers still down are ignored until they are lifted.
    void silence();

    // What lies under a point, front to back, as far as it has touch listeners.
    std::vector<Ref<DisplayObject>> objectsUnder(Vec2 place);
    bool isBlocker(const DisplayObject& object) const;

    // Called by display objects: by one that loses a listener while it may hold fingers, and by one that goes
    // away.
    void listenerTaken(DisplayObject& object, const TouchListener& listener);
    void forget(const DisplayObject& object);
    void clear();

  private:
    struct Finger {
        long source;
        TouchId id;
        Vec2 start, place;
        bool isSilent = false;
        // Which took the press.
        const DisplayObject* target = nullptr;
        bool hasStrayed = false;  // too far for a tap
        bool isBeside = false;    // came down beside the screen, and is not on it yet
    };
    struct Focus {
        TouchId id;
        Ref<DisplayObject> owner;
        FocusStrength strength;
    };
    struct Tap {
        Vec2 place;
        double time = -1e9;
        int count = 0;
    };

    Finger* finger(long source);
    const Focus* focus(const TouchId& id) const;
    void phase(Finger& finger, TouchPhase phase, Vec2 place, double time);
    bool deliverFocused(const Focus& focus, TouchEvent& event);
    bool deliverByPlace(TouchEvent& event);
    void countTap(const Finger& finger, double time);
    bool followsTap(Vec2 place, double time) const;

    std::vector<Finger> fingers_;
    std::vector<Focus> focus_;
    ListenerList<TouchListener> unhandled_;
    Tap lastTap_;
    long presses_ = 0;
    bool isSwallowing_ = false;
    double heldBackUntil_ = 0;
    bool isTapOver_ = false;
};

Touches& touches();

}  // namespace ruxi
