#pragma once

#include <cstdint>

namespace ruxi {

// One step of logic, in ms. There are 60 a second on any display.
inline constexpr double tickTime = 1000.0 / 60;

// Milliseconds since the start: whole ticks added up. Touches, timers,
// transitions, frame events and effects all read this one clock, and tests turn
// it by hand. It stands still while the window is minimised.
double engineTime();
// The same at this very moment, between two ticks, for touches as they arrive.
double momentTime();

// For stamps in files, never to decide what happens next.
struct LocalTime {
    int year = 1970, month = 1, day = 1;  // month and day from 1
    int hour = 0, minute = 0, second = 0;
};
std::int64_t wallTimeMs();  // since 1970
LocalTime localTime(std::int64_t secondsSince1970);
std::int64_t secondsSince1970(const LocalTime& time);

namespace detail {
// For the engine's loop only: the clock is at this tick now.
void setTickCount(std::int64_t ticks);
std::int64_t tickCount();
}  // namespace detail

}  // namespace ruxi
