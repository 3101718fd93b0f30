#pragma once

#include <map>
#include <regex>
#include <string>
#include <vector>

#include "engine/base/signal.h"

namespace ruxi::spare {

// Signals by name, for names that are only known at run time: `hub["door_open"].add(…)`. A pattern
// is a regular expression, and reaches every name used so far that contains a match.
template <class... Args>
class SignalHub {
  public:
    Signal<Args...>& operator[](const std::string& name) { return signals_[name]; }

    void emit_pattern(const std::string& pattern, Args... args) {
        for (const Signal<Args...>* signal : matching(pattern)) signal->emit(args...);
    }
    // Removes the listeners that were added with this owner.
    void remove_pattern(const std::string& pattern, const void* owner) {
        for (Signal<Args...>* signal : matching(pattern)) signal->removeOwner(owner);
    }
    void clear_pattern(const std::string& pattern) {
        for (Signal<Args...>* signal : matching(pattern)) signal->clear();
    }

  private:
    // Collected first, since a listener may use new names.
    std::vector<Signal<Args...>*> matching(const std::string& pattern) {
        const std::regex expression(pattern);
        std::vector<Signal<Args...>*> found;
        for (auto& [name, signal] : signals_)
            if (std::regex_search(name, expression)) found.push_back(&signal);
        return found;
    }

    std::map<std::string, Signal<Args...>> signals_;
};

}  // namespace ruxi::spare
