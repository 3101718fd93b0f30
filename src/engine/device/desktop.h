#pragma once

#include <string>

#include "engine/base/geometry.h"

// What the desktop around the window does for the program.

namespace ruxi {

// Opens an http, https or mail address in the user's own program; without a window it is
// only logged. Returns false for any other address.
bool openAddress(const std::string& url);

// Without a window the program has a clipboard of its own.
std::string clipboardText();
void setClipboardText(const std::string& text);

// Turn input methods and on-screen keyboards on and off. Input methods show their candidates beside the
// caret, which is given in content coordinates.
void startTextInput(const Bounds& caret);
void stopTextInput();

}  // namespace ruxi
