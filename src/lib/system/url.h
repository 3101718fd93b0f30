#pragma once

#include <string>
#include <string_view>

namespace ruxi {

// For a value in a query or a form: a blank becomes "+", and every other byte but ASCII
// letters, digits, "." and "-" becomes "%" and two hex digits.
std::string urlEncode(std::string_view text);
// Turns those escapes back into bytes. A "+" stays, and so does a broken escape.
std::string urlDecode(std::string_view text);

}  // namespace ruxi
