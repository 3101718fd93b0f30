#include "strokes/records/drawing_info.h"

#include <algorithm>
#include <cmath>

#include "engine/files/file.h"
#include "engine/files/json_member.h"
#include "lib/storage/data_manager.h"
#include "lib/system/path_info.h"
#include "strokes/records/placement_json.h"

namespace ruxi {

namespace {

constexpr double farthest = 32767;
constexpr double smallestScale = 0.01, largestScale = 100;
constexpr std::size_t mostPieces = 1000;

bool flag(const Json& object, const char* key) {
    return memberOf(object, key) == true;
}

// [x, y] or {"x": x, "y": y}; older recordings name the latter dx and dy.
Vec2 pairOr(const Json& value, Vec2 other) {
    if (value.is_array() && value.size() == 2)
        return {numberOr(value[0], other.x), numberOr(value[1], other.y)};
    if (!value.is_object()) return other;
    return {numberOf(value, value.contains("dx") ? "dx" : "x", other.x),
            numberOf(value, value.contains("dy") ? "dy" : "y", other.y)};
}

Vec2 held(Vec2 place, double least, double most) {
    return {std::clamp(place.x, least, most), std::clamp(place.y, least, most)};
}

double heldScale(double scale) {
    return std::copysign(std::clamp(std::abs(scale), smallestScale, largestScale), scale);
}

Json toJson(Vec2 pair) {
    return {pair.x, pair.y};
}

std::optional<Bounds> readBounds(const Json& value) {
    if (!value.is_object()) return std::nullopt;
    const auto edge = [&value](const char* key) {
        return std::clamp(numberOf(value, key), -farthest, farthest);
    };
    const Bounds bounds{edge("xMin"), edge("yMin"), edge("xMax"), edge("yMax")};
    return bounds.width() >= 0 && bounds.height() >= 0 ? std::optional(bounds) : std::nullopt;
}

// A name that leads nowhere else.
std::string bareName(const Json& object, const char* key, std::string other) {
    std::string name = textOf(object, key);
    return isBareName(name) ? name : std::move(other);
}

Json toJson(const PhotoRecord& photo) {
    return {{"filename", photo.filename}, {"wh", toJson(photo.size)}, {"transform", toJson(photo.transform)}};
}

PhotoRecord readPhoto(const Json& value) {
    return {textOf(value, "filename"), held(pairOr(memberOf(value, "wh"), {}), 0, farthest),
            readPlacement(memberOf(value, "transform"))};
}

template <class Piece>
Json listOf(const std::vector<Piece>& pieces) {
    Json list = Json::array();
    for (const Piece& piece : pieces) list.push_back(toJson(piece));
    return list;
}

template <class Piece>
std::vector<Piece> readList(const Json& list, Piece (*read)(const Json&)) {
    std::vector<Piece> pieces;
    if (!list.is_array()) return pieces;
    for (const Json& value : list) {
        if (pieces.size() == mostPieces) break;
        if (value.is_object()) pieces.push_back(read(value));
    }
    return pieces;
}

}  // namespace

Json toJson(const Bounds& bounds) {
    return {{"xMin", bounds.xMin}, {"xMax", bounds.xMax}, {"yMin", bounds.yMin}, {"yMax", bounds.yMax}};
}

Json toJson(const Placement& placement) {
    return {{"position", toJson(placement.position)},
            {"scale", toJson(placement.scale)},
            {"rotation", placement.rotation}};
}

Placement readPlacement(const Json& value) {
    const Vec2 scale = pairOr(memberOf(value, "scale"), {1, 1});
    return {held(pairOr(memberOf(value, "position"), {}), -farthest, farthest),
            {heldScale(scale.x), heldScale(scale.y)},
            std::remainder(numberOf(value, "rotation"), 360)};
}

Json toJson(const AttachmentRecord& sticker) {
    Json value = {{"name", sticker.name},
                  {"filename", sticker.filename},
                  {"wh", toJson(sticker.size)},
                  {"transform", toJson(sticker.transform)}};
    if (sticker.isSprite) value["isSprite"] = true;
    if (sticker.isSpine) value["isSpine"] = true;
    if (sticker.isParticle) value["isParticle"] = true;
    if (sticker.isAlarm) value["isAlarm"] = true;
    return value;
}

AttachmentRecord readAttachment(const Json& value) {
    return {textOf(value, "name"),
            textOf(value, "filename"),
            held(pairOr(memberOf(value, "wh"), {}), 0, farthest),
            readPlacement(memberOf(value, "transform")),
            flag(value, "isSprite"),
            flag(value, "isSpine"),
            flag(value, "isParticle"),
            flag(value, "isAlarm")};
}

Placement Placement::of(const DisplayObject& object) {
    return {{object.x, object.y}, {object.xScale, object.yScale}, object.rotation};
}

void Placement::applyTo(DisplayObject& object) const {
    object.x = position.x;
    object.y = position.y;
    object.xScale = scale.x;
    object.yScale = scale.y;
    object.rotation = rotation;
}

// --- Drawings

Json toJson(const DrawingInfo& info) {
    Json canvas = {{"wh", toJson(info.canvasSize)}, {"transform", toJson(info.canvasTransform)}};
    if (info.hasCourseSize) canvas["whCourse"] = toJson(info.canvasSize);
    Json value = {{"layout",
                   {{"canvas", Json::array({std::move(canvas)})},
                    {"attachments", listOf(info.attachments)},
                    {"photos", listOf(info.photos)}}},
                  {"drawFile", info.drawFile},
                  {"version", info.version},
                  {"type", info.type}};
    if (!info.courseFile.empty()) value["courseFile"] = info.courseFile;
    if (info.bounds) value["bounds"] = toJson(*info.bounds);
    if (info.paintBounds) value["paintBounds"] = toJson(*info.paintBounds);
    if (info.picturedBytes > 0) value["picturedBytes"] = info.picturedBytes;
    return value;
}

Json toJson(const DrawingDocument& document) {
    Json value = {{"info", toJson(document.info)}, {"editTimes", document.editTimes}, {"version", 1}};
    if (!document.fromTpl.empty()) value["fromTpl"] = document.fromTpl;
    return value;
}

DrawingInfo readDrawingInfo(const Json& value) {
    DrawingInfo info;
    const Json& layout = memberOf(value, "layout");
    if (const Json& list = memberOf(layout, "canvas"); list.is_array() && !list.empty()) {
        info.canvasSize = held(pairOr(memberOf(list[0], "wh"), info.canvasSize), 1, largestCanvas);
        info.canvasTransform = readPlacement(memberOf(list[0], "transform"));
        info.hasCourseSize = !memberOf(list[0], "whCourse").is_null();
    }
    info.attachments = readList(memberOf(layout, "attachments"), readAttachment);
    info.photos = readList(memberOf(layout, "photos"), readPhoto);
    info.bounds = readBounds(memberOf(value, "bounds"));
    info.paintBounds = readBounds(memberOf(value, "paintBounds"));
    info.drawFile = bareName(value, "drawFile", info.drawFile);
    info.courseFile = bareName(value, "courseFile", "");
    info.version = textOf(value, "version", info.version);
    info.type = textOf(value, "type", info.type);
    info.picturedBytes = static_cast<std::size_t>(std::clamp(numberOf(value, "picturedBytes"), 0.0, 1e9));
    return info;
}

std::optional<DrawingDocument> loadDrawing(const std::string& path, Folder folder) {
    const std::optional<Json> json = Data.loadJson(path, folder);
    if (!json || !memberOf(*json, "info").is_object()) return std::nullopt;
    return DrawingDocument{readDrawingInfo(memberOf(*json, "info")), textOf(*json, "fromTpl"),
                           static_cast<int>(std::clamp(numberOf(*json, "editTimes"), 0.0, 1e6))};
}

std::string besides(std::string_view path, std::string_view filename) {
    return std::string(path.substr(0, path.rfind('/') + 1)).append(filename);
}

// --- Recordings

std::vector<RecordList> loadRecording(const std::string& path, Folder folder) {
    std::vector<RecordList> recording;
    const std::optional<Json> json = Data.loadJson(path, folder);
    if (!json) return recording;
    const Json& info = memberOf(*json, "info");
    if (const Json& layers = memberOf(info, "data"); layers.is_array()) {
        for (std::size_t i = 0; i < std::min<std::size_t>(layers.size(), 2); ++i)
            recording.push_back(readRecordList(layers[i]));
    } else if (const std::string name = bareName(info, "drawFile", ""); !name.empty()) {
        if (auto layers = unpack(readFile(besides(path, name), folder).value_or("")))
            recording.assign(layers->begin(), layers->end());
    }
    return recording;
}

PartRecording readPartRecording(const Json& value) {
    return {readRecordList(memberOf(value, "outline")), readRecordList(memberOf(value, "color")),
            held(pairOr(memberOf(value, "offset"), {}), -farthest, farthest),
            readBounds(memberOf(value, "bounds")).value_or(Bounds{})};
}

Vec2 loadPartOffset(const std::string& path, Folder folder) {
    const std::string text = readFile(path, folder).value_or("");
    // No stroke has a key of this name.
    const std::size_t colon = text.find(':', text.rfind("\"offset\""));
    if (colon == std::string::npos) return {};
    const JsonResult offset = decodeJson(std::string_view(text).substr(colon + 1));
    return offset ? held(pairOr(*offset.value, {}), -farthest, farthest) : Vec2{};
}

}  // namespace ruxi
