#pragma once

#include <string>
#include <string_view>

namespace ruxi {

// What is known of the machine and its user. Texts are never empty.

std::string deviceModel();
std::string deviceArchitecture();

// A language as texts are looked up by: lower case with "_" before the region,
// "en", "pt_br"; Chinese by its script, "zh_hans" or "zh_hant".
std::string languageCode();  // the user's, as set at this moment
std::string countryCode();   // "BR"
// The same of a locale such as "pt_BR.UTF-8".
std::string languageCodeOf(std::string_view locale);

}  // namespace ruxi
