/*
 * Runs a page on which a role is cut out of paper, coloured and drawn on, in three steps. The step
 * controller calls a prepare method for each step, which sets up the cut-out manager and selects
 * the matching tab. A stored drawing with parts opens at colouring, while a new or empty one
 * starts with cutting. Finishing saves the parts, their paints and a thumbnail, and leaves the
 * page only when the save succeeded.
 */
#include "spare/free_morphing/custom_page_free.h"

#include <algorithm>

#include "app/car/painting/paint_tools.h"
#include "app/courses/morphing_config.h"
#include "app/drawings/drawing_picture.h"
#include "app/ui/scene_morphing/morph_document.h"
#include "engine/dialogs/alert.h"

namespace ruxi::spare {

namespace {

// These are positions in the tabs list of addTabs(), so both must keep the same order.
enum Tab { cutTab, colorTab, drawTab };
// Steps count from 1 here: cutting is 1 and colouring 2, while the tab numbers above start at 0.
constexpr int colorStep = 2;
constexpr double toolsGap = 30, slideTime = 300;

// The eraser has its own place in the bar.
Palette crayons() {
    Palette palette{std::string(morphing::swatchImage)};
    // The index runs over the full colour list, eraser included, because selectedSwatch is
    // compared with it before the eraser is left out.
    for (int index = 0; index < std::ssize(morphing::colors); ++index)
        if (index != morphing::eraserSwatch)
            palette.entries.push_back({.color = std::string(morphing::colors[index]),
                                       .selected = index == morphing::selectedSwatch});
    return palette;
}

}  // namespace

Ref<morphing::Page> newFreePage(morphing::SceneMorphing& scene, const MorphingParams& params) {
    // Without a folder this is a new drawing. The result is null when the role cannot be cut out,
    // or when a stored drawing fails to load, and then no page is made.
    if (params.dataDir.empty()) {
        if (!canBeCutOut(params.roleName)) return nullptr;
        return createIn<CustomPageFree>(scene.view(), scene, SavedDrawing::makeNew("", "free_"),
                                        FreeMorph{params.roleName});
    }
    const SavedDrawing entry{params.dataDir};
    const std::optional<FreeMorph> morph = loadFreeMorph(entry);
    if (!morph) return nullptr;
    return createIn<CustomPageFree>(scene.view(), scene, entry, *morph);
}

void CustomPageFree::build() {
    name = "free page";
    cutScene_ = createIn<CutScene>(*this, morph_.roleName);
    // stepController_ does not exist yet; the callback reads it only when a cut happens.
    cutScene_->onCutoff.add([this] { stepController_->setCanGoToNextStep(true); });
    // The tabs need cutScene_ for its paper picker, and the prepare methods need both controllers,
    // so this order matters.
    addTabs();
    addSteps();
    cutoffMgr().deserialize(morph_.cutouts);
    // Checked after the stored cut-outs are loaded, as the parts decide which step comes first.
    if (cutoffMgr().partCount() == 0) return prepareToCut();
    // The buttons stay those of the first step, so the way home is open.
    prepareToColor();
    stepController_->setCurrentStep(colorStep, false);
    stepController_->setCanGoToNextStep(true);
}

void CustomPageFree::addTabs() {
    addPickersGroup();
    const auto paints = createIn<PaintPicker>(
        *pickersGroup_, [this](const std::string& texture) { cutoffMgr().setFillColor(texture); });
    const auto tools = createIn<car::PaintTools>(
        *pickersGroup_, {.palette = crayons(), .pitch = 150, .brushes = morphing::brushes, .size = 0.5});
    // Kept for deltaY(), which measures the free room above the tools.
    toolsTop_ = tools->contentBounds().yMin;
    cutoffMgr().setBrush(tools->brush());
    // The paper picker comes from cutScene_ but is shown as a tab, so it joins the other pickers
    // in their group.
    const Ref<DisplayObject> papers = &cutScene_->paperPicker();
    pickersGroup_->insert(papers);
    const std::vector<PageTab> tabs{{"cut", papers}, {"color", paints}, {"draw", tools}};
    tabController_ = createIn<TabController>(*this, scene_, tabs, pickersGroup_);
}

void CustomPageFree::addSteps() {
    const std::string images = "assets/images/scene/common/";
    stepController_ = createIn<StepController>(
        *this, scene_,
        StepControllerOptions{
            .steps = {{.prepare = [this] { prepareToCut(); }},
                      {.prepare = [this] { prepareToColor(); }, .canLeave = false},
                      {.prepare = [this] { prepareToDraw(); }, .waitsForPage = false, .canLeave = false}},
            .onFinish = [this] { finish(); },
            .onHomeBack = [this] { scene_.back(); },
            .finish = images + "next.png",
            .back = images + "back1.png",
            .backstep = images + "back1.png",
            .nextstep = images + "next.png",
            .confirm = images + "confirm.png",
            .breathes = true});
}

void CustomPageFree::prepareToCut() {
    cutScene_->prepareToCut();
    cutoffMgr().prepareToCut();
    // Going on needs at least one part. Coming back to this step with parts already cut leaves the
    // way open.
    stepController_->setCanGoToNextStep(cutoffMgr().partCount() > 0);
    tabController_->selectTabByIndex(cutTab);
}

void CustomPageFree::prepareToColor() {
    cutScene_->prepareToColor();
    cutoffMgr().prepareToColor();
    tabController_->selectTabByIndex(colorTab);
}

void CustomPageFree::prepareToDraw() {
    cutoffMgr().prepareToDraw();
    tabController_->selectTabByIndex(drawTab);
}

double CustomPageFree::deltaY() const {
    // Taking off cutScene_->y gives the bottom of the role as if the scene had not slid, so a
    // repeated call gives the same answer. With the tools at 700 and the role ending at 750, the
    // result is 700 - 30 - 750 = -80. After sliding there the role ends at 670, and 700 - 30 -
    // (670 + 80) is again -80.
    return toolsTop_ - toolsGap - (role().contentBounds().yMax - cutScene_->y);
}

void CustomPageFree::moveUp() {
    // A positive distance means there is room enough, and the scene then goes to 0 instead of
    // down.
    slideTo(std::min(deltaY(), 0.0));
}

void CustomPageFree::moveDown() {
    slideTo(0);
}

void CustomPageFree::slideTo(double y) {
    // An earlier slide may still be running, and two would pull the scene to different places.
    scene_.transMgr.cancel(cutScene_);
    scene_.transMgr.add(cutScene_, {.time = slideTime, .y = y});
}

void CustomPageFree::finish() {
    // Touches are stopped until the save reports back, so the drawing is not changed or finished
    // twice meanwhile.
    stepController_->stopTouch(true);
    // The captured reference keeps the page object alive until the save ends, even if it has left
    // the screen by then; in that case nothing more is done.
    saveToFile([self = Ref(this)](bool isSafe) {
        if (self->isRemoved()) return;
        self->stepController_->stopTouch(false);
        if (isSafe)
            self->scene_.back();
        else
            showAlert({.title = "!!", .message = "Not enough storage.", .buttons = {"Ok"}});
    });
}

void CustomPageFree::saveToFile(std::function<void(bool)> done) {
    std::vector<DocumentFile> pictures = cutoffMgr().getPaints();
    // The thumbnail is saved in the same list as the paints, so one result covers them all.
    pictures.push_back({morphing::thumbnailFile, captureThumbnail(cutoffMgr().cutoffGroup())});
    saveFreeMorph(entry_, {morph_.roleName, cutoffMgr().serialize()}, std::move(pictures),
                  scene_.afterSaving(entry_, std::move(done)));
}

}  // namespace ruxi::spare
