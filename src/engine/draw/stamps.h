#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/draw/fill.h"

namespace ruxi {

struct DrawList;

// One dab of a brush, as it is kept for undo and sent to the graphics memory.
struct Stamp {
    float x = 0, y = 0;          // centre, from the canvas centre
    std::uint16_t halfSize = 0;  // in sixteenths of a unit
    std::uint16_t angle = 0;     // clockwise; 65536 would be a full turn
    std::uint16_t frame = 0;     // of the batch's sheet
    std::uint16_t alpha = 65535;
    std::uint32_t tint = 0xffffffff;  // r | g << 8 | b << 16

    static Stamp make(Vec2 centre, double halfSize, double degrees, int frame, const Colour& colour);
};
static_assert(sizeof(Stamp) <= 20);

// The stamps of one movement, with the state that they share.
struct StampBatch {
    Ref<Sheet> sheet;                      // or nothing, where the effect draws the dab
    std::shared_ptr<const Effect> effect;  // apart: a long drawing has very many batches, and few have one
    BlendMode blendMode = BlendMode::normal;
    std::vector<Stamp> stamps;
};

// Adds the dabs to a list. `frame` leads from the canvas's units to pixels.
void paintStamps(DrawList& list, const StampBatch& batch, const Transform& frame);

}  // namespace ruxi
