#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace ruxi {

// The server that an http or https address names.
struct Origin {
    std::string scheme, host, port;  // lower case; the scheme's own port where none is written

    auto operator<=>(const Origin&) const = default;
    bool isLoopback() const;
    // Nobody on the way can read what is sent there.
    bool isSecure() const { return scheme == "https" || isLoopback(); }
};

// Nothing for other schemes and for what is no address.
std::optional<Origin> originOf(const std::string& url);

// Where a link leads from the page at `base`. Empty when it makes no sense.
std::string resolveAddress(const std::string& base, const std::string& link);

// One value of a form or a query. A line feed becomes CR LF, a blank "+", and every other
// byte but ASCII letters and digits %XX.
std::string encodeFormValue(std::string_view value);

bool hasControlCharacters(std::string_view text);

}  // namespace ruxi
