#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace ruxi {

// What is known of the machine and its user. Texts are never empty.

std::string deviceModel();
std::string deviceArchitecture();

// How many MB can still be saved on the disk that holds the documents. The callback runs in a
// later tick; nothing when the system can't tell.
void askFreeStorage(std::function<void(std::optional<double> megabytes)> answer);

// A language as texts are looked up by: lower case with "_" before the region,
// "en", "pt_br"; Chinese by its script, "zh_hans" or "zh_hant".
std::string languageCode();  // the user's, as set at this moment
std::string countryCode();   // "BR"
// The same of a locale such as "pt_BR.UTF-8".
std::string languageCodeOf(std::string_view locale);

}  // namespace ruxi
