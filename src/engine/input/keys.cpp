#include "engine/input/keys.h"

#include "engine/dialogs/alert.h"

namespace ruxi {

bool sendKey(const KeyEvent& event) {
    if (sendKeyToAlert(event)) return true;
    return keyListeners().any([&](const KeyListener& listener) {
        bool isHandled = false;
        guarded([&] { isHandled = listener(event); });
        return isHandled;
    });
}

}  // namespace ruxi
