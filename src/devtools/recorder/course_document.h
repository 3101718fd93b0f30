#pragma once

#include <array>

#include "strokes/records/stroke_step.h"

// The "data.json" of a recorded course. It may come from the course server: all of it is checked here.

namespace ruxi::recorder {

enum Layer { outlineLayer, colorLayer };
inline constexpr std::array layers{outlineLayer, colorLayer};
inline constexpr const char* courseVersion = "1.3";

// Which records draw a bone.
struct BoneEntry {
    std::string boneName;
    std::array<std::vector<int>, 2> records;  // positions in each layer
    // Written for those who cut the course into parts, and not read again.
    std::string name;  // of the bone's first picture
    Bounds bounds;     // of the points
    Vec2 offset;       // from their centre to that of the pictures
};
Json toJson(const BoneEntry& entry);

struct Course {
    std::array<RecordList, 2> data;
    std::vector<BoneEntry> partsData;  // each position is one of `data`
    std::string version;
};
// Nothing when the document has no layers.
std::optional<Course> readCourse(const Json& document);

// Takes out strokes of up to three points, and records that are empty then. The bones follow the new
// positions, and all else stays. Returns whether anything went.
bool cleanCourse(Json& document);

// The box around every point; nothing without one.
std::optional<Bounds> boundsOf(const RecordList& records);

}  // namespace ruxi::recorder
