/*
 * Builds a page in one of two ways: around a CombinationScene for a new character, or around a
 * restored character that stands alone. Both hand their role to the same CombinationManager, which
 * later supplies the key and does the saving. build() sets up the character, then the tabs, then
 * the steps, and each stage uses what the one before has made.
 */
#include "app/ui/scene_morphing/custom_page.h"

#include "app/ui/scene_morphing/combination_scene.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"

namespace ruxi::morphing {

namespace {

// Room that a saved character leaves free: around it, and below that.
constexpr double savedRoleRoom = 390, savedRoleBottom = 771;

// Indices into the tabs, in the order in which addTabs() makes them.
enum Tab { startTab, fitTab };

}  // namespace

CustomPage::CustomPage(SceneMorphing& scene, const std::string& roleName)
    : SteppedPage(scene), roleName_(roleName), entry_(SavedDrawing::makeNew()), combinationMgr_(roleName) {}

// Members are initialised in the order of their declaration, so roleName_ is copied out of the
// document before that is moved into reopened_.
CustomPage::CustomPage(SceneMorphing& scene, SavedDrawing entry, MorphDocument document)
    : SteppedPage(scene),
      roleName_(document.character.typeName),
      entry_(std::move(entry)),
      reopened_(std::move(document)),
      combinationMgr_(roleName_) {}

void CustomPage::build() {
    name = "morphing page";
    if (reopened_)
        addSavedRole();
    else
        createIn<CombinationScene>(*this, scene_, roleName_, combinationMgr_);
    // Only now does the manager have a combination to compare with later. For a saved character
    // both sides of the comparison are empty, so isChanged() stays false.
    firstCombination_ = getCurrentCombinationKey();
    addTabs();
    addSteps();
    // Last, because preparing a step uses both controllers.
    stepController_->next();
}

void CustomPage::addSavedRole() {
    const Screen area = screen();
    // With a screen from 0 to 2000 and 1200 wide, the lower edge lies at 1229 and the role is
    // fitted into 810 by 839.
    const double bottom = area.B - savedRoleBottom;
    const Ref<SpinePartialRender> role = createCombinedRole(*this, reopened_->character);
    role->name = "role";
    role->centreContents();
    zoomObject(*role, {area.RW - savedRoleRoom, bottom - area.T - savedRoleRoom});
    // The contents are centred on the origin, so going up by half their height puts their lower
    // edge on the line.
    role->translate(area.CX, bottom - role->contentHeight() / 2);
    // Must precede restore(), which makes its parts from the role set here; setting a target
    // afterwards would throw the restored paintings away.
    combinationMgr_.setTarget(role, reopened_->character.combinationKey);
    combinationMgr_.restore(*reopened_, entry_.dataDir);
}

// Neither step has tools of its own: the tray belongs to the character.
void CustomPage::addTabs() {
    addPickersGroup();
    std::vector<PageTab> tabs;
    for (const char* name : {"start", "fit"}) {
        // Unfilled squares, there just to give each tab a view.
        const Ref<Rect> view = createIn<Rect>(*pickersGroup_, screen().CX, screen().B - 50, 100, 100);
        view->fill = Fill::none();
        tabs.push_back({name, view});
    }
    tabController_ = createIn<TabController>(*this, scene_, std::move(tabs), pickersGroup_);
}

void CustomPage::addSteps() {
    // The steps look up stepController_ when they run, not here, where it isn't assigned yet.
    const PageStep start{.prepare = [this] {
        stepController_->setCanGoToNextStep(false);
        tabController_->selectTabByIndex(startTab);
    }};
    const PageStep fit{.prepare = [this] { tabController_->selectTabByIndex(fitTab); },
                       .waitsForPage = false,
                       .canGoBack = false};
    stepController_ = createIn<StepController>(*this, scene_,
                                               StepControllerOptions{
                                                   .steps = {start, fit},
                                                   .onFinish = [this] { scene_.go(); },
                                                   .onHomeBack = [this] { scene_.back(); },
                                                   .backstep = "assets/images/scene/common/back1.png",
                                                   .breathes = true,
                                               });
}

CombinationKey CustomPage::getCurrentCombinationKey() const {
    // The manager does hold the saved character's key; it is held back here on purpose, and
    // isChanged() relies on that.
    return reopened_ ? CombinationKey() : combinationMgr_.currentCombinationKey();
}

void CustomPage::saveToFile(std::function<void(bool)> done) {
    combinationMgr_.saveToFile(entry_, scene_.afterSaving(entry_, std::move(done)));
}

}  // namespace ruxi::morphing
