#pragma once

#include <string>
#include <string_view>

namespace ruxi {

// HMAC with SHA-512, as 128 lower-case hex digits.
std::string keyedSha512(std::string_view bytes, std::string_view key);

}  // namespace ruxi
