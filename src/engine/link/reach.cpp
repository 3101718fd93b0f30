#include "engine/link/reach.h"

#include <algorithm>

namespace ruxi {

std::optional<Reach> readReach(std::string_view name) {
    for (const Reach reach : {Reach::off, Reach::machine, Reach::network})
        if (name == nameOf(reach)) return reach;
    return std::nullopt;
}

const char* nameOf(Reach reach) {
    constexpr const char* names[] = {"off", "machine", "network"};
    return names[static_cast<int>(reach)];
}

bool isLinkName(std::string_view name) {
    constexpr std::size_t longest = 32;
    return !name.empty() && name.size() <= longest && std::ranges::all_of(name, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' ||
               c == '_';
    });
}

}  // namespace ruxi
