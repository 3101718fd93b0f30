#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/files/bytes.h"
#include "strokes/brush/base_brush.h"

// What both forms of the drawing stream have in common.

namespace ruxi {

// The first byte of the stream that grows while a child draws.
inline constexpr std::uint8_t streamVersion = 2;

// A byte from firstCode to lastCode begins a record, any other a point. Behind version 2 follow:
//
//     point     x (2 bytes, signed, the higher one first), y (2), finger
//     brush     0x81, layer, number of the brush, r, g, b, a, size, finger; the first point follows
//     end       0x8C, finger
//     undo      0x8D, layer, whether its step had not ended, how many strokes (2)
//     step end  0x8E
enum StreamCode : std::uint8_t {
    firstCode = 0x80,
    brushRecord = 0x81,
    fingerEndRecord = 0x8C,
    undoRecord = 0x8D,
    stepEndRecord = 0x8E,
    fillerRecord = 0x8F,
    lastCode = 0x9F,
};

inline bool isPoint(std::uint8_t first) {
    return first < firstCode || first > lastCode;
}

// Whether a stream can name this brush. The strokes of any other come back as another brush's.
bool hasStreamCode(std::string_view brush);
// A layer, a brush, its colour and size; clamped to a byte each.
void putBrush(std::string& bytes, const BrushLook& brush, int layer);
struct PackedBrush {
    int layer = 1;
    BrushLook look;
};
std::optional<PackedBrush> takeBrush(ByteReader& bytes);

void putPoint(std::string& bytes, Vec2 place);
std::optional<Vec2> takePoint(ByteReader& bytes);

inline int heldLayer(int layer) {
    return layer == 2 ? 2 : 1;
}

}  // namespace ruxi
