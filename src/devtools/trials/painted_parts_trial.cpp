/*
 * Lays out a page in three bands: five walkers that differ in how their parts are made, a row of
 * materials with a body that changes into another, and a character to fill and draw on. The first
 * two are there to look at, apart from the "cross" control, which runs the change again. The
 * character is handled by combinationMgr_, which the controls for filling, drawing and saving
 * call. What is saved goes under entry_, and "reopen" hands the folder of that entry to the
 * morphing screen.
 */
#include "devtools/trials/painted_parts_trial.h"

#include "app/courses/attachment_objects.h"
#include "app/courses/morphing_config.h"
#include "app/ui/scene_morphing/morphing.h"
#include "app/ui/scene_morphing/scene_morphing.h"
#include "devtools/trials/trial_button.h"
#include "engine/dialogs/house_look.h"
#include "engine/dialogs/toast.h"
#include "engine/display/text.h"
#include "lib/graphics/display.h"
#include "lib/graphics/material.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"
#include "skeleton/data/skeleton_json.h"

namespace ruxi::devtools {

namespace {

const Character character{"animal", {"view@2", "eye@1", "mouth@3"}};

// The middle of one of five columns.
double column(int index) {
    // Column 2 is the middle of the screen, and 0 and 4 lie 600 to its left and right.
    return screen().CX + 300 * (index - 2);
}

CutoutData sampleCutouts() {
    // Cut by an offset and a size, without vertices.
    const Cutout exact{
        .isAcurrateCut = true, .textureFile = "large/img_400", .offsetX = 200, .wh = {360, 430}};
    // The six vertices are two triangles that share the edge from (-190, -130) to (200, 120), and
    // together they make a four-sided piece.
    const Cutout free{
        .textureFile = "large/img_600",
        .vertices = {{-190, -130}, {170, -170}, {200, 120}, {-190, -130}, {200, 120}, {-130, 180}},
        .wh = {400, 360}};
    return {.dict = {{"body", exact}, {"head", free}}};
}

// The walker with a setting for the whole role.
SkeletonFile walkerOnPaper() {
    // The setting is put into the loaded document, which is registered under a path of its own.
    // The looks that ask for "walker" by name therefore stay without it.
    Json document = loadSkeletonDocument(jsonFileOf("walker"));
    document["skeleton"]["config"] = "walker;composite=multiply;paper=textures/large/img_500.jpg";
    return registerSkeleton(roleFolder("walker") + "/export/on_paper.json", std::move(document));
}

}  // namespace

void PaintedPartsTrial::onCreate() {
    addFullScreenColorBackground(view(), {1, 1, 1});
    addWalkers();
    addMaterials();
    addCharacter();
    addControls();
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void PaintedPartsTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void PaintedPartsTrial::addCaption(const std::string& text, Vec2 place) {
    const Ref<Text> caption = createIn<Text>(view(), {.text = text, .size = 36, .colour = house::ink});
    caption->translate(place.x, place.y);
}

// The skeleton and the parts of a look must name the same file. The last look uses the path from
// walkerOnPaper for both, as the setting is in that document.
void PaintedPartsTrial::addWalkers() {
    const SkeletonFile onPaper = walkerOnPaper();
    const struct {
        const char* caption;
        std::string skeleton;
        PartFactory parts;
    } looks[] = {{"shadows", "walker", attachmentObjects("walker")},
                 {"material", "walker", customAttachmentObjects("walker")},
                 {"cut out", "walker", customAttachmentObjects("walker", sampleCutouts())},
                 {"baked meshes", "walker", userMeshGroupAttachments("walker", sampleCutouts())},
                 {"composite", onPaper.path, compositePaints(onPaper.path)}};
    for (int i = 0; i < std::ssize(looks); ++i) {
        const auto walker =
            createIn<SpineAnimation>(view(), looks[i].skeleton, SpineOptions{.parts = looks[i].parts});
        walker->scale(0.4, 0.4);
        walker->translate(column(i), 490);
        walker->play(0, "walk", {.loop = true});
        addCaption(looks[i].caption, {column(i), 540});
    }
}

void PaintedPartsTrial::addMaterials() {
    constexpr double side = 240, y = 720;
    const std::string paper = morphing::getTexturePath("large/img_300");
    // Held in a Ref of its own, because the second sample is a sprite made from it.
    const Ref<Material> even = new Material(paper, side, side);
    const std::pair<const char*, Ref<Rect>> samples[] = {
        {"zoomEven", even},
        {"its sprite", even->createSpriteByMat()},
        {"clamp, shifted", new Material(paper, side, side, {TextureScale::clamp, {0.2, 0.1}})},
        {"under a picture",
         new CompositeMaterial(paper, roleFolder("walker") + "/images/head.png", side, side)}};
    for (int i = 0; i < std::ssize(samples); ++i) {
        // The samples were made without a parent, so they are inserted here.
        view().insert(samples[i].second);
        samples[i].second->translate(column(i), y);
        addCaption(samples[i].first, {column(i), y + 160});
    }
    // The four samples take columns 0 to 3, and this group the last one. Its scale of 0.2 brings
    // whole bodies down to the size of the row.
    crossing_ = createIn<Group>(view(), column(4), y);
    crossing_->scale(0.2, 0.2);
    addCaption("cross-over", {column(4), y + 160});
    crossOver();
}

// One body becomes another.
void PaintedPartsTrial::crossOver() {
    // Clears the body from the run before, so that presses don't pile them up.
    crossing_->removeChildren();
    const std::vector<Character> all = wholeCharacters(character.typeName);
    const PartialRenderOptions bodies{getTargetPartials(Combination(roleFolder(character.typeName)), "view")};
    // The target is the first character each time. The source is picked at random from the same
    // list, so it can be the same one, and then little is seen to change.
    const auto target = createIn<SpinePartialRender>(*crossing_, all[0].spineJsonPath, bodies);
    const auto source = createIn<SpinePartialRender>(*crossing_, random().pick(all).spineJsonPath, bodies);
    morphing::animateChangedPair(target->parts().front(), source->parts().front(), {}, transMgr);
    // The source was needed just for its part, and the target stays on the page.
    source->removeSelf();
}

void PaintedPartsTrial::addCharacter() {
    const Ref<SpinePartialRender> role = morphing::createCombinedRole(view(), character);
    role->name = "role";
    // The contents are centred before the role is fitted into 900 by 900 and moved, so that their
    // middle ends up at the given place.
    role->centreContents();
    zoomObject(*role, {900, 900});
    role->translate(screen().CX, 1400);
    // Made once for the page, so a later save goes to the same entry as the first.
    entry_ = SavedDrawing::makeNew();
    combinationMgr_.emplace(character.typeName);
    combinationMgr_->setTarget(role, character.combinationKey);
    combinationMgr_->loadBrushPreset(findBrushPreset(course::outlineBrush.preset));
    combinationMgr_->setBrushColor(morphing::colors[morphing::selectedSwatch]);
}

void PaintedPartsTrial::addControls() {
    const auto save = [this] {
        combinationMgr_->saveToFile(entry_, [](bool isSafe) { showToast(isSafe ? "saved" : "not saved"); });
    };
    const auto reopen = [this] { gotoSceneBehindLoading(scene_info::morphing({.dataDir = entry_.dataDir})); };
    const std::pair<const char*, std::function<void()>> controls[] = {
        {"fill", [this] { nextFill(); }},
        {"draw", [this] { combinationMgr_->prepareToDraw(); }},
        {"save", save},
        {"reopen", reopen},
        {"cross", [this] { crossOver(); }}};
    for (int i = 0; i < std::ssize(controls); ++i)
        addTrialButton(view(), controls[i].first, {column(i), screen().B - 90}, controls[i].second);
}

// Each press takes the next texture that has a picture.
void PaintedPartsTrial::nextFill() {
    // The list is gathered anew on each press and keeps the order of fillColors.
    std::vector<std::string> textures;
    for (const std::string_view name : morphing::fillColors)
        if (const std::string large = "large/" + std::string(name); morphing::findTexture(large))
            textures.push_back(large);
    // fill_ is raised before it is used, so the first press takes the second texture. With three
    // textures the order is 1, 2, 0.
    combinationMgr_->setFillColor(textures.at(++fill_ % textures.size()));
    combinationMgr_->prepareToColor();
}

}  // namespace ruxi::devtools
