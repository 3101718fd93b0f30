/*
 * Keeps engine time as a count of ticks and converts between calendar time and seconds.
 * setTickCount() stores the count along with the real moment it was set, and momentTime() uses
 * that moment to reach in between two ticks. The wall clock functions share no state with the
 * ticks.
 */
#include "engine/time/clock.h"

#include <algorithm>
#include <chrono>
#include <ctime>

namespace ruxi {

namespace {
std::int64_t ticks = 0;
std::chrono::steady_clock::time_point lastTick;
}  // namespace

// From the count, not by adding steps: no error ever piles up.
double engineTime() {
    // 3 ticks are 50 ms.
    return static_cast<double>(ticks) * 1000 / 60;
}

double momentTime() {
    const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - lastTick;
    // Held to one tick, so that a late tick can't let this run ahead of the engine time that
    // follows.
    return engineTime() + std::min(passed.count(), tickTime);
}

std::int64_t wallTimeMs() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

LocalTime localTime(std::int64_t secondsSince1970) {
    const std::time_t time = secondsSince1970;
    std::tm parts{};
    localtime_r(&time, &parts);
    // std::tm counts years from 1900 and months from 0.
    return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec};
}

std::int64_t secondsSince1970(const LocalTime& time) {
    std::tm parts{};
    parts.tm_year = time.year - 1900;
    parts.tm_mon = time.month - 1;
    parts.tm_mday = time.day;
    parts.tm_hour = time.hour;
    parts.tm_min = time.minute;
    parts.tm_sec = time.second;
    // Lets mktime find out whether summer time holds on that date.
    parts.tm_isdst = -1;
    return std::mktime(&parts);
}

void detail::setTickCount(std::int64_t count) {
    ticks = count;
    lastTick = std::chrono::steady_clock::now();
}
std::int64_t detail::tickCount() {
    return ticks;
}

}  // namespace ruxi
