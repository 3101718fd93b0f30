/*
 * Stores any accepted function as one that takes the event, wrapping a function without parameters
 * in a lambda that drops it.
 */
#pragma once

#include <concepts>
#include <functional>
#include <type_traits>
#include <utility>

#include "engine/base/signal.h"

namespace ruxi {

// An optional callback. Takes `[] { … }` as well as
// `[](Event event) { … }`. An empty one does nothing when called.
template <class... Event>
class Callback {
  public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template <class F>
    requires(!std::same_as<std::remove_cvref_t<F>, Callback>) Callback(F function) {
        // Whatever can take the event gets it. Otherwise an empty function has to be caught before
        // the wrapping: the lambda around it would count as set, and throw when called.
        if constexpr (std::invocable<F&, Event...>)
            function_ = std::move(function);
        else if (std::function<void()> plain = std::move(function))
            function_ = [plain = std::move(plain)](Event...) { plain(); };
    }

    explicit operator bool() const { return static_cast<bool>(function_); }
    void operator()(Event... event) const {
        if (function_) function_(event...);
    }
    void listenTo(Signal<Event...>& signal) const {
        if (function_) signal.add(function_);
    }

  private:
    std::function<void(Event...)> function_;
};

}  // namespace ruxi
