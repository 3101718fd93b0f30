#pragma once

#include <functional>
#include <string>

#include "engine/base/geometry.h"
#include "engine/device/events.h"

namespace ruxi {

// What a person types into. At most one has the keyboard focus; it must give the focus
// up before it is destroyed.
class KeyboardTarget {
  public:
    virtual bool onKey(const KeyEvent& event) = 0;  // returns whether it was handled
    virtual void onText(const std::string& text) = 0;
    // What an input method shows while a word is being composed; empty when that ends.
    virtual void onComposition(const std::string& text) = 0;
    virtual void onFocusLost() = 0;

  protected:
    ~KeyboardTarget() = default;
};

void setKeyboardFocus(KeyboardTarget& target);
void clearKeyboardFocus();
bool hasKeyboardFocus(const KeyboardTarget& target);

// Delivers a key to an open alert, else to the keyboard focus, else to the key listeners.
// Repeats of a held key go to the keyboard focus only. Returns whether it was handled.
bool sendKey(const KeyEvent& event);

// Deliver to the keyboard focus. Return false when there is none.
bool sendText(const std::string& text);
bool sendComposition(const std::string& text);

// The mouse wheel, in notches; positive scrolls towards the end. The listener added last
// is asked first, and returns true when it has scrolled.
using WheelListener = std::function<bool(Vec2 place, double notches)>;
ListenerList<WheelListener>& wheelListeners();
void sendWheel(Vec2 place, double notches);

}  // namespace ruxi
