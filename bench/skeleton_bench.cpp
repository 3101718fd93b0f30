// What mixed and moving characters cost.

#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <vector>

#include "engine/app/engine.h"
#include "engine/display/shape.h"
#include "engine/files/folders.h"
#include "measure.h"
#include "skeleton/variants/combination.h"
#include "skeleton/view/spine_animation.h"

namespace ruxi {

namespace {

constexpr int boneCount = 20;

// The middle of many runs, in ms.
double middle(int runs, const std::function<void()>& work) {
    std::vector<double> times;
    for (int i = 0; i < runs; ++i) times.push_back(milliseconds(work));
    return median(times);
}

Ref<DisplayObject> rectangle(Group& group, const Skeleton&, const Slot& slot) {
    const auto& region = static_cast<const RegionAttachment&>(*slot.attachment);
    return createIn<Rect>(group, 0, 0, region.width, region.height);
}

// A character with a part on every bone, all in motion.
Json character(const std::string& look) {
    Json document = {{"bones", {{{"name", "root"}}}}, {"slots", Json::array()}};
    for (int i = 1; i < boneCount; ++i) {
        const std::string name = "b" + std::to_string(i);
        const std::string parent = i < 5 ? "root" : "b" + std::to_string(i - 4);
        document["bones"].push_back(
            {{"name", name}, {"parent", parent}, {"x", 20}, {"y", 10}, {"rotation", i}});
        document["slots"].push_back({{"name", name}, {"bone", name}, {"attachment", name + look}});
        document["skins"]["default"][name][name + look] = {{"width", 40}, {"height", 30}};
        Json& timelines = document["animations"]["walk"]["bones"][name];
        for (int key = 0; key <= 4; ++key) {
            timelines["rotate"].push_back({{"time", key * 0.25}, {"angle", key % 2 * 30}});
            timelines["translate"].push_back(
                {{"time", key * 0.25}, {"x", key % 2 * 5}, {"curve", {0.3, 0, 0.7, 1}}});
        }
    }
    return document;
}

void manyWalkers() {
    const SkeletonFile file = registerSkeleton("walker.json", character(""));
    std::vector<Ref<SpineAnimation>> walkers;
    for (int i = 0; i < 50; ++i) {
        walkers.push_back(create<SpineAnimation>(file.path, SpineOptions{.parts = rectangle}));
        walkers.back()->play(0, "walk", {.loop = true});
    }
    report("50 moving characters of 20 bones, each tick", middle(301, [] { engine().tick(); }), 2, "ms",
           "at most 1.00");
    clearStage();
}

// Part types of two bones each, from eight characters.
void writeRole(const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    Json bones = {{"bones", Json::array()}, {"dict", Json::object()}, {"config", Json::object()}};
    for (int i = 1; i < 5; ++i) {
        const std::string type = "b" + std::to_string(i);
        Json variants = {type};
        for (int number = 1; number < 8; ++number) variants.push_back(type + "@" + std::to_string(number));
        bones["bones"].push_back(variants);
        bones["dict"][type] = {type};
        bones["config"][type] = Json::object();
    }
    std::ofstream(folder / "bones.json") << encodeJson(bones);
    std::ofstream(folder / "skeleton.json") << encodeJson(character(""));
    for (int number = 1; number < 8; ++number)
        std::ofstream(folder / ("skeleton-" + std::to_string(number) + ".json"))
            << encodeJson(character("@" + std::to_string(number)));
}

void randomCharacter() {
    const Combination role(roleFolder("bench"));
    Ref<SpineAnimation> shown;
    const double time = middle(101, [&] {
        if (shown) shown->removeSelf();
        const SkeletonFile file = role.createCombinedJsonFile();
        shown = create<SpineAnimation>(file.path, SpineOptions{.parts = rectangle, .isStill = true});
    });
    report("a random character, mixed and shown", time, 30, "ms", "at most 1.00");
    clearStage();
}

}  // namespace

}  // namespace ruxi

int main() {
    using namespace ruxi;
    const std::string home = "/tmp/ruxi-skeleton-bench";
    Engine engine({.headless = true, .home = home});
    writeRole(home + "/resources/assets/spine/shape/bench/export");
    setBaseFolders(home, home + "/resources");
    manyWalkers();
    randomCharacter();
}
