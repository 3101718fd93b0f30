#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace ruxi::pack {

// A PNG file with a palette of up to 256 colours in place of this one. Crayon grain hardly compresses, but
// has few hues. Clear pixels stay clear and opaque ones opaque. Nothing when the difference could be seen,
// when the file would not get smaller, or when it is no picture.
std::optional<std::string> withPalette(std::string_view png);

}  // namespace ruxi::pack
