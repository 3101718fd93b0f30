#include "app/connect/mode.h"

#include <array>

#include "lib/scenes/scene_info.h"

namespace ruxi::connect {

namespace {

struct Names {
    const char *prefix, *screen;
};
constexpr std::array<Names, 6> names = {{
    {"dual_draw", scene_info::tutorial_draw.name},
    {"tutorial_draw", scene_info::dual_draw.name},
    {"pingpong_draw", scene_info::pingpong_draw.name},
    {"cooperation_draw", scene_info::cooperation_draw.name},
    {"vs_draw", scene_info::vs_draw.name},
    {"monitor", scene_info::monitor.name},
}};

}  // namespace

std::string prefixOf(Mode mode) {
    return names[static_cast<std::size_t>(mode)].prefix;
}

std::optional<Mode> modeOfPrefix(std::string_view prefix) {
    for (std::size_t i = 0; i < names.size(); ++i)
        if (prefix == names[i].prefix) return static_cast<Mode>(i);
    return std::nullopt;
}

std::string screenOf(Mode mode) {
    return names[static_cast<std::size_t>(mode)].screen;
}

std::string signalOf(Mode mode, std::string_view event) {
    return prefixOf(mode).append("_").append(event);
}

std::optional<std::string> eventOf(Mode mode, std::string_view signal) {
    const std::string start = signalOf(mode, "");
    if (!signal.starts_with(start)) return std::nullopt;
    return std::string(signal.substr(start.size()));
}

}  // namespace ruxi::connect
