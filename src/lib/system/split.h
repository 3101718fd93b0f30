#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ruxi {

// The pieces of a text between separators, without the empty ones.
std::vector<std::string> splitText(std::string_view text, char separator);

// The same with the empty ones between two separators: "a,,c" has three fields. A
// separator at the very start or end makes none.
std::vector<std::string> splitFields(std::string_view text, char separator);

}  // namespace ruxi
