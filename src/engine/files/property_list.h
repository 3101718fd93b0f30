#pragma once

#include <string>
#include <string_view>

#include "engine/files/json.h"

// XML property lists with one element on each line, as level and sheet documents are written.

namespace ruxi {

// The first dictionary of a text. This is no XML parser: a line is classified by the tags it contains,
// character references stay as they are, and a text that is cut off gives what was read so far. Nothing
// is an error. A value that cannot be read is null; containers deeper than 64 levels are left out.
Json readPropertyList(std::string_view text);

// Floating-point numbers are written as reals, null as empty data. Texts must fit on one line.
std::string writePropertyList(const Json& dictionary);

// A finite decimal number, with nothing but blanks around it.
std::optional<double> parseNumber(std::string_view text);

}  // namespace ruxi
