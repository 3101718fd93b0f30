#pragma once

#include <map>
#include <string>
#include <string_view>

// Words, fields and lines of a text, as splitFields() cuts them at a blank, a tab or a line end. They
// count from 0.
namespace ruxi::spare {

// The fields `first` to `last`, as far as there are any, joined again.
std::string getFields(std::string_view text, char separator, std::size_t first,
                      std::size_t last = std::string::npos);
// The text with one field replaced. Empty ones are added up to it.
std::string setField(std::string_view text, char separator, std::size_t index, std::string_view value);

struct PairsFormat {
    std::string separator = ", ", between = "=";
    bool withKeys = true, withValues = true;
};
// All entries in one line: "a=1, b=2".
std::string concatPairs(const std::map<std::string, std::string>& pairs, const PairsFormat& format = {});

}  // namespace ruxi::spare
