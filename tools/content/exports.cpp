/*
 * Compiles scene sources in a short JSON form into the full layout JSON and wraps each result in a
 * job. A source is first merged with the chain of sources it uses, then a Compiler walks the tree
 * of records once, in order. Handlers take the fields they understand out of a record, and
 * whatever is left goes to the output unchanged. Names and places are gathered on the way, so a
 * joint can only refer to what stands before it. Faults are thrown from any depth and get the file
 * and record added at the top.
 */
#include "exports.h"

#include <algorithm>
#include <optional>

#include "drawing.h"
#include "export_shapes.h"
#include "short_form.h"

namespace fs = std::filesystem;
using ruxi::Vec2;

namespace content {

namespace {

// Also how a loop of sources is found: a ninth base below the first file is taken for one.
constexpr int kMostBases = 8;
constexpr const char* kTagPicture = "res://assets/levels/godot/tags/mark.png";
const std::set<std::string> kJointTypes = {"pivot",    "weld",     "wheel", "piston", "rope",
                                           "distance", "friction", "touch", "pulley", "gear"};

Json toJson(Vec2 point) {
    return flatList({point});
}

// A null `more` adds nothing, as it has no entries to walk.
void append(Json& list, const Json& more) {
    for (const Json& entry : more) list.push_back(entry);
}

// Adds what `fill` holds for each group to that group, and takes it out of `fill`.
void fillGroups(Json& children, Json& fill) {
    // The first group of a name gets the filling, since it is then gone from `fill`. The walk goes
    // on into what was just added, so a filling may bring groups that are filled in turn.
    for (Json& child : children) {
        if (!child.contains("group")) continue;
        if (!child.contains("children")) child["children"] = Json::array();
        append(child["children"], take(fill, child["group"].get<std::string>().c_str()));
        fillGroups(child["children"], fill);
    }
}

// A source, on top of the one it uses.
Json readSource(const fs::path& file, int depth = 0) {
    if (depth > kMostBases) throw std::runtime_error("it uses itself");
    // The last argument lets sources hold comments.
    Json own = Json::parse(readFile(file), nullptr, true, true);
    // These three fields exist even without a base, so the code below and the Compiler can rely on
    // them.
    Json whole = {{"styles", Json::object()}, {"children", Json::array()}, {"needs", Json::array()}};
    if (own.contains("use"))
        whole = readSource(file.parent_path() / take(own, "use").get<std::string>(), depth + 1);
    // The base's children stay first. Own children are added before filling, so their groups can
    // be filled too.
    append(whole["children"], take(own, "children"));
    append(whole["needs"], take(own, "needs"));
    Json fill = take(own, "fill", Json::object());
    fillGroups(whole["children"], fill);
    if (!fill.empty()) throw std::runtime_error("there is no group \"" + fill.begin().key() + "\" to fill");
    // A merge patch replaces arrays whole, so children and needs had to be taken out of `own`
    // before. Objects such as styles merge key by key, and a null removes the key.
    whole.merge_patch(own);
    return whole;
}

Json fixtureShape(Json& body, Vec2 size) {
    // All three are taken even if one is used, or the others would end up among the body's
    // properties. A circle goes before an outline, an outline before a box, and without any of
    // them the box has the sprite's size.
    const Json circle = take(body, "circle"), box = take(body, "box"), outline = take(body, "outline");
    if (!circle.is_null()) return {{"radius", circle}};
    if (!outline.is_null()) {
        const std::vector<Vec2> figure = ExportCurve(outline).flattened();
        return {{"vertices", flatList(figure)}, {"indices", triangleList(figure, 0)}};
    }
    const Vec2 half = (box.is_null() ? size : toPoint(box)) * 0.5;
    // A box of four numbers ends with its centre: [40, 20, 5, 0] lies around (5, 0). A null box
    // has size 0 and so stays at the origin.
    const Vec2 centre = box.size() == 4 ? Vec2{box[2], box[3]} : Vec2{};
    return {{"box", {{"x", centre.x}, {"y", centre.y}, {"halfWidth", half.x}, {"halfHeight", half.y}}}};
}

// `size` is that of a sprite's picture; a track has its shape from its curve.
Json physicProperties(Json body, std::optional<Vec2> size) {
    Json fixture = size ? fixtureShape(body, *size) : Json::object();
    const Json defaults = {{"density", 1},  {"friction", 0.3}, {"bounce", 0},     {"is_sensor", false},
                           {"category", 1}, {"mask", 65535},   {"group_index", 0}};
    // Fixture fields move from the body into the fixture, with each default written out. What
    // remains is merged into the properties below and wins over the fields set there.
    for (const auto& entry : defaults.items())
        fixture[entry.key()] = take(body, entry.key().c_str(), entry.value());
    Json properties = {{"object_type", take(body, "type", "static")}, {"fixtures", Json::array({fixture})}};
    if (!size) properties["fixture_type"] = take(body, "shape", "edge");
    properties.update(body);
    return properties;
}

// Compiles one merged source. The maps and sets fill up while records are compiled in order, so an
// instance serves a single call of root().
class Compiler {
  public:
    Compiler(Json source, fs::path contentDir)
        : source_(std::move(source)), contentDir_(std::move(contentDir)) {}

    Json root(const std::string& name) {
        const Json tree = {{"name", name}, {"children", children(source_["children"], "")}};
        // Checked after the children, because compiling them fills names_. A need may be given as
        // "name" or as "parent/name".
        for (const std::string needed : source_["needs"])
            if (!names_.contains(needed)) throw std::runtime_error("it lacks \"" + needed + "\"");
        return tree;
    }

    // The record that was being compiled when a fault was thrown.
    const std::string& where() const { return where_; }

  private:
    struct Image {
        std::string path;
        Size size;
    };

    Json children(const Json& list, const std::string& parent) {
        Json all = Json::array();
        for (const Json& entry : list) {
            // The first field says what the record is, and its name.
            if (!entry.is_object() || entry.empty()) throw std::runtime_error("a record is no object");
            const std::string kind = entry.begin().key(), name = entry.begin().value();
            // Set before any work on the record, so that a fault leaves the innermost name here.
            where_ = name;
            Json record = styled(entry, source_["styles"]);
            record.erase(kind);
            Json out = {{"name", name}};
            if (kind == "group" || kind == "path")
                group(record, out, kind);
            else if (kind == "sprite" || kind == "mark")
                sprite(record, out, kind == "mark");
            else if (kind == "track")
                track(record, out);
            else if (kJointTypes.contains(kind))
                joint(record, out, kind, all);
            else
                throw std::runtime_error("\"" + kind + "\" is no kind of record");
            // Fields that no handler took pass through, and replace those of the same name that a
            // handler wrote.
            out.update(record);
            all.push_back(std::move(out));
            // Entered only once the record is done. The parent is just the nearest group: c in b
            // in a is known as "c" and "b/c", not as "a/b/c".
            names_.insert({name, parent + "/" + name});
        }
        // Back to the enclosing group; after the outermost list this is empty, so a fault about
        // needs names no record.
        where_ = parent;
        return all;
    }

    // A name with slashes is a whole path; any other lies in the kit.
    Image image(const std::string& name) {
        // With the kit "assets/images/forest", "tree" is the group tree in images/forest.svg and
        // goes out as assets/images/forest/tree.png. A folder elsewhere, such as "ui/icons", is
        // looked up in other/ui/icons.svg.
        const fs::path path =
            name.find('/') == std::string::npos ? source_.value("kit", "") + "/" + name : name;
        const std::string folder = path.parent_path(), images = "assets/images/";
        const fs::path svg =
            contentDir_ / (folder.starts_with(images) ? "images/" + folder.substr(images.size()) + ".svg"
                                                      : "other/" + folder + ".svg");
        // The drawing is only constructed if its path is not in the map yet, so many records can
        // share one.
        const Group* group = kits_.try_emplace(svg, svg).first->second.find(path.filename());
        if (!group) throw std::runtime_error("there is no picture \"" + path.string() + "\"");
        return {path.string() + ".png", {group->width, group->height}};
    }

    void place(Json& record, Json& out) {
        const Vec2 at = toPoint(take(record, "at", 0)), scale = toPoint(take(record, "scale", 1));
        out.update({{"x", at.x}, {"y", at.y}, {"xScale", scale.x}, {"yScale", scale.y}});
        // The place is kept as written, without adding that of any group around it. A later object
        // of the same name does not replace it.
        places_.try_emplace(out["name"], at);
    }

    void group(Json& record, Json& out, const std::string& kind) {
        // Not done by place(), so a group never enters places_ and no joint can be tied to it.
        const Vec2 at = toPoint(take(record, "at", 0));
        out.update({{"type", kind}, {"x", at.x}, {"y", at.y}});
        if (kind == "path") out["curve"] = ExportCurve(take(record, "along", "")).points();
        out["children"] = children(take(record, "children", Json::array()), out["name"]);
    }

    void sprite(Json& record, Json& out, bool isMark) {
        out.update({{"type", "sprite"}, {"res_path", kTagPicture}});
        Vec2 size{16, 16};
        if (!isMark) {
            // The first frame stands for the picture and gives the size. Frames are only read
            // here, as showPicture() takes them out later. With neither field, the sprite's own
            // name is the picture's.
            const Image picture = image(record.contains("frames") ? record["frames"].at(0)
                                                                  : take(record, "picture", out["name"]));
            out["res_path"] = "res://" + picture.path;
            size = showPicture(record, out, picture.size);
        }
        // A written size replaces that of the picture, and the body below is shaped by the result.
        size = toPoint(take(record, "size", toJson(size)));
        out.update({{"width", size.x}, {"height", size.y}});
        place(record, out);
        if (record.contains("body")) out["physic_properties"] = physicProperties(take(record, "body"), size);
    }

    // The whole picture, a region or an animation. Returns the size of what shows.
    Vec2 showPicture(Json& record, Json& out, Size size) {
        const Json region = take(record, "region"), pictures = take(record, "frames"),
                   grid = take(record, "sheet");
        Vec2 shown{1.0 * size.width, 1.0 * size.height};
        Json frames = Json::array();
        if (!region.is_null()) {
            // A region is x, y, width and height; cw and ch are the size of the whole picture it
            // is cut from. It ends here, so frames and sheet have no effect beside it.
            out["region"] = {
                {"x", region.at(0)}, {"y", region.at(1)}, {"cw", size.width}, {"ch", size.height}};
            return {region.at(2), region.at(3)};
        }
        for (const Json& name : pictures) {
            const Image frame = image(name);
            frames.push_back(
                {{"res_path", frame.path}, {"width", frame.size.width}, {"height", frame.size.height}});
        }
        if (!grid.is_null()) {
            // Cells are listed row by row. A sheet of 256 by 128 with [4, 2] has cells of 64 by
            // 64, and i = 5 is at (64, 64).
            const int columns = grid.at(0), rows = grid.at(1);
            shown = {shown.x / columns, shown.y / rows};
            for (int i = 0; i < columns * rows; ++i)
                frames.push_back({{"x", i % columns * shown.x},
                                  {"y", i / columns * shown.y},
                                  {"width", shown.x},
                                  {"height", shown.y}});
        }
        if (frames.empty()) return shown;
        Json animation = {{"name", "default"},
                          {"time", take(record, "time", 1000)},
                          {"loopCount", take(record, "loopCount", 0)}};
        // The animation counts its frames from 1, in the order of the list.
        for (std::size_t i = 1; i <= frames.size(); ++i) animation["frames"].push_back(i);
        out.update({{"type", "animated_sprite"},
                    {"texture_type", grid.is_null() ? "frames" : "sprite_sheet"},
                    {"sheets", {{"frames", frames}}},
                    {"animations", Json::array({animation})},
                    {"current", "default"},
                    {"playing", true}});
        return shown;
    }

    void track(Json& record, Json& out) {
        const ExportCurve curve(take(record, "along", ""));
        // One flattened line serves the edge points, the ground and the strip, so that they agree.
        const std::vector<Vec2> line = curve.flattened();
        place(record, out);
        out.update({{"rotation", ruxi::radians(take(record, "rotation", 0))},
                    {"curve", curve.points()},
                    {"edge_points", flatList(line)},
                    {"is_closed", curve.isClosed()}});
        const Json ground = take(record, "ground"), strip = take(record, "strip"),
                   bottom = take(record, "bottom");
        const Json colour = take(record, "color", "FFFFFF");
        if (!ground.is_null()) {
            std::vector<Vec2> figure = line;
            if (!curve.isClosed() && bottom.is_null())
                throw std::runtime_error("an open ground needs a bottom");
            // `bottom` is a y coordinate, not a depth. A line from (0, 0) to (100, 20) with bottom
            // 200 gets (100, 200), then (0, 200): last end first, so that the outline runs on
            // round the figure.
            if (!curve.isClosed())
                figure.insert(figure.end(), {{line.back().x, bottom}, {line.front().x, bottom}});
            const Image picture = image(ground);
            out["ground"] = {
                {"mesh", groundMesh(figure, picture.size)}, {"res_path", picture.path}, {"color", colour}};
        }
        // Written even without a strip, then with an empty mesh.
        out["track"] = {{"mesh", Json::array()}, {"color", colour}};
        if (!strip.is_null()) {
            const Image picture = image(strip);
            out["track"]["track_height"] = picture.size.height;
            out["track"]["mesh"].push_back(
                {{"mesh", stripMesh(line, curve.isClosed(), picture.size)}, {"texture", picture.path}});
        }
        // The empty size tells physicProperties() to write no shape into the fixture and to add a
        // fixture_type.
        if (record.contains("body")) out["physic_properties"] = physicProperties(take(record, "body"), {});
    }

    Vec2 placeOf(const std::string& name) const {
        if (!places_.contains(name)) throw std::runtime_error("no object \"" + name + "\" stands before it");
        return places_.at(name);
    }

    // A hidden fixed body that collides with nothing. Returns its name.
    std::string addAnchor(const std::string& joint, Vec2 at, Json& siblings) {
        // Made as a mark, so that place() records it and joint() can look it up at once. It skips
        // children(), so names_ does not hold it.
        Json record = {{"at", toJson(at)}, {"body", {{"is_sensor", true}, {"mask", 0}}}};
        Json anchor = {{"name", joint + "_anchor"}};
        sprite(record, anchor, true);
        siblings.push_back(anchor);
        return anchor["name"];
    }

    void joint(Json& record, Json& out, const std::string& type, Json& siblings) {
        out.update({{"joint", true}, {"type", type}});
        if (type == "gear") {
            // A gear ties two joints, which have no place, so only their names are checked. Both
            // fields stay in the record and pass through.
            for (const char* key : {"joint_a", "joint_b"})
                if (!names_.contains(record.value(key, "")))
                    throw std::runtime_error(std::string(key) + " names no joint before it");
            return;
        }
        // A touch joint has only the body "a", which then stands for both sides.
        const Vec2 b = placeOf(record.value(type == "touch" ? "a" : "b", ""));
        const bool hasTwoEnds = type == "distance" || type == "rope" || type == "pulley";
        // With two ends, each defaults to the place of its own body; other joints share one point,
        // by default that of b. With a at (0, 0) and b at (100, 0), a rope gets two zero anchors,
        // a pivot gets (100, 0) and (0, 0).
        const Vec2 first = toPoint(
            take(record, "at", toJson(hasTwoEnds ? placeOf(record.value("a", record.value("b", ""))) : b)));
        const Vec2 second = toPoint(take(record, "to", toJson(hasTwoEnds ? b : first)));
        // Without "a" the body hangs on a fixed point. The anchor must be made before placeOf()
        // asks for it, and it stands ahead of the joint in the list.
        if (!record.contains("a")) record["a"] = addAnchor(out["name"], first, siblings);
        const Vec2 a = placeOf(record["a"]);
        out.update({{"anchor_a", toJson(first - a)}, {"anchor_b", toJson(second - b)}});
        if (type != "pulley") return;
        const Json over = take(record, "over");
        out.update({{"rope_anchor_a", toJson(toPoint(over.at(0)) - a)},
                    {"rope_anchor_b", toJson(toPoint(over.at(1)) - b)}});
    }

    Json source_;
    fs::path contentDir_;
    std::map<fs::path, Drawing> kits_;
    std::map<std::string, Vec2> places_;  // of the first object of each name
    std::set<std::string> names_;         // each as "name" and "parent/name"
    std::string where_;
};

}  // namespace

std::string compileExport(const fs::path& source, const fs::path& contentDir) {
    // Declared outside the try, so that the handler can still ask where the fault was. It is empty
    // if reading the source failed, and then no record is named.
    std::optional<Compiler> compiler;
    try {
        compiler.emplace(readSource(source), contentDir);
        return Json{{"layout", Json::array({compiler->root(source.stem())})}}.dump();
    } catch (const std::exception& error) {
        const std::string record =
            compiler && !compiler->where().empty() ? "\"" + compiler->where() + "\": " : "";
        throw std::runtime_error(source.string() + ": " + record + error.what());
    }
}

std::vector<Job> exportJobs(const fs::path& contentDir, const fs::path& resourceDir) {
    std::vector<Job> jobs;
    if (!fs::exists(contentDir / "exports")) return jobs;
    for (const auto& entry : fs::directory_iterator(contentDir / "exports")) {
        const fs::path source = entry.path(),
                       output = resourceDir / "assets/levels/export" / source.filename();
        // Bases starting with "_" get no job of their own; they are read through the sources that
        // use them.
        if (source.extension() != ".json" || source.filename().string().starts_with('_')) continue;
        const std::string name = source.lexically_relative(contentDir);
        try {
            // Compiling takes a moment, and its result is the best test of whether anything has changed.
            const std::string text = compileExport(source, contentDir);
            // Captured by value, because the job runs after these locals are gone.
            jobs.push_back({.name = name, .settings = text, .outputs = {output}, .run = [=] {
                                writeFile(output, text);
                            }});
        } catch (const std::exception& error) {
            // A faulty source becomes a job that carries the message, and the other sources still
            // get theirs.
            jobs.push_back(unreadable(name, error.what()));
        }
    }
    return jobs;
}

}  // namespace content
