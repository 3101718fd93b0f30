#include "app/car/document/car_document.h"

#include "app/car/document/car_config.h"
#include "engine/files/file.h"
#include "engine/files/json_member.h"
#include "lib/system/logger.h"
#include "lib/system/path_info.h"
#include "strokes/records/placement_json.h"

namespace ruxi::car {

namespace {

constexpr int version = 1;
constexpr double farthest = 32767, mostCells = 65536, smallestCell = 1, largestScale = 16;

struct Invalid {
    std::string what;
};

void require(bool condition, const char* what) {
    if (!condition) throw Invalid{what};
}

// --- Reading

double numberIn(const Json& value, double least, double most) {
    const double number = value.get<double>();
    require(number >= least && number <= most, "a number is out of range");
    return number;
}

Vec2 pairIn(const Json& pair, double least, double most) {
    return {numberIn(pair.at(0), least, most), numberIn(pair.at(1), least, most)};
}

// Bounded so that the car, saved again, has a size that can be read.
Placement readTransform(const Json& owner) {
    const Json& transform = owner.at("transform");
    const Vec2 scale = pairIn(transform.at("scale"), -largestScale, largestScale);
    require(scale.x != 0 && scale.y != 0, "a scale is 0");
    const Placement placement = readPlacement(transform);
    require(std::max(std::abs(placement.position.x), std::abs(placement.position.y)) <= largestCanvas,
            "a part lies far from the car");
    return placement;
}

ShapeInfo readShape(const Json& json) {
    const Json &info = json.at("info"), &region = info.at("region");
    const Vec2 corner{numberIn(region.at("left"), -farthest, farthest),
                      numberIn(region.at("top"), -farthest, farthest)};
    const Vec2 size{numberIn(region.at("width"), 1, farthest), numberIn(region.at("height"), 1, farthest)};
    ShapeInfo shape{{{corner.x, corner.y, corner.x + size.x, corner.y + size.y},
                     numberIn(info.at("width"), smallestCell, largestCanvas),
                     numberIn(info.at("height"), smallestCell, largestCanvas)}};
    const CellGrid grid(shape.info);
    require(static_cast<double>(grid.rows()) * grid.columns() <= mostCells, "too many cells");
    require(std::ssize(json.at("grids")) <= grid.count(), "more cells than the grid has");
    for (const Json& pair : json.at("grids"))
        shape.grids.push_back(*grid.gridInIdx(static_cast<int>(numberIn(pair.at(0), 1, grid.rows())),
                                              static_cast<int>(numberIn(pair.at(1), 1, grid.columns()))));
    return shape;
}

WheelRecord readWheel(const Json& json) {
    WheelRecord wheel{.name = strict::textOf(json, "name"),
                      .filename = strict::textOr(json, "filename", ""),
                      .transform = readTransform(json),
                      .custom = strict::boolOr(json, "custom", false)};
    require(isBareName(wheel.name), "a wheel's name is a path");
    if (strict::boolOr(json, "isTutorial", false))
        wheel.expandValue = numberIn(json.value("expandValue", Json(0)), 0, largestCanvas);
    require(!wheel.custom || (wheel.name != "body" && wheel.name != "thumb"),
            "a wheel has the name of the car");
    if (!isStockWheel(wheel.filename)) wheel.filename = course::defaultWheelPath;
    // The name of a component leads to its parts, so it has to be that of its picture.
    if (wheel.name.starts_with("component") &&
        pathinfo(wheel.name).basename != pathinfo(wheel.filename).basename)
        wheel.name = "default";
    if (json.contains("level")) wheel.level = static_cast<int>(numberIn(json["level"], -farthest, farthest));

    const Json& transform = json.at("transform");
    const double scale = std::abs(wheel.transform.scale.x);
    wheel.size = Vec2{course::defaultWheelRadius, course::defaultWheelRadius} * scale;
    if (transform.contains("width"))
        wheel.size = {std::abs(numberIn(transform.at("width"), -largestCanvas, largestCanvas)),
                      std::abs(numberIn(transform.at("height"), -largestCanvas, largestCanvas))};
    const double shownHeight = wheel.size.y / scale * std::abs(wheel.transform.scale.y);
    require(wheel.size.x > 0 && wheel.size.y > 0 && std::max(wheel.size.y, shownHeight) <= largestCanvas / 2,
            "a wheel has no usable size");
    require(wheel.expandValue.value_or(0) <= std::min(wheel.size.x, wheel.size.y), "a wheel is all margin");
    return wheel;
}

void readSticker(const Json& json, CarDocument& document) {
    AttachmentRecord sticker = readAttachment(json);
    sticker.transform = readTransform(json);
    const std::optional<CatalogueEntry> entry = findAttachment(sticker.name);
    if (!entry) return document.unknownAttachments.push_back(sticker);
    sticker.filename = entry->source();
    sticker.isSprite = entry->sprite;
    sticker.isSpine = entry->spine;
    document.attachments.push_back(sticker);
}

CarDocument readDocument(const Json& json) {
    const Json &info = json.at("info"), &layout = info.at("layout"), &canvas = layout.at("canvas").at(0);
    const std::string scene = strict::textOr(json, "scene", "");
    CarDocument document{
        .scene = scene == freeScene || isCourse(scene) ? scene : "",
        .size = {numberIn(info.at("width"), 1, farthest), numberIn(info.at("height"), 1, farthest)},
        .scale = pairIn(info.at("scale"), 0.01, 100).x,
        .position = pairIn(info.at("position"), -farthest, farthest),
        .shapeInfo = readShape(info.at("shapeInfo")),
        .canvasSize = pairIn(canvas.at("wh"), 1, largestCanvas),
        .courseSize = pairIn(canvas.value("whCourse", canvas.at("wh")), 1, largestCanvas),
        .canvasTransform = readTransform(canvas)};
    const Json &wheels = memberOf(layout, "wheels"), &stickers = memberOf(layout, "attachments");
    require(std::ssize(wheels) <= course::mostWheels, "too many wheels");
    require(std::ssize(stickers) <= course::mostStickers, "too many stickers");
    for (const Json& wheel : wheels) document.wheels.push_back(readWheel(wheel));
    for (const Json& sticker : stickers) readSticker(sticker, document);
    return document;
}

// --- Writing

Json pairOf(Vec2 pair) {
    return {pair.x, pair.y};
}

Json shapeJson(const ShapeInfo& shape) {
    Json grids = Json::array();
    for (const GridCell& cell : shape.grids) grids.push_back({cell.row, cell.column});
    const Bounds& box = shape.info.region;
    const Json region{
        {"left", box.xMin}, {"top", box.yMin}, {"width", box.width()}, {"height", box.height()}};
    return {{"grids", grids},
            {"info", {{"region", region}, {"width", shape.info.width}, {"height", shape.info.height}}}};
}

Json layoutJson(const CarDocument& document) {
    const Json canvas{{"wh", pairOf(document.canvasSize)},
                      {"whCourse", pairOf(document.courseSize)},
                      {"transform", toJson(document.canvasTransform)}};
    Json stickers = Json::array(), wheels = Json::array();
    for (const auto* list : {&document.attachments, &document.unknownAttachments})
        for (const AttachmentRecord& sticker : *list) {
            if (std::ssize(stickers) == course::mostStickers) break;  // or the car could not be read again
            stickers.push_back(toJson(sticker));
            stickers.back()["whCourse"] = pairOf(document.courseSize);
        }
    for (const WheelRecord& wheel : document.wheels) wheels.push_back(wheelJson(wheel));
    return {{"canvas", Json::array({canvas})}, {"attachments", stickers}, {"wheels", wheels}};
}

}  // namespace

Json wheelJson(const WheelRecord& wheel) {
    Json json{{"name", wheel.name}, {"filename", wheel.filename}, {"transform", toJson(wheel.transform)}};
    json["transform"]["width"] = wheel.size.x;
    json["transform"]["height"] = wheel.size.y;
    if (wheel.level) json["level"] = *wheel.level;
    if (wheel.custom) json["custom"] = true;
    return json;
}

Json toJson(const CarDocument& document) {
    Json json{{"version", version},
              {"info",
               {{"width", document.size.x},
                {"height", document.size.y},
                {"scale", pairOf({document.scale, document.scale})},
                {"position", pairOf(document.position)},
                {"shapeInfo", shapeJson(document.shapeInfo)},
                {"layout", layoutJson(document)}}}};
    if (!document.scene.empty()) json["scene"] = document.scene;
    return json;
}

std::optional<CarDocument> readCarDocument(const Json& json) {
    try {
        return readDocument(json);
    } catch (const Invalid& invalid) {
        Log.error("invalid car document: " + invalid.what);
    } catch (const Json::exception& error) {
        Log.error(std::string("invalid car document: ") + error.what());
    }
    return std::nullopt;
}

std::optional<CarDocument> loadCarDocument(const SavedDrawing& entry) {
    if (!entry.isSafe()) return std::nullopt;
    const JsonResult json = decodeJson(readFile(entry.dataDir + "data.json").value_or(""));
    return json ? readCarDocument(*json.value) : std::nullopt;
}

// Not through the texture cache, which would still hold the picture of the save before.
Ref<Texture> loadCarPicture(const SavedDrawing& entry, const std::string& name) {
    const std::optional<std::string> bytes = readFile(entry.dataDir + name + ".png");
    return bytes ? textureFromBytes(*bytes) : nullptr;
}

std::optional<OpenedCar> openCar(const SavedDrawing& entry) {
    const std::optional<CarDocument> document = loadCarDocument(entry);
    const Ref<Texture> body = document ? loadCarPicture(entry, "body") : nullptr;
    return body ? std::optional(OpenedCar{entry, *document, body}) : std::nullopt;
}

std::optional<SavedDrawing> newestCar() {
    const SavedDrawings drawings;
    for (const SavedDrawing& entry : drawings.all())
        if (entry.type.empty() && fileExists(entry.dataDir + "body.png")) return entry;
    return std::nullopt;
}

}  // namespace ruxi::car
