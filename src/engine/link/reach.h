#pragma once

#include <optional>
#include <string_view>

namespace ruxi {

// From where this copy of the program can be found and called.
enum class Reach {
    off,
    machine,  // loopback only
    network,  // the subnets that this machine is in
};

// "off", "machine" or "network".
std::optional<Reach> readReach(std::string_view name);
const char* nameOf(Reach reach);

// Device ids and groups: 1 to 32 letters, digits, "-" and "_".
bool isLinkName(std::string_view name);

}  // namespace ruxi
