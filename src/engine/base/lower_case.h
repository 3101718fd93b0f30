#pragma once

#include <cctype>
#include <string>

namespace ruxi {

// Letters beyond ASCII stay as they are.
inline std::string lowerCase(std::string text) {
    for (char& letter : text) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

}  // namespace ruxi
