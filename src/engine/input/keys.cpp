#include "engine/input/keys.h"

#include <utility>
#include <vector>

#include "engine/dialogs/alert.h"

namespace ruxi {

namespace {

KeyboardTarget* focus = nullptr;

template <class Listener, class... Args>
bool ask(const Listener& listener, const Args&... args) {
    bool isHandled = false;
    guarded([&] { isHandled = listener(args...); });
    return isHandled;
}

}  // namespace

void setKeyboardFocus(KeyboardTarget& target) {
    if (focus == &target) return;
    clearKeyboardFocus();
    focus = &target;
}

void clearKeyboardFocus() {
    if (KeyboardTarget* const former = std::exchange(focus, nullptr)) guarded([&] { former->onFocusLost(); });
}

bool hasKeyboardFocus(const KeyboardTarget& target) {
    return focus == &target;
}

bool sendKey(const KeyEvent& event) {
    if (!event.isRepeat && sendKeyToAlert(event)) return true;
    if (focus && ask([&] { return focus->onKey(event); })) return true;
    if (event.isRepeat) return false;
    return keyListeners().any([&](const KeyListener& listener) { return ask(listener, event); });
}

bool sendText(const std::string& text) {
    return focus && guarded([&] { focus->onText(text); });
}

bool sendComposition(const std::string& text) {
    return focus && guarded([&] { focus->onComposition(text); });
}

ListenerList<WheelListener>& wheelListeners() {
    static ListenerList<WheelListener> listeners;
    return listeners;
}

void sendWheel(Vec2 place, double notches) {
    std::vector<WheelListener> listeners;
    wheelListeners().any([&](const WheelListener& listener) {
        listeners.push_back(listener);
        return false;
    });
    for (auto listener = listeners.rbegin(); listener != listeners.rend(); ++listener)
        if (ask(*listener, place, notches)) return;
}

}  // namespace ruxi
