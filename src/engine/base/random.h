#pragma once

#include <cstdint>
#include <random>
#include <span>
#include <string>
#include <utility>

#include "engine/base/error.h"

namespace ruxi {

// The program's one random generator. Seeded from the system's entropy, or with
// a given number, so that a run can be repeated.
class Random {
  public:
    Random() : Random((std::uint64_t{std::random_device{}()} << 32) | std::random_device{}()) {}
    explicit Random(std::uint64_t seed) : engine_(seed) {}
    void seed(std::uint64_t seed) { engine_.seed(seed); }

    double share();                           // in [0, 1)
    double between(double low, double high);  // in [low, high)
    int whole(int low, int high);             // both ends included
    template <class List>
    auto& pick(List&& list) {
        if (std::empty(list)) throw ProgramError("nothing to pick from in an empty list");
        return list[static_cast<std::size_t>(whole(0, static_cast<int>(std::size(list)) - 1))];
    }
    template <class List>
    void shuffle(List& list) {
        for (int last = static_cast<int>(std::size(list)) - 1; last > 0; --last)
            std::swap(list[last], list[whole(0, last)]);
    }
    std::string id(int length);  // letters and digits
    std::string hexId();         // 32 hex digits

  private:
    std::mt19937_64 engine_;
};

Random& random();

}  // namespace ruxi
