/*
 * Puts together the page on which a character is traced, and writes the result to disk. build()
 * makes the role, the sheet, the row of bones, the tools and the step controller, in an order
 * where each finds what it needs. The row of bones then reports whether it is complete, and that
 * opens or closes the way to the next step. On saving, the bones' records and the sheet's strokes
 * go into one document.
 */
#include "devtools/recorder/custom_page.h"

#include "devtools/recorder/recorder_tools.h"
#include "engine/files/listing.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"
#include "lib/ui/tab_controller.h"

namespace ruxi::recorder {

void CustomPage::build() {
    name = "page";
    const Screen area = screen();
    const Ref<SpineRole> role = addRole();
    canvasLayer_ = createIn<CanvasManager>(*this, Vec2{area.RW, area.RH});
    // The sheet's origin is its centre, hence the move to the middle of the screen.
    canvasLayer_->translate(area.bounds().centre().x, area.bounds().centre().y);
    bones_ = createIn<DrawingWheelButtons>(*this, *canvasLayer_, *role, options_.character.bonesToDraw);
    recordButtons_ = createIn<Buttons>(*this, *bones_);
    addTools();
    stepController_ = createIn<StepController>(
        *this, scene_,
        StepControllerOptions{
            .steps = {{.prepare = [this] { prepareToDraw(); }}, {.waitsForPage = false, .canLeave = false}},
            .onFinish = options_.onFinish,
            .onHomeBack = options_.onBack});
    // Connected before a saved course is drawn, so that a signal sent meanwhile reaches the
    // controller.
    bones_->onChange.add([this](bool isComplete) { stepController_->setCanGoToNextStep(isComplete); });
    if (options_.character.savedItemInfo) edit(*options_.character.savedItemInfo);
    prepareToDraw();
}

Ref<SpineRole> CustomPage::addRole() {
    constexpr double belowTop = 150;
    const Ref<SpineRole> role = createIn<SpineNormal>(*this, options_.character.jsonPath);
    const Bounds box = role->contentBounds();
    // The upper edge of the role ends up 150 below the top of the screen.
    role->translate(screen().CX - box.centre().x, screen().T + belowTop - box.yMin);
    return role;
}

void CustomPage::addTools() {
    pickersGroup_ = createIn<Group>(*this);
    // The slide acts on the pickers' group, which therefore has to exist first.
    slide_.emplace(pickersGroup_, scene_.transMgr);
    const std::vector<PageTab> tabs{{"color", createIn<RecorderTools>(*pickersGroup_, *canvasLayer_)}};
    createIn<TabController>(*this, scene_, tabs, pickersGroup_);
}

void CustomPage::hide() {
    stepController_->hide();
    // Its own height downwards takes the group out of view; show() brings it back to 0.
    slide_->out({.y = pickersGroup_->contentHeight()});
}

void CustomPage::show(double delay) {
    stepController_->show(delay);
    slide_->in({.delay = delay, .y = 0});
    bringToFront(pickersGroup_);
}

void CustomPage::edit(const SavedItem& item) {
    // A file that can't be loaded becomes an empty document, which readCourse() turns down, and
    // the page starts without records.
    const std::optional<Course> course = readCourse(Data.loadJson(item.dataPath()).value_or(Json()));
    if (!course) return;
    bones_->edit(*course);
    // A loaded course may go on at once. The next onChange decides anew.
    stepController_->setCanGoToNextStep(true);
}

void CustomPage::prepareToDraw() {
    canvasLayer_->prepareToDraw();
    recordButtons_->show();
}

bool CustomPage::saveToFile() {
    constexpr double widestThumb = 896;
    SavedDataManager savedDataMgr(options_.character.typeName);
    const SavedItem item = savedDataMgr.createSavedItem();
    // getData() is an argument, so it runs before toData(). It commits open strokes while they can
    // still be given to a bone.
    const Json document{{"version", 1}, {"info", canvasLayer_->toData(bones_->getData())}};
    // A drawing 1792 wide is halved, and one of 600 is not enlarged.
    const double thumbScale = std::min(1.0, widestThumb / canvasLayer_->car().contentWidth());
    // Each step runs only if the ones before it worked. The item is registered last, so that the
    // list gets no course whose files are incomplete.
    const bool isSafe = makeFolder(item.dir) && saveObject(canvasLayer_->body(), item.bodyPath()) &&
                        saveObject(canvasLayer_->car(), item.thumbPath(), Folder::documents, thumbScale) &&
                        Data.save(item.dataPath(), document) &&
                        savedDataMgr.add(item.id, options_.character.name);
    // Removes whatever had been written to the new folder.
    if (!isSafe) deleteTree(item.dir);
    return isSafe;
}

}  // namespace ruxi::recorder
