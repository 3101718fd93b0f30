/*
 * Holds the program's event lists, each made when first asked for and shared by all callers.
 */
#include "engine/device/events.h"

#include <map>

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

ListenerList<CloseListener>& closeListeners() {
    static ListenerList<CloseListener> listeners;
    return listeners;
}

namespace {
std::map<std::string, Signal<const ProgramEvent&>> ownEvents;
}

Signal<const ProgramEvent&>& programEvents(const std::string& name) {
    // An unknown name gets a new signal. Map entries stay in place, so the reference holds while
    // other names are added.
    return ownEvents[name];
}

void clearEvents() {
    systemEvents().clear();
    resized().clear();
    keyListeners().clear();
    closeListeners().clear();
    // Destroys the named signals: references from programEvents() end here.
    ownEvents.clear();
}

}  // namespace ruxi
