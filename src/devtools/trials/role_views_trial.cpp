/*
 * Shows one role in four views, as cards in two rows, and three walkers below them. init builds
 * all of these before it adds the controls, whose actions use the views and walkers kept in the
 * fields. Fit and start act on the placeholder, analyse writes how the placeholder and the layout
 * group their parts, and wave plays on every walker.
 */
#include "devtools/trials/role_views_trial.h"

#include "engine/dialogs/house_look.h"
#include "engine/display/container.h"
#include "skeleton/variants/role_files.h"
#include "spare/skeletons/atlas_loader.h"
#include "spare/skeletons/spine_dinosaur.h"

namespace ruxi::devtools {

namespace {

constexpr Vec2 cardSize{640, 420};

// The view of each part must be a Rect, since the result of the cast is used without a test.
void revealFrames(const std::vector<RolePart>& parts, const Colour& colour) {
    for (const RolePart& part : parts) {
        part.view->isVisible = true;
        part.view.as<Rect>()->fill = colour;
    }
}

// Two bones named arm and hand give "arm + hand"; an empty list gives an empty text.
std::string namesOf(const std::vector<RolePart>& parts) {
    std::string names;
    for (const RolePart& part : parts) names += (names.empty() ? "" : " + ") + part.bone();
    return names;
}

}  // namespace

void RoleViewsTrial::init(const std::any&) {
    addStages();
    addWalkers();
    addControl("fit", [this] { placeholder_->prepareToFit(); });
    addControl("start", [this] { placeholder_->prepareToStart(); });
    addControl("analyse", [this] { analyse(); });
    addControl("wave", [this] {
        for (const Ref<SpineAnimation>& walker : walkers_) {
            // The wave is played without a loop, and the walk is then asked for again on the same
            // track 0, so that the walker does not stay without its walk.
            walker->play(0, "wave");
            walker->latePlay(0, "walk", {.loop = true});
        }
    });
}

void RoleViewsTrial::addStages() {
    placeholder_ = createIn<spare::SpinePlaceholder>(layer(), "stage");
    placeholder_->prepareToFit();
    // Grey dots would be lost at this size.
    for (const RolePart& part : placeholder_->parts())
        part.object.as<spare::PartNode>()->outline.as<Shape>()->setFillColor(0, 0, 0);
    layout_ = createIn<spare::SpineLayout>(layer(), "stage", true);
    revealFrames(layout_->paperComponents(), Colour::fromHex("#FFE59B"));
    revealFrames(layout_->cutComponents(), Colour::fromHex("#9BD6F2"));
    // The order decides which card a view gets. The placeholder and the layout were made earlier
    // because the controls need them later; the other two are used only here.
    const std::pair<const char*, Ref<SpineRole>> views[] = {
        {"placeholder", placeholder_},
        {"dinosaur",
         createIn<spare::SpineDinosaur>(layer(), "stage", spare::DinosaurOptions{.isStatic = true})},
        {"layout", layout_},
        {"combine", createIn<spare::SpineCombine>(layer(), "stage")}};
    for (int i = 0; i < std::ssize(views); ++i) {
        const auto& [caption, role] = views[i];
        // The remainder picks the column and the quotient the row: 0 goes to (406, 490), 1 to
        // (1130, 490), 2 to (406, 1010) and 3 to (1130, 1010).
        const Vec2 place{i % 2 ? 1130.0 : 406.0, i / 2 ? 1010.0 : 490.0};
        const Ref<Container> card = createIn<Container>(layer(), place.x, place.y, cardSize.x, cardSize.y);
        createIn<Rect>(*card, 0, 0, cardSize.x, cardSize.y);
        // The role was created in the layer and goes into the card only now, after the plate, so
        // that the plate lies behind it. Its y of 150 counts from the card.
        card->insert(role);
        role->scale(0.32, 0.32);
        role->y = 150;
        // Half a card is 210, and 35 more puts the first caption at y 735, just below its card.
        addCaption(caption, place + Vec2{0, cardSize.y / 2 + 35});
    }
}

void RoleViewsTrial::addWalkers() {
    // The same role is built three times, and only the options differ. The atlas has no fallback:
    // its parts must load for the trial to be built.
    const std::pair<const char*, SpineOptions> looks[] = {
        {"pictures", {}},
        {"atlas",
         {.parts = spare::loadAtlasParts("skeleton.atlas", roleFolder("walker") + "/export").value()}},
        {"batched", {.skeletonMode = SkeletonMode::batchedMesh}}};
    Vec2 place{308, 1770};
    for (const auto& [caption, options] : looks) {
        const Ref<SpineAnimation> walker = createIn<SpineAnimation>(layer(), "walker", options);
        walker->scale(0.42, 0.42);
        walker->translate(place.x, place.y);
        walker->mixAll();
        walker->play(0, "walk", {.loop = true});
        walkers_.push_back(walker);
        addCaption(caption, place + Vec2{0, 50});
        // The walkers stand at x 308, 768 and 1228.
        place.x += 460;
    }
}

void RoleViewsTrial::addCaption(const std::string& text, Vec2 place) {
    createIn<Text>(layer(), {.text = text, .x = place.x, .y = place.y, .size = 44, .colour = house::ink});
}

void RoleViewsTrial::analyse() {
    std::string groups;
    // Groups are parted by commas and the bones in them by plus signs, as in "arm + hand, head".
    for (const std::vector<RolePart>& group : placeholder_->analyse())
        groups += (groups.empty() ? "" : ", ") + namesOf(group);
    showLine("painted together: " + groups);
    for (const auto& [paper, parts] : layout_->analyse())
        showLine("cut from " + paper.bone() + ": " + namesOf(parts));
}

}  // namespace ruxi::devtools
