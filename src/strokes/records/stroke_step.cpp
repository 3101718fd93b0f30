/*
 * Turns the recorded strokes of a document into JSON and back. Reading goes down from
 * readRecordList to readStep, which takes the points from readPoints and the brush from
 * readBrushLook. Writing in toJson keeps the same nesting and uses the newer of two spellings
 * where readers accept both. updateBrush works on a step that has already been read.
 */
#include "strokes/records/stroke_step.h"

#include <algorithm>

#include "engine/files/json_member.h"

namespace ruxi {

namespace {

constexpr double smallestSize = 1, largestSize = 2048;

// The first of the keys that an object has; null when it has none.
const Json& valueOf(const Json& object, std::initializer_list<const char*> keys) {
    // Static because a reference is returned: a local null would be gone before the caller looks
    // at it.
    static const Json none;
    for (const char* key : keys)
        if (const auto found = object.find(key); found != object.end()) return *found;
    return none;
}

void addNumbers(const Json& value, std::vector<double>& numbers) {
    if (value.is_number()) numbers.push_back(value.get<double>());
}

// A flat list x1, y1, x2, y2 …; the oldest documents have a pair for each point.
std::vector<StrokePoint> readPoints(const Json& list) {
    std::vector<double> numbers;
    if (!list.is_array()) return {};
    for (const Json& value : list) {
        addNumbers(value, numbers);
        // A pair adds its two numbers to the same flat list, so [[1, 2], [3, 4]] and [1, 2, 3, 4]
        // give the same points.
        if (value.is_structured() && value.size() == 2)
            for (const Json& number : value) addNumbers(number, numbers);
    }
    std::vector<StrokePoint> points;
    // The test on i + 1 leaves out a last x that has no y: five numbers make two points.
    for (std::size_t i = 0; i + 1 < numbers.size(); i += 2)
        points.push_back(StrokePoint::rounded({numbers[i], numbers[i + 1]}));
    return points;
}

StrokeStep readStep(const Json& value) {
    if (!value.is_object()) return {};
    StrokeStep step{.points = readPoints(valueOf(value, {"p", "stepData"}))};
    step.brush = readBrushLook(value);
    // Clamped before the cast, as a double beyond the range of int cannot be converted; 1e9 still
    // fits.
    step.drawCount = static_cast<int>(std::clamp(numberOf(value, "dc"), 0.0, 1e9));
    return step;
}

}  // namespace

StrokePoint StrokePoint::rounded(Vec2 place) {
    const auto held = [](double value) {
        // The clamp must follow the rounding: 32767.6 rounds to 32768, which 16 bits cannot hold,
        // and is then held at 32767.
        return static_cast<std::int16_t>(std::clamp(roundHalfUp(value), -32768.0, 32767.0));
    };
    return {held(place.x), held(place.y)};
}

BrushLook readBrushLook(const Json& value) {
    const double size = numberOr(valueOf(value, {"s", "brushSize"}), 30);
    BrushLook look{textOf(value, "n", "default"), std::clamp(size, smallestSize, largestSize)};
    // Channels that the list lacks keep their default: [0.5, 2] sets red to 0.5 and green to 1,
    // and leaves blue and alpha alone. Entries after the fourth are ignored.
    double* channels[] = {&look.color.r, &look.color.g, &look.color.b, &look.color.a};
    const Json& colour = valueOf(value, {"c", "color"});
    for (std::size_t i = 0; colour.is_array() && i < std::min<std::size_t>(colour.size(), 4); ++i)
        *channels[i] = std::clamp(numberOr(colour[i], 0), 0.0, 1.0);
    return look;
}

Json toJson(const RecordList& records) {
    Json list = Json::array();
    for (const StrokeSteps& steps : records) {
        Json& record = list.emplace_back(Json::array());
        for (const StrokeStep& step : steps) {
            const Colour& colour = step.brush.color;
            Json points = Json::array();
            for (const StrokePoint& point : step.points) {
                points.push_back(point.x);
                points.push_back(point.y);
            }
            record.push_back({{"p", std::move(points)},
                              {"dc", step.drawCount},
                              {"s", step.brush.size},
                              {"c", {colour.r, colour.g, colour.b, colour.a}},
                              {"n", step.brush.name}});
        }
    }
    return list;
}

RecordList readRecordList(const Json& value) {
    RecordList records;
    if (!value.is_array()) return records;
    for (const Json& record : value) {
        StrokeSteps steps;
        if (record.is_array())
            for (const Json& each : record)
                if (StrokeStep step = readStep(each); !step.points.empty()) steps.push_back(std::move(step));
        // A record is dropped when no stroke of it is left, so an index into the result can differ
        // from the one in the document.
        if (!steps.empty()) records.push_back(std::move(steps));
    }
    return records;
}

void updateBrush(StrokeStep& step, std::string_view version) {
    // Version 1.3 itself still counts as old. Once the name is changed, a second call returns
    // here, so the size is not enlarged twice.
    if (step.brush.name != "brush_test02" || version > "1.3") return;
    step.brush.name = "brush_test06";
    // Only small sizes are converted: 10 becomes 63, while 15 stays 15.
    if (step.brush.size < 15) step.brush.size = step.brush.size * 6 + 3;
}

}  // namespace ruxi
