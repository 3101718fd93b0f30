#include "level_compiler.h"

#include <algorithm>
#include <set>

#include "export_shapes.h"
#include "level_words.h"

using ruxi::Bounds;
using ruxi::Transform;
using ruxi::Vec2;

namespace content {

namespace {

constexpr double kRowOverlap = 20;
constexpr const char* kGroundKit = "road";

std::vector<Vec2> cornersOf(const Json& shape) {
    if (shape.contains("outline")) return outlineCorners(shape["outline"]);
    const Json box = shape.contains("box") ? shape["box"] : flatList({toPoint(shape.at("circle")) * 2});
    const Vec2 half = toPoint(box) * 0.5, middle = box.size() == 4 ? Vec2{box[2], box[3]} : Vec2{};
    return {middle - half, middle + Vec2{half.x, -half.y}, middle + half, middle + Vec2{-half.x, half.y}};
}

// The height of a picture's shape at its left (-1) or right (1) edge.
double surfaceAtEdge(const Kit::Item& item, double side) {
    std::optional<double> top;
    for (const Vec2 corner : cornersOf(item.shapes[0]))
        if (corner.x == side * item.size().x / 2) top = std::min(top.value_or(corner.y), corner.y);
    if (!top)
        throw std::runtime_error("the shape of \"" + item.group.id +
                                 "\" does not reach the ends of its picture");
    return *top;
}

std::runtime_error nameTaken(const std::string& name) {
    return std::runtime_error("the name \"" + name + "\" is taken");
}

class LevelCompiler {
  public:
    explicit LevelCompiler(const Kits& kits) : kits_(kits) {}

    std::string where;  // the record that is being read

    CompiledLevel compile(Json source) {
        styles_ = take(source, "styles", Json::object());
        Json tracks = Json::array();
        for (const Json& track : take(source, "tracks")) tracks.push_back(addTrack(track));
        Json children = nodes(take(source, "behind"));
        children.push_back(group({{"batch", "kuai"}, {"children", take(source, "ground")}}));
        for (const Json& list : {nodes(take(source, "front")), tracks})
            children.insert(children.end(), list.begin(), list.end());
        const Json layer = {
            {"NodeType", "LHLayer"}, {"UniqueName", "MAIN_LAYER"}, {"ZOrder", 0}, {"Children", children}};

        Json document = {{"Author", kAuthor},
                         {"CreatedWith", "Vandemap"},
                         {"NODES_INFO", Json::array({layer})},
                         {"JOINTS_INFO", Json::array()},
                         {"PARALLAX_INFO", Json::array()}};
        for (const Json& record : take(source, "joints")) document["JOINTS_INFO"].push_back(joint(record));
        for (const Json& record : take(source, "parallax"))
            document["PARALLAX_INFO"].push_back(parallax(record));
        where.clear();
        document["ScenePreference"] = translate(source, {{"safe_frame", "SafeFrame", {1536, 2048}},
                                                         {"world", "GameWorld", {0, 0, 1536, 2048}},
                                                         {"background", "BackgroundColor", {1, 1, 1}}});
        document.update(translate(source, {{"gravity", "Gravity", {0, 0}}}));
        if (source.contains("boundaries")) document["WBInfo"] = boundariesInfo(take(source, "boundaries"));
        expectNothingLeft(source);
        expectLoadableNumbers(document);
        return {document, placed_};
    }

  private:
    Json begin(const Json& record) {
        where = record.dump().substr(0, 80);
        return styled(record, styles_);
    }

    // "road/tree" is the picture "tree" of the kit "road".
    std::pair<const Kit&, std::string> lookUp(const std::string& name) const {
        const std::size_t slash = name.find('/');
        const auto kit = kits_.find(name.substr(0, slash));
        if (kit == kits_.end() || slash == name.npos)
            throw std::runtime_error("\"" + name + "\" names no kit");
        return {kit->second, name.substr(slash + 1)};
    }

    Json nodes(const Json& records) {
        Json list = Json::array();
        for (const Json& given : records) {
            const Json record = begin(given);
            if (record.contains("row"))
                addRow(list, record);
            else
                list.push_back(record.contains("sprite") ? sprite(record) : group(record));
        }
        return list;
    }

    Json group(Json record) {
        const bool isBatch = record.contains("batch");
        if (!batch_.empty() || !(isBatch || record.contains("layer")))
            throw std::runtime_error(batch_.empty() ? "a record is a sprite, row, layer or batch"
                                                    : "a batch holds sprites only");
        Json node = translate(record, {{isBatch ? "batch" : "layer", "UniqueName", ""}});
        node.update({{"NodeType", isBatch ? "LHBatch" : "LHLayer"}, {"ZOrder", 0}});
        if (isBatch)
            node.update({{"SheetName", kGroundKit}, {"SheetImage", std::string(kGroundKit) + ".png"}});
        const Json children = take(record, "children");
        expectNothingLeft(record);
        if (isBatch) batch_ = node["UniqueName"];
        node["Children"] = nodes(children);
        batch_.clear();
        return node;
    }

    // Pieces of ground from left to right, each beginning at the height at which the last one ends.
    void addRow(Json& list, Json record) {
        Vec2 end = toPoint(take(record, "from"));
        const Json names = take(record, "row");
        for (const std::string name : names) {
            const bool isFlipped = name.starts_with('-');
            const auto [kit, id] = lookUp(name.substr(isFlipped));
            const Kit::Item& item = kit.item(id);
            const double entry = isFlipped ? 1 : -1;
            const Vec2 middle{end.x + item.size().x / 2, end.y - surfaceAtEdge(item, entry)};
            end = {end.x + item.size().x - kRowOverlap, middle.y + surfaceAtEdge(item, -entry)};
            record.update(
                {{"sprite", name.substr(isFlipped)}, {"at", flatList({middle})}, {"flip_x", isFlipped}});
            list.push_back(sprite(record));
        }
    }

    Json sprite(Json record) {
        const auto [kit, id] = lookUp(take(record, "sprite").get<std::string>());
        const bool isAnimated = kit.hasAnimation(id);
        const Kit::Item& item = kit.item(isAnimated ? id + "-1" : id);
        const std::string name = take(record, "name", id + "_" + std::to_string(placed_.size()));
        JointEnd end = place(record, name, item.size());
        end.hasBody = record.contains("body");
        if (!ends_.emplace(name, end).second) throw nameTaken(name);

        const Json body = take(record, "body");
        Json node = {{"NodeType", "LHSprite"},
                     {"UniqueName", name},
                     {"SHSceneName", kit.name + ".pshs"},
                     {"SHSheetName", kit.name},
                     {"SHSpriteName", item.group.id},
                     {"SheetImage", kit.name + ".png"},
                     {"TextureProperties", textureProperties(record)},
                     {"PhysicProperties", spriteBody(body, item.shapes)}};
        if (isAnimated)
            node["AnimationsProperties"] = animation(take(record, "animation", Json::object()), id);
        if (record.contains("path")) node["PathProperties"] = pathProperties(take(record, "path"));
        if (record.contains("on")) node["CustomClassInfo"] = customClassInfo(take(record, "on"));
        expectNothingLeft(record);
        notePlace(node, end, body.contains("shapes") ? body["shapes"] : item.shapes);
        return node;
    }

    // Turns "size" into "scale", and "foot" into "at".
    static JointEnd place(Json& record, const std::string& name, Vec2 size) {
        Vec2 scale = toPoint(take(record, "scale", 1));
        if (const Json wanted = take(record, "size"); !wanted.is_null())
            scale = {toPoint(wanted).x / size.x, toPoint(wanted).y / size.y};
        if (const Json foot = take(record, "foot"); !foot.is_null())
            record["at"] = flatList({toPoint(foot) - Vec2{0, size.y * scale.y / 2}});
        record["scale"] = {scale.x, scale.y};
        const Vec2 flipped{record.value("flip_x", false) ? -scale.x : scale.x,
                           record.value("flip_y", false) ? -scale.y : scale.y};
        return {name, toPoint(record.value("at", Json(0))), flipped, size};
    }

    void notePlace(const Json& node, const JointEnd& end, const Json& shapes) {
        const Json &texture = node["TextureProperties"], &body = node["PhysicProperties"];
        const Vec2 start =
            node.contains("PathProperties") ? startOnPath(node["PathProperties"], end.place) : end.place;
        const Transform frame =
            Transform::place(start.x, start.y, texture["Angle"], end.scale.x, end.scale.y);
        const Vec2 half = end.size * 0.5;
        PlacedSprite& sprite = placed_.emplace_back(
            PlacedSprite{end.name, texture["Tag"], frame.apply(Bounds{-half.x, -half.y, half.x, half.y})});
        if (batch_ != "kuai" || body["Type"] != 0) return;
        for (std::size_t i = 0; i < shapes.size(); ++i) {
            if (body["SH_ComplexShapes"][i]["IsSensor"]) continue;
            for (Vec2& corner : sprite.ground.emplace_back(cornersOf(shapes[i])))
                corner = frame.apply(corner);
        }
    }

    Vec2 startOnPath(const Json& path, Vec2 ownPlace) const {
        const auto track = trackEnds_.find(path["PathName"].get<std::string>());
        if (track == trackEnds_.end())
            throw std::runtime_error("there is no track " + path["PathName"].dump());
        if (path["PathMoveDelta"]) return ownPlace;
        return path["PathStartPoint"] == 1 ? track->second.second : track->second.first;
    }

    Json animation(Json words, const std::string& id) const {
        Json out = translate(words, {{"time", "AnimSpeed", kFrameTime},
                                     {"loop", "AnimLoop", true},
                                     {"repetitions", "AnimRepetitions", 1},
                                     {"restore", "AnimRestoreOriginalFrame", false},
                                     {"start", "AnimAtStart", true}});
        out["AnimName"] = id;
        for (Json other : take(words, "others")) {
            const auto [kit, otherId] = lookUp(take(other, "sprite").get<std::string>());
            if (!kit.hasAnimation(otherId))
                throw std::runtime_error("there is no animation \"" + otherId + "\"");
            out["OtherAnimations"].push_back(animation(other, otherId));
            out["OtherAnimations"].back()["SHScene"] = kit.name + ".pshs";
        }
        expectNothingLeft(words);
        return out;
    }

    Json addTrack(const Json& given) {
        const Json record = begin(given), node = trackNode(record);
        const Json points = trackPoints(record);
        const std::string name = record.value("name", "");
        if (!name.empty() && !trackNames_.insert(name).second) throw nameTaken(name);
        if (node["TextureProperties"]["IsPath"])
            trackEnds_[name] = {toPoint(points.front()), toPoint(points.back())};
        return node;
    }

    const JointEnd& spriteNamed(const Json& name) const {
        const auto found = ends_.find(name.get<std::string>());
        if (found == ends_.end()) throw std::runtime_error("there is no sprite " + name.dump());
        return found->second;
    }

    Json joint(const Json& given) {
        Json record = begin(given);
        const JointEnd &a = spriteNamed(take(record, "a")), &b = spriteNamed(take(record, "b"));
        if (&a == &b || !a.hasBody || !b.hasBody) throw std::runtime_error("a joint needs two bodies");
        return jointInfo(record, a, b);
    }

    Json parallax(const Json& given) {
        Json record = begin(given),
             out = {{"ContinuousScrolling", record.contains("speed")}, {"Sprites", Json::array()}};
        out.update(translate(record, {{"name", "UniqueName", ""}, {"speed", "Speed", 0.0}}));
        out["Direction"] =
            numberOf(take(record, "towards", "left"), {{"right", 0}, {"left", 1}, {"down", 2}, {"up", 3}});
        const Json sprites = take(record, "sprites");
        for (const auto& [name, ratio] : sprites.items())
            out["Sprites"].push_back({{"SpriteName", spriteNamed(name).name},
                                      {"RatioX", toPoint(ratio).x},
                                      {"RatioY", toPoint(ratio).y}});
        expectNothingLeft(record);
        return out;
    }

    const Kits& kits_;
    Json styles_;
    std::string batch_;  // that is being filled
    std::map<std::string, JointEnd> ends_;
    std::set<std::string> trackNames_;
    std::map<std::string, std::pair<Vec2, Vec2>> trackEnds_;  // of those that are paths
    std::vector<PlacedSprite> placed_;
};

}  // namespace

CompiledLevel compileLevel(Json source, const Kits& kits) {
    LevelCompiler compiler(kits);
    try {
        return compiler.compile(std::move(source));
    } catch (const std::exception& error) {
        throw std::runtime_error(compiler.where + (compiler.where.empty() ? "" : ": ") + error.what());
    }
}

}  // namespace content
