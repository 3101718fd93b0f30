#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ruxi {

// The pieces of a text between separators, without the empty ones.
std::vector<std::string> splitText(std::string_view text, char separator);

}  // namespace ruxi
