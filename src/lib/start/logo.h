#pragma once

#include <functional>
#include <string>

namespace ruxi {

// The logo on paper, above everything, from the start of the program until the
// first screen is there. Calls `then` after a moment.
void showLogo(std::function<void()> then);

// Lets what lies below appear, and calls `then`: at once when there is no
// logo. Without a `then` it only becomes transparent, and waits for the screen
// that ends it.
void destroyLogo(std::function<void()> then = {});

// The program's name in cut-out letters, for the language of this device.
std::string titlePicture();

}  // namespace ruxi
