// What mixed and moving characters cost.

#include "app/courses/spine_partial_render.h"
#include "engine/app/engine.h"
#include "engine/display/shape.h"
#include "measure.h"
#include "shown_stage.h"
#include "skeleton/variants/combination.h"
#include "skeleton/view/spine_animation.h"

namespace ruxi::skeleton_bench {

namespace {

constexpr int boneCount = 20;

Ref<DisplayObject> rectangle(Group& group, const Skeleton&, const Slot& slot) {
    // The cast is unchecked, so each slot must hold a region. It does here: character() gives its
    // attachments a width and a height but no type, which in Spine's format means a region.
    const auto& region = static_cast<const RegionAttachment&>(*slot.attachment);
    return createIn<Rect>(group, 0, 0, region.width, region.height);
}

// A character with a part on every bone, all in motion.
Json character() {
    Json document = {{"bones", {{{"name", "root"}}}}, {"slots", Json::array()}};
    for (int i = 1; i < boneCount; ++i) {
        const std::string name = "b" + std::to_string(i);
        // Bones 1 to 4 hang on the root and each later one on the bone four before it, as b9 on b5
        // on b1. That makes four limbs, three of five bones and one of four, and a parent is
        // listed before its children.
        const std::string parent = i < 5 ? "root" : "b" + std::to_string(i - 4);
        document["bones"].push_back(
            {{"name", name}, {"parent", parent}, {"x", 20}, {"y", 10}, {"rotation", i}});
        document["slots"].push_back({{"name", name}, {"bone", name}, {"attachment", name}});
        document["skins"]["default"][name][name] = {{"width", 40}, {"height", 30}};
        Json& timelines = document["animations"]["walk"]["bones"][name];
        // Keys at 0, 0.25, 0.5, 0.75 and 1 s swing between rest and 30 degrees. The fifth equals
        // the first, so the loop closes without a jump.
        for (int key = 0; key <= 4; ++key) {
            timelines["rotate"].push_back({{"time", key * 0.25}, {"angle", key % 2 * 30}});
            timelines["translate"].push_back(
                {{"time", key * 0.25}, {"x", key % 2 * 5}, {"curve", {0.3, 0, 0.7, 1}}});
        }
    }
    return document;
}

void manyWalkers(Engine& engine) {
    const SkeletonFile file = registerSkeleton("walker.json", character());
    for (int i = 0; i < 50; ++i) {
        const auto walker = create<SpineAnimation>(file.path, SpineOptions{.parts = rectangle});
        // Ten to a row, five rows: walker 23 stands at 150 + 3 * 130 = 540 and 300 + 2 * 350 =
        // 1000.
        walker->translate(150 + i % 10 * 130, 300 + i / 10 * 350);
        walker->play(0, "walk", {.loop = true});
    }
    ShownStage window;
    std::vector<double> times;
    for (int i = 0; i < 301; ++i)
        times.push_back(ownCost([&] {
            engine.tick();
            window.paint();
        }));
    report("tick and picture of 50 moving characters of 20 bones, main thread", median(times), "ms",
           atMost(2));
    clearStage();
}

// The one before is still shown while it is made, as in a change of screens.
void randomCharacter() {
    const Combination role(roleFolder("stickman3"));
    Ref<SpinePartialRender> shown;
    ShownStage window;
    std::vector<double> times;
    for (int i = 0; i < 101; ++i)
        times.push_back(cost([&] {
            const SkeletonFile file = role.createCombinedJsonFile();
            const auto next = create<SpinePartialRender>(
                file.path, PartialRenderOptions{.partials = getAllPartials(role), .renderFixed = true});
            next->translate(768, 1024);
            // Only the first round finds nothing to remove. The old one goes before the picture is
            // painted, so each picture holds one character, though both exist while the new one is
            // made.
            if (shown) shown->removeSelf();
            shown = next;
            window.paint();
        }));
    report("a random character, mixed and shown, with its first picture", median(times), "ms", atMost(30));
    clearStage();
}

const Bench bench("skeleton", [](const Options& options) {
    Engine engine(options);
    manyWalkers(engine);
    randomCharacter();
});

}  // namespace

}  // namespace ruxi::skeleton_bench
