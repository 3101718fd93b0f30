/*
 * Cuts text at a separator; splitText() is splitFields() with the empty pieces erased.
 */
#include "lib/system/split.h"

#include <algorithm>

namespace ruxi {

std::vector<std::string> splitText(std::string_view text, char separator) {
    std::vector<std::string> pieces = splitFields(text, separator);
    std::erase(pieces, "");
    return pieces;
}

std::vector<std::string> splitFields(std::string_view text, char separator) {
    std::vector<std::string> fields;
    if (text.starts_with(separator)) text.remove_prefix(1);
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(separator), text.size());
        fields.emplace_back(text.substr(0, end));
        // The separator goes with the field before it, so "a,b," ends after "b". The last field
        // may have none, and min() keeps the cut within the text.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return fields;
}

}  // namespace ruxi
