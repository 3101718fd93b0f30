/*
 * Turns a drawing and its JSON description into the files of an animated skeleton. puppetJob()
 * reads the drawing at once, to know its outputs, and leaves the work to a closure that renders
 * each group, writes an atlas if the description has one, and lets Reader build the skeleton.
 * Reader goes from bones to parts to animations, since each stage looks up what the earlier ones
 * have stored. Faults in the content are gathered on the way and thrown together at the end.
 */
#include "puppet.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <nlohmann/json.hpp>

#include "../picture.h"
#include "../pictures.h"
#include "../version.h"
#include "outline.h"
#include "puppet_atlas.h"

namespace fs = std::filesystem;
using nlohmann::json;
using nlohmann::ordered_json;

namespace content {

namespace {

// What a bone can do in an animation, and how both files write it. In the drawing y points down and turns go
// clockwise, in skeletons it is the other way round.
struct Kind {
    const char* name;
    const char* written;
    std::vector<const char*> values;
    // A factor for each value on its way to the skeleton: a move of (5, 10) is written as x 5 and
    // y -10, a turn of 30 as angle -30.
    std::vector<double> signs;
    // The values of a bone at rest. Their number is also the number of values that readKeys()
    // expects in a key.
    json rest;
};
const std::vector<Kind> kKinds = {{"turn", "rotate", {"angle"}, {-1}, json::array({0})},
                                  {"move", "translate", {"x", "y"}, {1, -1}, json::array({0, 0})},
                                  {"stretch", "scale", {"x", "y"}, {1, 1}, json::array({1, 1})}};

// Ways from one key to the next. "faster" is how things fall, "slower" how they rise.
const std::map<std::string, json> kCurves = {{"soft", {0.37, 0, 0.63, 1}},
                                             {"faster", {0.333, 0, 0.667, 0.333}},
                                             {"slower", {0.333, 0.667, 0.667, 1}},
                                             {"even", nullptr},
                                             {"hold", "stepped"}};

// Four decimals are kept: 0.123456 becomes 0.1235.
double rounded(double value) {
    return std::round(value * 10000) / 10000;
}

// The bone that a group draws: "mouth@open" is another picture of "mouth".
std::string boneOf(const Group& group) {
    // Without an "@" find() gives npos, and substr() then returns the whole id.
    return group.id.substr(0, group.id.find('@'));
}

struct Key {
    double time = 0;
    json values;  // or the name of a picture
    json curve = "soft";
};

struct Length {
    double seconds = 0;
    bool loops = false;
    bool stays = false;  // in its last pose
};

// A way from key to key in two pieces, each a way of its own.
struct Cut {
    double way;  // that was made by then
    json before, after;
};
// The curve is a cubic Bezier from (0, 0) to (1, 1) with time as its x. Halving finds the t at
// which x is `time`; de Casteljau's points between points then give both pieces, and each is
// stretched to the unit square again. "soft" cut at 0.5 has made half its way, with 0.37, 0,
// 0.685, 0.5 before the cut and 0.315, 0.5, 0.63, 1 after it.
Cut cutCurve(const json& curve, double time) {
    // A held value has made none of its way until the next key comes. Without control points the
    // way is even, so its share equals that of the time.
    if (curve == "stepped") return {0, curve, curve};
    if (!curve.is_array()) return {time, curve, curve};
    const Point a{curve[0], curve[1]}, b{curve[2], curve[3]};
    const auto between = [](Point from, Point to, double share) {
        return Point{std::lerp(from.x, to.x, share), std::lerp(from.y, to.y, share)};
    };
    double low = 0, high = 1;
    for (;;) {
        const double t = (low + high) / 2;
        const Point start = between({0, 0}, a, t), middle = between(a, b, t), end = between(b, {1, 1}, t);
        const Point left = between(start, middle, t), right = between(middle, end, t);
        const Point cut = between(left, right, t);
        // This takes twenty halvings. Until then the points serve only to choose the half to go on
        // with.
        if (high - low > 1e-6) {
            (cut.x < time ? low : high) = t;
            continue;
        }
        // A piece that has no length in time or in value cannot be stretched, so its share is 0
        // instead of a division by almost nothing.
        const auto share = [](double part, double whole) {
            return std::abs(whole) > 1e-6 ? rounded(part / whole) : 0;
        };
        return {cut.y,
                {share(start.x, cut.x), share(start.y, cut.y), share(left.x, cut.x), share(left.y, cut.y)},
                {share(right.x - cut.x, 1 - cut.x), share(right.y - cut.y, 1 - cut.y),
                 share(end.x - cut.x, 1 - cut.x), share(end.y - cut.y, 1 - cut.y)}};
    }
}

// Made for one use: skeleton() fills the members, and `faults` is complete only when it has
// returned. The drawing is kept by reference and must outlive the reader.
class Reader {
  public:
    Reader(fs::path file, const Drawing& drawing) : file(std::move(file)), drawing(drawing) {}

    json skeleton() {
        try {
            // Ordered, because a bone must stand after the one it hangs on, and plain json would
            // sort the names. Comments in the file are allowed.
            const ordered_json puppet = ordered_json::parse(readFile(file), nullptr, true, true);
            readBones(puppet.at("bones"));
            readParts();
            for (const auto& [name, animation] : puppet.at("animations").items())
                animations[name] = readAnimation(name, animation);
        } catch (const json::exception& error) {
            // A missing or mistyped entry ends the reading here; the result below is then put
            // together from what had been read.
            faults.push_back(file.string() + ": " + error.what());
        }
        json skinBySlot = json::object();
        // While reading, pictures are kept by bone, since that is what the ids of groups name. The
        // skeleton wants them by slot, whose name may carry settings as well.
        for (const auto& [bone, pictures] : skin.items()) skinBySlot[slotNames[bone]] = pictures;
        return {{"skeleton", {{"width", width}, {"height", height}, {"config", ""}}},
                {"bones", bones},
                {"slots", slots},
                {"skins", {{"default", skinBySlot}}},
                {"events", events},
                {"animations", animations}};
    }

    std::vector<std::string> faults;

  private:
    void fault(const std::string& where, const std::string& reason) {
        faults.push_back(file.string() + ": " + where + ": " + reason);
    }

    void readBones(const ordered_json& list) {
        for (const auto& [name, bone] : list.items()) {
            const std::string on = bone.value("on", name == "root" ? "" : "root");
            const Point at{bone.at("at").at(0), bone.at("at").at(1)};
            // True in two cases: the first bone is not "root", or a later one is.
            if (places.empty() != (name == "root")) fault(name, "\"root\" comes first");
            if (!on.empty() && !places.contains(on)) fault(name, "no bone \"" + on + "\" stands before it");
            const Point parent = on.empty() ? at : places[on];
            places[name] = at;
            const std::string settings = bone.value("settings", "");
            slotNames[name] = settings.empty() ? name : name + ";" + settings;
            // Places are absolute in the drawing but relative to the parent in the skeleton, with
            // y turned over: a bone at (130, 150) on a parent at (100, 200) gets 30 and 50. The
            // root is measured from itself and gets 0 and 0.
            bones.push_back({{"name", name}, {"x", at.x - parent.x}, {"y", parent.y - at.y}});
            if (!on.empty()) bones.back()["parent"] = on;
        }
    }

    // Each group is a picture of its bone; they lie over one another as in the drawing.
    void readParts() {
        double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
        for (const Group& group : drawing.groups()) {
            if (group.id == "preview") continue;
            const std::string bone = boneOf(group);
            if (!places.contains(bone)) {
                faults.push_back(drawing.where(group) + "there is no such bone in " +
                                 file.filename().string());
                continue;
            }
            // The first group of a bone makes its slot, so that group decides at what depth all
            // pictures of the bone lie.
            if (!skin.contains(bone)) {
                slots.push_back({{"name", slotNames[bone]}, {"bone", bone}});
                // The skeleton starts with the picture that has the bone's own name. If there is
                // none, the slot starts without a picture.
                if (drawing.find(bone)) slots.back()["attachment"] = bone;
            }
            // A picture is placed by its middle, measured from the bone: x 120 and width 40 give a
            // middle of 140, which is 10 to the right of a bone at 130.
            const Point middle{group.x + group.width / 2.0, group.y + group.height / 2.0};
            skin[bone][group.id] = {{"x", middle.x - places[bone].x},
                                    {"y", places[bone].y - middle.y},
                                    {"width", group.width},
                                    {"height", group.height}};
            left = std::min<double>(left, group.x), right = std::max<double>(right, group.x + group.width);
            top = std::min<double>(top, group.y), bottom = std::max<double>(bottom, group.y + group.height);
        }
        width = right - left, height = bottom - top;
    }

    json readAnimation(const std::string& name, const ordered_json& animation) {
        const Length length{animation.at("seconds"), animation.value("loop", false),
                            animation.value("stays", false)};
        json result = {{"bones", json::object()}, {"slots", json::object()}};
        for (const auto& [bone, moves] : animation.at("bones").items()) {
            const std::string where = name + ", " + bone;
            if (!places.contains(bone)) {
                fault(where, "there is no such bone");
                continue;
            }
            // A bone that is "like" another takes that one's keys and ignores its own, but "after"
            // is read from the bone itself. With "after", several bones can follow one another in
            // the same movement.
            const std::string like = moves.value("like", bone);
            const double after = moves.value("after", 0.0);
            const ordered_json none = ordered_json::object(), &rows = animation["bones"].value(like, none);
            // Borrowing goes one step deep: a bone that borrows cannot lend.
            if (rows.empty() || (like != bone && rows.contains("like")))
                fault(where, "\"" + like + "\" has no keys of its own here");
            for (const auto& [kind, keys] : rows.items()) {
                // These are settings, not movements. The lender's own delay is not passed on.
                if (kind == "like" || kind == "after") continue;
                const auto known = std::ranges::find(kKinds, kind, &Kind::name);
                const std::string here = where + ", " + kind;
                // For a bone without pictures "show" ends in the last branch as a fault, since
                // kKinds does not know it.
                if (kind == "show" && skin.contains(bone)) {
                    const json rest = json::array({skin[bone].contains(bone) ? bone : ""});
                    for (const Key& key : readKeys(here, keys, rest, length, after)) {
                        if (key.values[0] != "" && !skin[bone].contains(key.values[0]))
                            fault(here, "no group draws " + key.values[0].dump());
                        // The curve of the key is left out, as one picture cannot glide into
                        // another.
                        result["slots"][slotNames[bone]]["attachment"].push_back(
                            {{"time", key.time}, {"name", key.values[0]}});
                    }
                } else if (known != kKinds.end()) {
                    for (const Key& key : readKeys(here, keys, known->rest, length, after))
                        result["bones"][bone][known->written].push_back(written(key, *known));
                } else {
                    fault(here, "a bone can turn, move and stretch, and show its pictures");
                }
            }
        }
        if (animation.contains("events")) result["events"] = readEvents(name, animation["events"], length);
        return result;
    }

    // Each is a time, a name, and perhaps a text.
    json readEvents(const std::string& where, const json& list, Length length) {
        json keys = json::array();
        for (const json& entry : list) {
            const double time = entry.at(0);
            const std::string name = entry.at(1);
            if (time < 0 || time > length.seconds) fault(where, "the event " + name + " lies outside it");
            // The skeleton lists each event once by name, however often the animations use it.
            events[name] = json::object();
            keys.push_back({{"time", time}, {"name", name}});
            if (entry.size() > 2) keys.back()["string"] = entry[2].get<std::string>();
        }
        return keys;
    }

    static json written(const Key& key, const Kind& kind) {
        json result = {{"time", key.time}};
        // Adding 0.0 turns the -0 that a negative sign makes of 0 into a plain 0.
        for (size_t i = 0; i < kind.values.size(); ++i)
            result[kind.values[i]] = key.values[i].get<double>() * kind.signs[i] + 0.0;
        // Null means an even way, which is written by leaving the curve out.
        if (!key.curve.is_null()) result["curve"] = key.curve;
        return result;
    }

    // The keys from the start to the end of the animation.
    std::vector<Key> readKeys(const std::string& where, const json& list, const json& rest, Length length,
                              double after) {
        // An entry holds the time, then as many values as `rest` has, then perhaps a curve. If it
        // is too short, at() throws, and skeleton() reports it.
        std::vector<Key> keys;
        for (const json& entry : list) {
            Key key{.time = entry.at(0)};
            for (size_t i = 0; i < rest.size(); ++i) key.values.push_back(entry.at(i + 1));
            if (entry.size() > rest.size() + 1) key.curve = entry[rest.size() + 1];
            // A name is replaced by its control points, and a list of four is taken as it stands.
            // "even" becomes null, which passes because the name was found.
            if (const auto known = kCurves.find(key.curve.is_string() ? key.curve.get<std::string>() : "");
                known != kCurves.end())
                key.curve = known->second;
            else if (!key.curve.is_array() || key.curve.size() != 4)
                fault(where, "no way from key to key is called " + key.curve.dump());
            // Times must grow strictly. Both 0 and the full length are allowed.
            if (key.time < 0 || key.time > length.seconds || (!keys.empty() && key.time <= keys.back().time))
                fault(where, "the key at " + entry[0].dump() + " does not lie between its neighbours");
            keys.push_back(std::move(key));
        }
        if (keys.empty()) fault(where, "has no keys");
        if (after && !length.loops) fault(where, "only in a loop can a bone come \"after\" another");
        // rested() and closed() need at least one key and keys in order. After any fault so far,
        // even in another animation, they are therefore not called.
        if (!faults.empty()) return keys;
        return length.loops ? closed(std::move(keys), length.seconds, after)
                            : rested(where, std::move(keys), length, rest);
    }

    // What plays once rests before its first key and after its last one.
    std::vector<Key> rested(const std::string& where, std::vector<Key> keys, Length length,
                            const json& rest) {
        // "stepped" holds the rest pose until the first key instead of gliding towards it.
        if (keys.front().time > 0) keys.insert(keys.begin(), {0, rest, "stepped"});
        // Copied, because adding a key below can move the others in memory.
        const json last = length.stays ? keys.back().values : rest;
        // If the keys end early, the bone goes back to rest along the curve of its last key, or
        // keeps its pose when it "stays".
        if (keys.back().time < length.seconds) keys.push_back({length.seconds, last, nullptr});
        // The keys added above fit by themselves, so this catches a written key at the very start
        // or end that is not at rest.
        if (keys.front().values != rest || keys.back().values != last)
            fault(where, "what plays once begins and ends at rest, " + rest.dump());
        return keys;
    }

    // A loop goes on from its last key to its first; `after` lets all of it happen later.
    static std::vector<Key> closed(std::vector<Key> keys, double seconds, double after) {
        // The end of one round is the start of the next. The key at the end is made anew below,
        // from whatever stands at 0 after the shift.
        if (keys.back().time == seconds) keys.pop_back();
        // In a loop of 2 seconds, a key at 1.8 that comes 0.5 later lands at 0.3. The keys then
        // need sorting, as some have wrapped round and others have not.
        for (Key& key : keys) key.time = rounded(std::fmod(key.time + after, seconds));
        std::ranges::sort(keys, {}, &Key::time);
        // Copied, because insert() below moves the keys.
        Key first = keys.front();
        if (first.time > 0) {
            Key& last = keys.back();
            // No key falls on the seam, so the way from the last key to the first one of the next
            // round is cut there. With keys at 1.5 and 0.5 in a loop of 2 seconds, the seam lies
            // at 0.5 of that way's time.
            const Cut cut = cutCurve(last.curve, (seconds - last.time) / (seconds - last.time + first.time));
            Key start{0, last.values, cut.after};
            // Numbers are mixed by the share of the way made at the seam. Names of pictures cannot
            // be mixed, so the last picture stays until the first key.
            for (size_t i = 0; i < start.values.size(); ++i)
                if (const json& from = last.values[i]; from.is_number())
                    start.values[i] = rounded(std::lerp(from.get<double>(), first.values[i], cut.way));
            // Must come before insert(), which makes the reference `last` invalid.
            last.curve = cut.before;
            keys.insert(keys.begin(), start);
            first = start;
        }
        // The end repeats the start, so the loop closes without a jump.
        keys.push_back({seconds, first.values, nullptr});
        return keys;
    }

    const fs::path file;
    const Drawing& drawing;
    // Measured in the drawing, not from the parent. Also tells which bones exist.
    std::map<std::string, Point> places;
    std::map<std::string, std::string> slotNames;  // by bone
    // `skin` leads from a bone to the ids of its groups, and from each id to its place and size.
    json bones = json::array(), slots = json::array(), skin = json::object(), animations = json::object();
    json events = json::object();
    double width = 0, height = 0;
};

// What a puppet says about its atlas; null when it has none. The reader reports a damaged file.
json atlasOf(const fs::path& joints) {
    // With exceptions turned off, damaged text gives a discarded value, which is not an object.
    const json puppet = json::parse(readFile(joints), nullptr, false, true);
    return puppet.is_object() ? puppet.value("atlas", json()) : json();
}

void writePuppetAtlas(const Drawing& drawing, const HouseStyle& style, const json& atlas,
                      const fs::path& file) {
    // The ids of the groups that are to lie turned on the page.
    const json turned = atlas.value("turned", json::array());
    std::vector<AtlasPicture> pictures;
    // The names are the ids of the groups, the same as in the skin, so skeleton and atlas agree.
    for (const Group& group : drawing.groups())
        pictures.push_back({group.id, drawing.render(group, style),
                            std::find(turned.begin(), turned.end(), group.id) != turned.end()});
    writeAtlas(pictures, file);
}

}  // namespace

bool isPuppet(const fs::path& folder) {
    return fs::exists(folder / "puppet.svg") && fs::exists(folder / "puppet.json");
}

Job puppetJob(const fs::path& contentDir, const std::string& name, const fs::path& target,
              const std::shared_ptr<const HouseStyle>& style) {
    const fs::path folder = contentDir / "roles" / name;
    const fs::path joints = folder / "puppet.json";
    // Shared, because the closure below keeps a copy of the pointer and can run after this
    // function has returned.
    const auto drawing = std::make_shared<const Drawing>(folder / "puppet.svg");
    Job job{.name = "roles/" + name + "/puppet",
            .sources = {drawing->path(), joints, contentDir / "house.css"},
            .settings = std::string(pictureCode) + puppetCode,
            .outputs = {target / "export/skeleton.json"}};
    for (const Group& group : drawing->groups())
        job.outputs.push_back(target / "images" / pictureName(group));
    // Read before the job runs, since it decides whether the atlas and its page belong to the
    // outputs.
    const json atlas = atlasOf(joints);
    if (atlas.is_object())
        job.outputs.insert(job.outputs.end(),
                           {target / "export/skeleton.atlas", target / "export/skeleton.png"});
    job.run = [=] {
        std::vector<std::string> faults = drawing->faults(*style);
        for (const Group& group : drawing->groups()) {
            writePicture(drawing->render(group, *style), target / "images" / pictureName(group));
            std::ranges::move(edgeFaults(*drawing, group, *style), std::back_inserter(faults));
        }
        if (atlas.is_object()) writePuppetAtlas(*drawing, *style, atlas, target / "export/skeleton.atlas");
        Reader reader(joints, *drawing);
        // skeleton() has to run before `faults` is collected in the next line, as it is what fills
        // them.
        writeFile(target / "export/skeleton.json", reader.skeleton().dump(1));
        std::ranges::move(reader.faults, std::back_inserter(faults));
        if (!faults.empty()) throw Faults(std::move(faults));
    };
    return job;
}

}  // namespace content
