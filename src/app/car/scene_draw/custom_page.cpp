#include "app/car/scene_draw/custom_page.h"

#include "app/car/document/car_config.h"
#include "app/car/document/car_fit.h"
#include "app/car/painting/draw_wheel_layer.h"
#include "lib/system/screen.h"

namespace ruxi::car {

void CustomPage::build() {
    name = "car page";
    sound_.init();
    entry_ = options_.opened ? SavedDrawing{options_.opened->entry.dataDir} : SavedDrawing::makeNew();
    pickersGroup_ = createIn<Group>(*this);
    paintTools_ = createIn<PaintTools>(*pickersGroup_);
    slide_.emplace(pickersGroup_, scene_.transMgr);
    addCar();
    addControllers();
    prepareToDraw();
}

void CustomPage::addCar() {
    constexpr double overBar = 70;
    const bool hasCourse = !options_.opened && isCourse(options_.sceneName);
    const double bottom = paintTools_->barTop() - overBar;
    canvasLayer_ = createIn<CanvasLayer>(*this, {hasCourse ? options_.sceneName : "", bottom});
    sendToBack(canvasLayer_);
    canvasLayer_->setBoundsBottom(paintTools_->barTop());
    if (options_.opened) canvasLayer_->restore(*options_.opened);
    canvasLayer_->onStrokeBegan.add([this] { hide(); });
    canvasLayer_->onStrokeEnded.add([this](double delay) { show(delay); });
    canvasLayer_->onPaintReady.add([this] { stepController_->setCanGoToNextStep(true); });
    scratchOn(canvasLayer_->canvas(), sound_);

    const Ref<Image> ground = createIn<Image>(*this, drawImages + "dottedLine.png", canvasLayer_->x, bottom);
    ground->setWidth(screen().RW);
    ground->anchorY = 1;
    sendToBack(ground);
    if (!hasCourse && !options_.opened) {
        const Ref<Image> hint =
            createIn<Image>(*this, drawImages + "car_shadow.png", canvasLayer_->x, bottom);
        hint->anchorY = 1;
        sendToBack(hint);
    }
    if (hasCourse)
        refDiagram_ =
            createIn<ReferenceDiagram>(*this, {courseFile(options_.sceneName, "template.png")}, scene_);
}

void CustomPage::addControllers() {
    std::vector<PageTab> tabs{{"color", paintTools_}};
    addTabs(tabs);
    tabController_ = createIn<TabController>(*this, scene_, tabs, pickersGroup_);

    const std::string images = "assets/images/scene/common/";
    StepControllerOptions steps{.steps = {{.prepare = [this] { prepareToDraw(); }}},
                                .onFinish = options_.onFinish,
                                .onHomeBack = options_.onBack,
                                .finish = images + "confirm.png",
                                .back = images + "back1.png",
                                .backstep = images + "back1.png",
                                .nextstep = images + "next.png"};
    addSteps(steps.steps);
    stepController_ = createIn<StepController>(*this, scene_, steps);
}

void CustomPage::prepareToDraw() {
    if (refDiagram_) refDiagram_->show();
    paintTools_->setCanvasLayer(canvasLayer_->canvas());
    canvasLayer_->setMode(CanvasLayer::Mode::draw);
    tabController_->selectTabByIndex(0);
    stepController_->setCanGoToNextStep(canvasLayer_->isPaintReady());
}

void CustomPage::hide() {
    stepController_->hide();
    slide_->out({.y = pickersGroup_->contentHeight()});
    if (refDiagram_) refDiagram_->adjust();
}

void CustomPage::show(double delay) {
    if (stepController_->isRemoved()) return;  // the page is going, and has ended the stroke
    stepController_->show(delay);
    if (refDiagram_) refDiagram_->resumeFromAdjust(delay);
    slide_->in({.delay = delay, .y = 0});
    bringToFront(pickersGroup_);
    bringToFront(stepController_);
}

void CustomPage::saveToFile(std::function<void(bool)> done) {
    CarDocument document = canvasLayer_->toData();
    putOnWheels(document);
    document.scene = options_.opened ? options_.opened->document.scene : options_.sceneName;
    Document whole{entry_, canvasLayer_->capturePictures()};
    whole.files.push_back({"data.json", encodeJson(toJson(document))});
    writeDocument(std::move(whole), std::move(done));
}

}  // namespace ruxi::car
