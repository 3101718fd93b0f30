#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace content {

// Random numbers that are the same on every machine.
class Random {
  public:
    explicit Random(uint64_t seed) : state(seed * 0x9E3779B97F4A7C15ull + 1) {}
    double next() {  // 0 to 1
        state += 0x9E3779B97F4A7C15ull;
        uint64_t z = state;
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9ull;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EBull;
        return double((z ^ (z >> 31)) >> 11) / double(1ull << 53);
    }
    int whole(int low, int high) { return low + int(next() * (high - low + 1)); }

  private:
    uint64_t state;
};

// A field of numbers that tiles on all sides.
struct Field {
    int width, height;
    std::vector<float> values;

    Field(int width, int height) : width(width), height(height), values(std::size_t(width) * height) {}
    float& at(int x, int y) { return values[std::size_t(y) * width + x]; }
    float at(int x, int y) const { return values[std::size_t(y) * width + x]; }
};

// Soft grain: random spots about `across` and `along` wide, every value from 0 to 1 equally frequent, so that
// a threshold of 0.3 always takes away 30 percent.
Field grain(int width, int height, double across, double along, Random& random);

}  // namespace content
