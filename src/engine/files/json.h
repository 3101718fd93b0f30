#pragma once

#include <cstddef>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <string_view>

namespace ruxi {

// A JSON value. Objects keep the order of their keys, so that a document can be
// read, changed and written without touching what the program does not know.
// They are searched from the front: turn big tables into maps once read.
using Json = nlohmann::ordered_json;

struct JsonResult {
    std::optional<Json> value;  // nothing when the text is no JSON
    std::size_t end = 0;        // just after the value, or where it broke
    std::string message;        // what was wrong

    explicit operator bool() const { return value.has_value(); }
};

// Reads the value at the start of a text. After an object or a list anything may
// follow; a bare number or text must stand alone. More than 64 levels, broken
// UTF-8 and numbers too large for a double are errors.
JsonResult decodeJson(std::string_view text);

// The value as text without blanks. Whole numbers are written without a fraction,
// all others as the shortest text that reads back the same. A number that is not
// finite, a text that is not UTF-8 and more than 64 levels throw a ProgramError.
std::string encodeJson(const Json& value);

// The same values as bytes. Byte strings are read as texts.
std::optional<Json> decodeMessagePack(std::string_view bytes);
std::string encodeMessagePack(const Json& value);

}  // namespace ruxi
