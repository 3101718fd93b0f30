#pragma once

#include <cmath>
#include <string>

#include "strokes/records/stream_codes.h"

namespace ruxi {

// The stream of a drawing that took so many minutes.
//
// One finger, 60 movements a second: outlines with a crayon, and colouring with a
// wider one on the canvas below.
inline std::string minutesOfDrawing(int minutes, BrushLook colouring = {"brush_test04", 56}) {
    colouring.color = {0.2, 0.5, 0.9, 1};
    const int ticks = minutes * 60 * 60;
    constexpr int ticksOfStroke = 100, rest = 20;
    std::string stream(1, 2);
    for (int start = 0, i = 0; start < ticks; start += ticksOfStroke + rest, ++i) {
        const bool isOutline = i % 3 == 0;
        put8(stream, brushRecord);
        putBrush(stream, isOutline ? BrushLook{"brush_test04", 26, colouring.color} : colouring,
                 isOutline ? 1 : 2);
        put8(stream, 1);  // the finger
        for (int tick = 0; tick < ticksOfStroke; ++tick) {
            const double time = tick / 60.0, x = 200 + i * 197 % 1100, y = 300 + i * 331 % 1400;
            putPoint(stream, {x + 60 * std::sin(time * 10), y + time * 120});
            put8(stream, 1);
        }
        put8(stream, fingerEndRecord);
        put8(stream, 1);
    }
    return stream;
}

inline std::string tenMinutes() {
    return minutesOfDrawing(10);
}

}  // namespace ruxi
