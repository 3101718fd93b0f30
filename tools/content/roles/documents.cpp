/*
 * Turns roles and their figures into the JSON that the program reads, and tries out that JSON with
 * the program's own merging code. A figure becomes a skeleton whose bones are placed relative to
 * their parents with y pointing up, whereas figures have y pointing down. The check builds a
 * mixture twice, once by merging skeletons and once with mix(), and compares names, places and
 * order. A choice of figures has one entry for each part, in the order of the role's parts.
 */
#include "documents.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "../noise.h"
#include "skeleton/variants/bones_config.h"
#include "skeleton/variants/spine_tree.h"

using nlohmann::json;

namespace content {

namespace {

constexpr int kTriedMixtures = 24;

// The rules of exchange as the program takes them from bones.json.
std::shared_ptr<const ruxi::BonesData> rulesOf(const Role& role) {
    // Carries over the same two marks that bonesOf() writes as "core" and "subcore"; if they part
    // ways, mergeFaults() tests other rules than those written.
    auto rules = std::make_shared<ruxi::BonesData>();
    for (const Part& part : role.parts) {
        if (part.core) rules->config[part.type].core = "1";
        rules->config[part.type].isSubcore = part.carries;
    }
    return rules;
}

// Whether a merged skeleton has the same attachments in the same places and order.
bool isAlike(const json& skeleton, const std::vector<Placement>& placements) {
    // Adds up offsets along the tree, so a parent must stand before its children. The root names
    // no parent and starts from the fresh point at 0, 0 that the map makes for "".
    std::map<std::string, Point> places;
    for (const json& bone : skeleton["bones"]) {
        const Point parent = places[bone.value("parent", "")];
        places[bone["name"]] = {parent.x + bone.value("x", 0.0), parent.y - bone.value("y", 0.0)};
    }
    const auto same = [&](const json& slot, const Placement& placement) {
        const Point place = places[slot["bone"]];
        return slot["attachment"] == placement.attachment &&
               std::hypot(place.x - placement.middle.x, place.y - placement.middle.y) < 0.01;
    };
    // A missing or extra slot counts as a difference too, since ranges::equal needs equal lengths.
    return std::ranges::equal(skeleton["slots"], placements, same);
}

}  // namespace

json skeletonOf(const Role& role, const Figure& figure) {
    // With a single figure and 0 chosen for every part, mix() yields this figure unmixed.
    const Extent extent = extentOf(mix(role, {figure}, std::vector<int>(role.parts.size())));
    json bones = {{{"name", "root"}}}, slots = json::array(), skin = json::object();
    for (const Part& part : role.parts) {
        // Offsets are taken from the carrier, or from the figure's middle without one. A parent at
        // (50, 80) and a bone at (60, 50) give x 10 and y 30, as y changes its direction.
        const Point parent = part.on.empty() ? figure.root : figure.at(part.on).middle;
        for (const std::string& bone : part.bones) {
            const Point place = figure.at(bone).middle;
            bones.push_back({{"name", bone},
                             {"parent", part.on.empty() ? "root" : part.on},
                             {"x", place.x - parent.x},
                             {"y", parent.y - place.y}});
        }
    }
    // Slots follow the same list as the placements of mix(), so isAlike() can compare them pair by
    // pair.
    for (const std::string& bone : role.backToFront) {
        const std::string attachment = attachmentName(bone, figure.number);
        const Size size = figure.at(bone).size;
        slots.push_back({{"name", bone}, {"bone", bone}, {"attachment", attachment}});
        skin[bone][attachment] = {{"width", size.width}, {"height", size.height}};
    }
    return {{"skeleton", {{"width", extent.width()}, {"height", extent.height()}, {"config", ""}}},
            {"bones", bones},
            {"slots", slots},
            {"skins", {{"default", skin}}},
            {"animations", json::object()}};
}

json bonesOf(const Role& role) {
    json lists = json::array(), dict = json::object(), config = json::object();
    int order = 0;
    for (const Part& part : role.parts) {
        json variants = json::array();
        for (int i = 0; i < role.characters; ++i) variants.push_back(attachmentName(part.type, i));
        lists.push_back(std::move(variants));
        dict[part.type] = part.bones;
        json& rules = config[part.type];
        char zoom[32];
        std::snprintf(zoom, sizeof zoom, "%g", part.zoom);
        // Orders run 10, 20, 30 along the role's parts. This assignment replaces the whole object,
        // so the optional marks have to come after it.
        rules = {{"drawOrder", std::to_string(order += 10)}, {"drawScale", zoom}};
        if (part.core) rules["core"] = "1";
        if (part.carries) rules["subcore"] = "1";
        if (!part.drawn) rules["draw"] = "0";
    }
    return {{"bones", lists}, {"dict", dict}, {"config", config}};
}

// Largest width and height, smallest width and height of all mixtures.
json sizesOf(const Role& role, const std::vector<Figure>& figures) {
    double widest = 0, highest = 0, narrowest = 1e9, lowest = 1e9;
    std::vector<int> choice(role.parts.size());
    // Counts through all choices like an odometer whose first wheel turns fastest: two figures and
    // two parts give 00, 10, 01, 11. When the last wheel wraps too, `turned` reaches the number of
    // parts and the loop ends. The work grows as figures to the power of parts.
    for (size_t turned = 0; turned < choice.size();) {
        const Extent extent = extentOf(mix(role, figures, choice));
        widest = std::max(widest, extent.width()), narrowest = std::min(narrowest, extent.width());
        highest = std::max(highest, extent.height()), lowest = std::min(lowest, extent.height());
        for (turned = 0; turned < choice.size() && ++choice[turned] == int(figures.size()); ++turned)
            choice[turned] = 0;
    }
    // Rounds the largest outwards and the smallest inwards to zero, so whole numbers still enclose
    // every mixture.
    return {std::ceil(widest), std::ceil(highest), std::floor(narrowest), std::floor(lowest)};
}

std::vector<std::string> mergeFaults(const Role& role, const std::vector<Figure>& figures) {
    const std::shared_ptr<const ruxi::BonesData> rules = rulesOf(role);
    std::vector<ruxi::SpineTree> trees;
    for (const Figure& figure : figures) trees.emplace_back(skeletonOf(role, figure));
    std::vector<std::string> faults;
    // The fixed seed makes each run try the same mixtures, so a reported fault can be repeated.
    Random random(1);
    std::vector<int> choice(role.parts.size());
    for (int i = 0; i < kTriedMixtures; ++i) {
        for (int& number : choice) number = random.whole(0, int(figures.size()) - 1);
        // Starts from a copy of the first figure, which is why parts with choice 0 need no merge
        // below. After a failed merge `isGood` keeps the remaining ones from running.
        ruxi::SpineTree merged = trees[0];
        bool isGood = true;
        for (size_t p = 0; p < choice.size(); ++p) {
            const Part& part = role.parts[p];
            if (choice[p])
                isGood = isGood && ruxi::mergeVariant(merged, trees[choice[p]], part.bones,
                                                      ruxi::BonesConfig(rules, part.type));
        }
        if (isGood && isAlike(merged.toSkeletonJson(), mix(role, figures, choice))) continue;
        std::string name;
        for (const int number : choice) name += " " + std::to_string(number);
        faults.push_back((role.folder / "role.json").string() + ": the program cannot build the mixture" +
                         name);
    }
    return faults;
}

}  // namespace content
