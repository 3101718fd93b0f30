#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/device/events.h"
#include "engine/display/group.h"

namespace ruxi {

struct AlertOptions {
    std::string title;  // may be empty
    std::string message;
    std::vector<std::string> buttons = {"OK"};  // one or two; some emoji become signs (see signs.h)
    bool isCancellable = true;                  // by Escape
    // Gets the button that was pressed, from 0, or nothing when it was cancelled.
    std::function<void(std::optional<int> button)> onAnswer;
    std::vector<std::string> pictures;  // side by side, above the words
    bool cancelsOutside = false;        // a tap beside the card cancels too
    std::optional<int> greenButton;     // the one that a child may press; unset: the last
    bool comesFirst = false;            // an open alert makes way, and comes back after it
};

// Shows a question above everything else. What lies below goes on, but gets no touches. While one alert is
// open, others wait for their turn. In a window that has changed its shape since the screen began, an alert
// is as large as in one that has not. Removing the returned object closes the alert without an answer. Its
// buttons are named "alert-1" and "alert-2".
Ref<DisplayObject> showAlert(AlertOptions options);

// For the engine: gives a key to the open alert, before anything else hears of it. Returns whether the alert
// took it.
bool sendKeyToAlert(const KeyEvent& event);

}  // namespace ruxi
