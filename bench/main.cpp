// Runs one measurement: ruxi-bench NAME. Without a name it lists them all.

#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/base/error.h"
#include "measure.h"

namespace ruxi {

namespace {

// One missed row fails the whole run through the exit code of main(), but the rows after it are
// still measured and printed.
bool hasMissed = false;

// With two decimals at most, and none where they say nothing.
std::string figure(double value, const char* unit) {
    char text[60];
    // 1.234 prints as 1.23, 45.67 as 45.7 and 150.4 as 150. The decimals are chosen before
    // rounding, so 9.999 prints as 10.00.
    std::snprintf(text, sizeof(text), "%.*f %s", value < 10 ? 2 : value < 100 ? 1 : 0, value, unit);
    return text;
}

void printRow(const std::string& name, const std::string& measured, const std::string& against,
              const std::string& ratio, const std::string& aim, bool isReached) {
    hasMissed = hasMissed || !isReached;
    std::printf("%-76s %12s %12s %6s  %-16s%s\n", name.c_str(), measured.c_str(), against.c_str(),
                ratio.c_str(), aim.c_str(), isReached ? "" : " MISSED");
}

// What is not a number reaches none.
bool isReached(double value, Aim aim) {
    // Both comparisons are false for NaN, such as a ratio of 0 / 0. Turning one round, as in
    // !(value > limit), would let it pass. A value equal to the limit reaches it.
    return aim.isMost ? value <= aim.limit : value >= aim.limit;
}

std::string textOf(Aim aim, const char* unit) {
    char text[60];
    std::snprintf(text, sizeof(text), "%s %g %s", aim.isMost ? "at most" : "at least", aim.limit, unit);
    return text;
}

}  // namespace

std::map<std::string, Measurement>& Bench::all() {
    // Built on first use: the Bench objects of other files enter themselves before main() runs, in
    // an order that the language leaves open between files.
    static std::map<std::string, Measurement> benches;
    return benches;
}

double residentMegabytes(const std::string& process) {
    // The first two numbers of statm count pages: the whole size, then the resident part. If the
    // file can't be read, both stay 0 and so does the result.
    long all = 0, resident = 0;
    std::ifstream("/proc/" + process + "/statm") >> all >> resident;
    return static_cast<double>(resident * sysconf(_SC_PAGESIZE)) / 1048576;
}

double processorTime(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return time.tv_sec * 1e3 + time.tv_nsec / 1e6;
}

double cost(const Work& work) {
    const double start = processorTime();
    work();
    return processorTime() - start;
}

double ownCost(const Work& work) {
    const double start = processorTime(CLOCK_THREAD_CPUTIME_ID);
    work();
    return processorTime(CLOCK_THREAD_CPUTIME_ID) - start;
}

double duration(const Work& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

double median(std::vector<double> values) {
    const auto middle = values.begin() + static_cast<long>(values.size() / 2);
    // Sorts only as far as the middle needs, on a copy, so the caller's order stays. There must be
    // at least one value. Of an even number it takes the upper middle: 3 from {1, 2, 3, 4}.
    std::nth_element(values.begin(), middle, values.end());
    return *middle;
}

Pair takeTurns(int rounds, const std::function<double()>& measured, const std::function<double()>& against) {
    std::vector<double> first, second;
    for (int i = 0; i < rounds; ++i) {
        first.push_back(measured());
        second.push_back(against());
    }
    return {median(first), median(second)};
}

Pair takeTurns(int rounds, double (*time)(const Work&), const Work& measured, const Work& against) {
    // The references are good enough here, because the other takeTurns() calls both lambdas before
    // it returns.
    return takeTurns(
        rounds, [&] { return time(measured); }, [&] { return time(against); });
}

Pair rates(double count, Pair times) {
    // With times in ms a count of 1000 gives rates a second: 4 ms become 250. More is better now,
    // so the aim has to be an atLeast().
    return {count / times.measured, count / times.against};
}

void report(const std::string& name, double measured, const char* unit, Aim aim) {
    printRow(name, figure(measured, unit), "", "", textOf(aim, unit), isReached(measured, aim));
}

void report(const std::string& name, Pair figures, const char* unit, Aim aim) {
    const double ratio = figures.measured / figures.against;
    // The aim is checked against the exact ratio, so 1.304 is printed as 1.30 and still misses
    // atMost(1.3).
    printRow(name, figure(figures.measured, unit), figure(figures.against, unit), figure(ratio, ""),
             textOf(aim, ""), isReached(ratio, aim));
}

}  // namespace ruxi

int main(int count, char** arguments) {
    using namespace ruxi;
    const auto& benches = Bench::all();
    const auto bench = benches.find(count == 2 ? arguments[1] : "");
    // An unknown name gets the list too, but exits with 1, so that a script notices a misspelt
    // one.
    if (bench == benches.end()) {
        for (const auto& [name, measurement] : benches) std::puts(name.c_str());
        return count == 1 ? 0 : 1;
    }
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // each row as soon as it is known, in a pipe too
    std::string home = (std::filesystem::temp_directory_path() / "ruxi-bench-XXXXXX").string();
    // mkdtemp() writes the real name over the X's in place, so home is a string of its own that
    // can be changed.
    if (!mkdtemp(home.data())) return 1;
    bool hasFailed = false;
    try {
        bench->second({.headless = true, .home = home, .seed = 1});
    } catch (const std::exception& error) {
        // Caught here, so that the home folder is removed after a failure too.
        logLine(error.what());
        hasFailed = true;
    }
    std::filesystem::remove_all(home);
    return hasFailed || hasMissed || unhandledErrorCount() > 0 ? 1 : 0;
}
