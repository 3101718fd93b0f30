#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/display/touch_event.h"
#include "strokes/brush/base_brush.h"

namespace ruxi {

// One phase of a finger on another device, as its message tells it.
struct RemoteTouch {
    TouchPhase phase = TouchPhase::began;
    TouchId id;  // always a text
    Vec2 place;
    // Some pages send these too.
    std::optional<BrushLook> brush;
    int layer = 1;  // 1 or 2
};

// Nothing when the message is invalid.
std::optional<RemoteTouch> readRemoteTouch(std::string_view text);

// The messages of a batch, without empty ones. What is beyond any child's fingers is cut
// off, so that a flood cannot stall a tick for long.
std::vector<std::string_view> recordsOf(std::string_view batch);

}  // namespace ruxi
