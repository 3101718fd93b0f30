#pragma once

#include <time.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/app/options.h"

// What all measurements share. Each is a file of this folder that enters itself under its name:
//
//     const Bench bench("movie", [](const Options& options) {
//         Engine engine(options);
//         …
//         report("a tick of a playing movie / bare decoding", {playing, decoding}, "ms", atMost(1.3));
//     });

namespace ruxi {

using Work = std::function<void()>;

// Is given a home folder of its own.
using Measurement = void (*)(const Options& options);

struct Bench {
    Bench(const char* name, Measurement measurement) { all()[name] = measurement; }
    static std::map<std::string, Measurement>& all();
};

// --- Time, in ms

// The processor time that this process has used so far in all its threads, or whatever else the clock
// belongs to. Without a graphics card the drawing is among it: in threads of its own, which finishRendering()
// waits for.
double processorTime(clockid_t clock = CLOCK_PROCESS_CPUTIME_ID);
double cost(const Work& work);
// The same of this thread alone: what the program itself does, with the pixels left to the graphics.
double ownCost(const Work& work);
// By the clock on the wall: for what waits for a disk, and for how fast the threads draw together.
double duration(const Work& work);

double median(std::vector<double> values);

// A figure, and the one that it is held against.
struct Pair {
    double measured, against;
};

// The medians of two pieces of work that take turns, so that a busy machine slows both. `time` is one of the
// functions above.
Pair takeTurns(int rounds, double (*time)(const Work&), const Work& measured, const Work& against);
Pair takeTurns(int rounds, const std::function<double()>& measured, const std::function<double()>& against);
// From the times for so many things: how many a ms.
Pair rates(double count, Pair times);

// The memory that a process has now; this one, unless another is named.
double residentMegabytes(const std::string& process = "self");

// --- The table

// What a figure should reach. A row that can't miss guards nothing, so each has one.
struct Aim {
    bool isMost;
    double limit;
};
constexpr Aim atMost(double limit) {
    return {true, limit};
}
constexpr Aim atLeast(double limit) {
    return {false, limit};
}

// A row of the table. A name tells what is measured, what is left out, and after a " / " what it is held
// against. Of a pair the aim is about the ratio.
void report(const std::string& name, double measured, const char* unit, Aim aim);
void report(const std::string& name, Pair figures, const char* unit, Aim aim);

}  // namespace ruxi
