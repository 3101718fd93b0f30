#pragma once

#include <regex>

#include "lib/game/game_context.h"

// Operations on many signals of a hub. A pattern is a regular expression, and reaches every name used so
// far that contains a match.

namespace ruxi::spare {

inline std::vector<std::string> namesMatching(const SignalHub& hub, const std::string& pattern) {
    const std::regex expression(pattern);
    std::vector<std::string> names = hub.names();
    std::erase_if(names, [&](const std::string& name) { return !std::regex_search(name, expression); });
    return names;
}

inline void emit_pattern(const SignalHub& hub, const std::string& pattern, const Values& argument = {}) {
    for (const std::string& name : namesMatching(hub, pattern)) hub.emit(name, argument);
}

// Removes the listeners that were added with this owner.
inline void remove_pattern(SignalHub& hub, const std::string& pattern, const void* owner) {
    for (const std::string& name : namesMatching(hub, pattern)) hub[name].removeOwner(owner);
}

inline void clear_pattern(SignalHub& hub, const std::string& pattern) {
    for (const std::string& name : namesMatching(hub, pattern)) hub[name].clear();
}

}  // namespace ruxi::spare
