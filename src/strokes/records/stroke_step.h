#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/files/json.h"
#include "strokes/brush/base_brush.h"

namespace ruxi {

struct StrokePoint {
    std::int16_t x = 0, y = 0;

    static StrokePoint rounded(Vec2 place);  // rounds halves up, clamped to 16 bits
    Vec2 place() const { return {static_cast<double>(x), static_cast<double>(y)}; }
    bool operator==(const StrokePoint&) const = default;
};

// One finger stroke as documents keep it.
struct StrokeStep {
    std::vector<StrokePoint> points;  // "p": in content coordinates, the place of release is not among them
    BrushLook brush;                  // "n", "s" and "c"
    int drawCount = 0;                // "dc": batches of dabs it painted
    bool operator==(const StrokeStep&) const = default;
};

using StrokeSteps = std::vector<StrokeStep>;  // a record: what was committed at once
using RecordList = std::vector<StrokeSteps>;  // all records of a canvas

Json toJson(const RecordList& records);
// Reads what a document holds, in the spellings of older ones too. Strokes
// without points or with impossible numbers are left out, and so are records
// without strokes.
RecordList readRecordList(const Json& value);

// The brush that a step or a message names.
BrushLook readBrushLook(const Json& value);

// In old documents "brush_test02" names a different brush.
void updateBrush(StrokeStep& step, std::string_view version);

}  // namespace ruxi
