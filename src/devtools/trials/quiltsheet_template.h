#pragma once

#include <string>

namespace ruxi::devtools {

// The text of a sheet document that presents a whole image as one sprite, named like the level. `fit` is
// the factor by which the level was shrunk; the sprite's scale undoes it.
std::string captureSheetDocument(const std::string& levelName, const std::string& imageName, double fit,
                                 int width, int height);

}  // namespace ruxi::devtools
