#pragma once

#include <time.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <vector>

namespace ruxi {

// How long a piece of work takes, in ms.
inline double milliseconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// What this process has used of all cores so far, or whatever else the clock belongs to, in ms.
inline double processorTime(clockid_t clock = CLOCK_PROCESS_CPUTIME_ID) {
    timespec time{};
    clock_gettime(clock, &time);
    return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
}

inline double median(std::vector<double> values) {
    const auto middle = values.begin() + values.size() / 2;
    std::nth_element(values.begin(), middle, values.end());
    return *middle;
}

// Times of two pieces of work, in ms: the middle of all rounds.
struct Pair {
    double measured, against;
};

// The two take turns, so that a busy machine slows both.
inline Pair takeTurns(int rounds, const std::function<void()>& measured,
                      const std::function<void()>& against) {
    std::vector<double> first, second;
    for (int i = 0; i < rounds; ++i) {
        first.push_back(milliseconds(measured));
        second.push_back(milliseconds(against));
    }
    return {median(first), median(second)};
}

// A row of the table whose head bench/run prints. `reach` says what the ratio of
// the two should be, as in "at most 1.50"; some figures are only to be known.
inline void report(const char* name, double measured, double against, const char* unit,
                   const char* reach = "") {
    std::printf("%-52s %10.3f %-5s %10.3f %-5s %6.2f  %s\n", name, measured, unit, against, unit,
                measured / against, reach);
}

}  // namespace ruxi
