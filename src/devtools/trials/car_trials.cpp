/*
 * Opens the car page in two ways: on a random course, or as a free page with wheel and sticker
 * steps. On the free page each step's prepare function switches the canvas mode, the selected tab
 * and the manager that is visible, and the wheel manager calls back when the way to the next step
 * has to be judged again. Painting a wheel borrows the page's tools for a popup, and closing that
 * popup leads back to the wheel step.
 */
#include "devtools/trials/car_trials.h"

#include "app/car/painting/draw_wheel_layer.h"
#include "app/car/painting/wheel_picker.h"
#include "app/car/scene_draw/custom_page.h"
#include "devtools/trials/trial_button.h"
#include "lib/config/app.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

using car::AttachmentPickerGroup, car::CanvasLayer, car::CustomPage, car::CustomPageOptions,
    car::DrawWheelLayer, car::SceneDraw, car::WheelManager, car::WheelPickerView, car::courses,
    car::newestCar;

using Mode = CanvasLayer::Mode;

// These are positions in the tab list, so they have to follow the order in which addTabs appends,
// after the paint tab.
enum Tab { paintTab, wheelTab, stickerTab };

class ToolsPage : public CustomPage {
  public:
    using CustomPage::CustomPage;

    // The strokes of the attachments go first, so that saving starts with none of them showing.
    void saveToFile(std::function<void(bool)> done) override {
        attachmentMgr_->hideAllStroke();
        CustomPage::saveToFile(std::move(done));
    }

  protected:
    // Creates the managers before their pickers, which take them by reference. The steps and
    // prepareToDraw use the same members, so they may run only after this.
    void addTabs(std::vector<PageTab>& tabs) override {
        wheelMgr_ = createIn<WheelManager>(*this, scene_, canvasLayer().wheels(), [this] { checkWheels(); });
        attachmentMgr_ = createIn<AttachmentManager>(*this, scene_, canvasLayer());
        wheelPicker_ = createIn<WheelPickerView>(*pickersGroup_, *this, *wheelMgr_, [this] { paintWheel(); });
        const auto stickers = createIn<AttachmentPickerGroup>(*pickersGroup_, *this, *attachmentMgr_);
        stickers->adoptAttachments();
        tabs.push_back({"wheel", wheelPicker_});
        tabs.push_back({"attach", stickers});
    }

    void addSteps(std::vector<PageStep>& steps) override {
        steps.push_back({.prepare = [this] { prepareToWheel(); }, .canLeave = false});
        steps.push_back({.prepare = [this] { prepareToAttach(); }, .waitsForPage = false, .canLeave = false});
    }

    void prepareToDraw() override {
        wheelMgr_->hide();
        CustomPage::prepareToDraw();
    }

  private:
    void prepareToWheel() {
        attachmentMgr_->hide();
        canvasLayer().setMode(Mode::wheel);
        tabController_->selectTabByIndex(wheelTab);
        wheelMgr_->show();
        // Comes after setMode, because the check does nothing while the canvas is in another mode.
        checkWheels();
    }

    void prepareToAttach() {
        wheelMgr_->hide();
        canvasLayer().setMode(Mode::attach);
        tabController_->selectTabByIndex(stickerTab);
        attachmentMgr_->show();
    }

    // A wheel may still slide into place during another step, which has its own rule.
    void checkWheels() {
        if (canvasLayer().mode() == Mode::wheel)
            stepController_->setCanGoToNextStep(wheelMgr_->checkCanGotoNextStep());
    }

    void paintWheel() {
        // Only one popup at a time: the flag stays set until onClose, and further requests are
        // dropped.
        if (isPaintingWheel_) return;
        isPaintingWheel_ = true;
        DrawWheelLayer& popup =
            *createIn<DrawWheelLayer>(*this, std::string(course::defaultWheelPath), sound_);
        popup.show();
        // The popup was added last and would lie over the pickers, which are needed for painting
        // in it.
        bringToFront(pickersGroup_);
        stepController_->isVisible = false;
        paintTools_->setCanvasLayer(popup.canvas());
        tabController_->selectTabByIndex(paintTab);
        // The captured reference names the popup itself, not a local variable, so it holds until
        // the popup removes itself at the end of hide().
        popup.onComplete.add([this, &popup] {
            const Ref<Wheel> wheel = popup.generateWheel(*this);
            // Stands the wheel on the lower edge of the canvas: with yMax 1000 and a height of 200
            // its centre goes to 900.
            wheel->translate(canvasLayer().x, canvasLayer().getBounds().yMax - wheel->height() / 2);
            wheelPicker_->adopt(*wheel);
            wheelMgr_->drop(wheel);
            popup.hide([&popup] { popup.removeSelf(); });
        });
        popup.onClose.add([this] {
            isPaintingWheel_ = false;
            stepController_->isVisible = true;
            prepareToWheel();
        });
    }

    Ref<WheelManager> wheelMgr_;
    Ref<AttachmentManager> attachmentMgr_;
    Ref<WheelPickerView> wheelPicker_;
    bool isPaintingWheel_ = false;
};

}  // namespace

Ref<CustomPage> CarCourseTrial::createPage(CustomPageOptions options) {
    const std::vector<std::string> names = courses();
    // Replaces whatever scene name came in with the options.
    options.sceneName = random().pick(names);
    return SceneDraw::createPage(std::move(options));
}

Ref<CustomPage> CarToolsTrial::createPage(CustomPageOptions options) {
    const Ref<CustomPage> page = createIn<ToolsPage>(view(), std::move(options), *this);
    if (!app().config.testMode) return page;
    // The newest drawing is looked up at the tap, so one saved in the meantime is found. With none
    // saved, the tap does nothing.
    addTrialButton(view(), "reopen", {screen().CX, screen().T + 70}, [] {
        if (const std::optional<SavedDrawing> entry = newestCar())
            gotoSceneBehindLoading(scene_info::draw({.dataDir = entry->dataDir}));
    });
    return page;
}

}  // namespace ruxi::devtools
