#include "engine/app/events.h"

#include <map>

#include "engine/dialogs/alert.h"

namespace ruxi {

Signal<SystemEvent>& systemEvents() {
    static Signal<SystemEvent> signal;
    return signal;
}

Signal<>& resized() {
    static Signal<> signal;
    return signal;
}

ListenerList<KeyListener>& keyListeners() {
    static ListenerList<KeyListener> listeners;
    return listeners;
}

bool sendKey(const KeyEvent& event) {
    if (sendKeyToAlert(event)) return true;
    return keyListeners().any([&](const KeyListener& listener) {
        bool isHandled = false;
        guarded([&] { isHandled = listener(event); });
        return isHandled;
    });
}

namespace {
std::map<std::string, Signal<const ProgramEvent&>> ownEvents;
}

Signal<const ProgramEvent&>& programEvents(const std::string& name) {
    return ownEvents[name];
}

void clearEvents() {
    systemEvents().clear();
    resized().clear();
    keyListeners().clear();
    ownEvents.clear();
}

}  // namespace ruxi
