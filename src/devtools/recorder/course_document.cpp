/*
 * Converts between the JSON of a recorded course and its records, and keeps the bones' references
 * right when records fall out. Positions count from 1 in the document and from 0 in memory,
 * separately for each layer. Reading and cleaning both note in a Renumbering which old position
 * became which new index, and then translate each bone's list through it.
 */
#include "devtools/recorder/course_document.h"

#include <map>

#include "engine/files/json_member.h"
#include "strokes/records/placement_json.h"

namespace ruxi::recorder {

namespace {

// Indexed by Layer, so the order has to follow that enum.
constexpr std::array layerKeys{"outline", "color"};
// Two numbers make a point, so six are three points.
constexpr std::size_t mostNumbersOfDot = 6;

// From a position in the document, which counts from 1, to the index of a record that was kept.
using Renumbering = std::map<double, int>;

// Entries that are no numbers or whose record is gone are skipped, while order and duplicates
// stay. With kept {1: 0, 3: 1}, the list [3, 2, "x", 1] becomes {1, 0}. The keys are doubles, so
// 1.5 finds nothing instead of being cut to 1.
std::vector<int> renumbered(const Json& positions, const Renumbering& kept) {
    std::vector<int> indices;
    if (!positions.is_array()) return indices;
    for (const Json& position : positions)
        if (position.is_number() && kept.contains(position.get<double>()))
            indices.push_back(kept.at(position.get<double>()));
    return indices;
}

Json positionsOf(const std::vector<int>& indices) {
    Json positions = Json::array();
    for (const int index : indices) positions.push_back(index + 1);
    return positions;
}

// Both callers index info, data and the two layers directly, and rely on this check having passed.
bool hasLayers(const Json& document) {
    const Json& data = memberOf(memberOf(document, "info"), "data");
    return data.is_array() && data.size() >= layers.size() && data[0].is_array() && data[1].is_array();
}

// Returns whether a stroke went.
bool dropDots(Json& records, Renumbering& kept) {
    Json rest = Json::array();
    bool isChanged = false;
    for (std::size_t i = 0; i < records.size(); ++i) {
        Json steps = Json::array();
        for (const Json& step : records[i]) {
            // A stroke with 6 numbers goes, one with 8 stays.
            if (memberOf(step, "p").size() > mostNumbersOfDot)
                steps.push_back(step);
            else
                isChanged = true;
        }
        if (steps.empty()) continue;
        // The size before the push is the record's new index. If the second of three records loses
        // all its strokes, kept is {1: 0, 3: 1}.
        kept[i + 1] = static_cast<int>(rest.size());
        rest.push_back(std::move(steps));
    }
    records = std::move(rest);
    return isChanged;
}

}  // namespace

Json toJson(const BoneEntry& entry) {
    return {{"outline", positionsOf(entry.records[outlineLayer])},
            {"color", positionsOf(entry.records[colorLayer])},
            {"bounds", ruxi::toJson(entry.bounds)},
            {"boneName", entry.boneName},
            {"name", entry.name},
            {"offset", {roundHalfUp(entry.offset.x), roundHalfUp(entry.offset.y)}}};
}

std::optional<Course> readCourse(const Json& document) {
    if (!hasLayers(document)) return std::nullopt;
    const Json& info = document["info"];
    Course course{.version = textOf(info, "version")};
    std::array<Renumbering, 2> kept;
    for (const Layer layer : layers) {
        const Json& records = info["data"][layer];
        for (std::size_t i = 0; i < records.size(); ++i) {
            // Each record is read alone to learn whether it is usable. A refused one gets no entry
            // in kept, so bones lose their reference to it and later records move up.
            RecordList one = readRecordList(Json::array({records[i]}));
            if (one.empty()) continue;
            kept[layer][i + 1] = static_cast<int>(course.data[layer].size());
            course.data[layer].push_back(std::move(one.front()));
        }
    }
    for (const Json& part : memberOf(info, "partsData")) {
        BoneEntry& entry = course.partsData.emplace_back();
        entry.boneName = textOf(part, "boneName");
        for (const Layer layer : layers)
            entry.records[layer] = renumbered(memberOf(part, layerKeys[layer]), kept[layer]);
    }
    return course;
}

bool cleanCourse(Json& document) {
    if (!hasLayers(document)) return false;
    // The work is done on a copy, which replaces the original only if a stroke went. Otherwise the
    // document stays as it was, even where the bones' positions would have been sorted or
    // filtered.
    Json info = document["info"];
    bool isChanged = false;
    for (const Layer layer : layers) {
        // Each layer counts its own positions, so the map must not be carried over.
        Renumbering kept;
        isChanged |= dropDots(info["data"][layer], kept);
        if (!info.contains("partsData")) continue;
        for (Json& part : info["partsData"]) {
            if (!part.is_object()) continue;
            std::vector<int> indices = renumbered(memberOf(part, layerKeys[layer]), kept);
            std::ranges::sort(indices);
            part[layerKeys[layer]] = positionsOf(indices);
        }
    }
    if (isChanged) document["info"] = std::move(info);
    return isChanged;
}

std::optional<Bounds> boundsOf(const RecordList& records) {
    std::optional<Bounds> box;
    for (const StrokeSteps& steps : records)
        for (const StrokeStep& step : steps)
            for (const StrokePoint& point : step.points) {
                const Vec2 place = point.place();
                // The first point makes a box without extent, which the later ones widen.
                box = box ? box->united(place) : Bounds{place.x, place.y, place.x, place.y};
            }
    return box;
}

}  // namespace ruxi::recorder
