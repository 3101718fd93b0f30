#pragma once

// What painting costs, counted in pixels and not in time, so that it is the same on every machine.

namespace ruxi::paint_work {

inline constexpr double tick = 2'000'000;  // about 15 ms without a graphics card
inline constexpr double record = 100;      // reading one from a stream
inline constexpr double undo = tick / 4;   // it paints again from a checkpoint

constexpr double dab(double side) {
    return 300 + side * side;
}

}  // namespace ruxi::paint_work
