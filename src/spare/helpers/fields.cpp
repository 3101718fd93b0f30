/*
 * Cuts texts into fields and joins pieces again. Each public function builds a list of strings and
 * hands it to one joiner, which puts separators only between pieces.
 */
#include "spare/helpers/fields.h"

#include <span>

#include "lib/system/split.h"

namespace ruxi::spare {

namespace {

std::string joined(std::span<const std::string> pieces, const std::string& separator) {
    std::string text;
    for (std::size_t i = 0; i < pieces.size(); ++i) text += (i == 0 ? "" : separator) + pieces[i];
    return text;
}

}  // namespace

std::string getFields(std::string_view text, char separator, std::size_t first, std::size_t last) {
    std::vector<std::string> fields = splitFields(text, separator);
    // The default `last` is the largest number and fails this test, so `last + 1` cannot overflow.
    // For fields 1 to 2 of four, three are kept here and the next line skips the first.
    if (last < fields.size()) fields.resize(last + 1);
    return first < fields.size() ? joined(std::span(fields).subspan(first), {separator}) : "";
}

std::string setField(std::string_view text, char separator, std::size_t index, std::string_view value) {
    std::vector<std::string> fields = splitFields(text, separator);
    // Setting field 3 of a text with two makes field 2 an empty one.
    if (index >= fields.size()) fields.resize(index + 1);
    fields[index] = value;
    return joined(fields, {separator});
}

std::string concatPairs(const std::map<std::string, std::string>& pairs, const PairsFormat& format) {
    std::vector<std::string> entries;
    for (const auto& [key, value] : pairs) {
        if (format.withKeys)
            entries.push_back(format.withValues ? key + format.between + value : key);
        else if (format.withValues)
            entries.push_back(value);
    }
    return joined(entries, format.separator);
}

}  // namespace ruxi::spare
