#pragma once

#include <compare>
#include <functional>
#include <string>

#include "engine/base/ref.h"

namespace ruxi {

class DisplayObject;

enum class TouchPhase { began, moved, ended, cancelled };

// Names one press from its began to its end. Presses on this screen count up
// from 1 and never repeat in a run; made-up, replayed and remote ones carry a
// text and equal none of them.
struct TouchId {
    long number = 0;
    std::string text;

    auto operator<=>(const TouchId&) const = default;
    bool isMadeUp() const { return !text.empty(); }
};

// One phase of one finger. Listeners may change it for those who come after.
struct TouchEvent {
    TouchPhase phase = TouchPhase::began;
    TouchId id;
    double x = 0, y = 0;              // content coordinates now …
    double xStart = 0, yStart = 0;    // … and at "began"
    double time = 0;                  // engine clock in ms at the moment of the movement
    Ref<DisplayObject> target;        // whose listener is being called
    bool isFocused = false;           // came through the focus of that object, not by place
    bool isFake = false;              // replayed, or made on another device
    bool isFromTouchManager = false;  // a cancel that the engine made up
};

// Answers whether it took the touch.
using TouchListener = std::function<bool(TouchEvent&)>;

struct TouchListenerOptions {
    // The same owner is added to one object once only; also removes by owner.
    const void* owner = nullptr;
    // Takes every phase that reaches it, also of fingers that an object behind
    // it holds by a yielding focus: covers, shields and masks.
    bool isBlocker = false;
};

// Several quick presses at one place.
struct TapEvent {
    int count = 1;
    double x = 0, y = 0;
};

}  // namespace ruxi
