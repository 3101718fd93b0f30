#pragma once

#include <functional>
#include <string>

#include "engine/base/signal.h"

namespace ruxi {

enum class SystemEvent {
    applicationStart,    // the window has its size
    applicationSuspend,  // minimised; no ticks until it is back
    applicationResume,
    applicationExit,
    applicationOpen,  // started again with something to open
};
Signal<SystemEvent>& systemEvents();

// The window has a new size. The numbers of the viewport stay.
Signal<>& resized();

struct KeyEvent {
    std::string keyName;  // "back", "a", "enter" …
    bool isDown = true;
    bool ctrl = false;
    bool command = false;
    bool shift = false;
    bool isRepeat = false;  // the key is held
};
// A listener returns true when it has handled the key.
using KeyListener = std::function<bool(const KeyEvent&)>;
ListenerList<KeyListener>& keyListeners();

// The window's close button was pressed. A listener returns true when it asks first, and the window stays.
using CloseListener = std::function<bool()>;
ListenerList<CloseListener>& closeListeners();

// Events of the program's own, by name, with a text and bytes.
struct ProgramEvent {
    std::string name;
    std::string text;
    std::string bytes;
};
Signal<const ProgramEvent&>& programEvents(const std::string& name);

// Drops all listeners of all events here.
void clearEvents();

}  // namespace ruxi
