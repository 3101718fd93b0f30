#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/app/facts.h"

namespace ruxi {

// One text in several languages, by language code. There is always a "default".
using Translations = std::map<std::string, std::string>;

// The text for a language: of its region, else of the language alone, else of
// another region where it is spoken, else the default.
std::string translated(const Translations& texts, const std::string& language = languageCode());

// The question before the program ends: "content", "no", "yes".
std::string alertText(const std::string& key);

// What two-device play says, by section ("common", "vs_draw" …) and key. Keys
// that begin with "speech_" are spoken, "toast_" ones shown for a moment. Empty
// when the section has no such text.
std::string connectText(const std::string& section, const std::string& key);
// The pictures that two players send to each other.
std::vector<std::string> connectEmojis();

}  // namespace ruxi
