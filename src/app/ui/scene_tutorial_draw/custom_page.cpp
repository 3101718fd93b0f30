#include "app/ui/scene_tutorial_draw/custom_page.h"

#include <utility>

#include "app/connect/base_step_controller.h"
#include "app/drawings/drawing_picture.h"
#include "engine/display/touches.h"
#include "lib/storage/storage_status.h"
#include "lib/system/screen.h"

namespace ruxi::tutorial_draw {

CustomPage::CustomPage(MyScene& scene, DrawingSound& sound, const TutorialDrawParams& params)
    : scene_(scene),
      sound_(sound),
      saver_(std::make_unique<DrawingSaver>(SavedDrawing{params.dataDir, params.type})),
      mode_(createDrawMode(params)),
      isDualDraw_(params.isDualDraw),
      hasOwnCharacter_(params.isOwnCharacter),
      inviterId_(params.originalDeviceId) {}

void CustomPage::build() {
    // A child can't help it: once is enough.
    saver_->onFailure = [this] {
        if (!std::exchange(hasToldOfFailure_, true)) showSaveFailure();
    };
    canvasLayer_ = mode_->createCanvasLayer(*this);
    mode_->load(*this, [this] {
        makeTools();
        onReady.emit();
    });
}

void CustomPage::makeTools() {
    canvasLayer_->cleanTheWorkspaceWhenDrawing();
    worktable_ = createIn<Worktable>(*this, *this, *canvasLayer_);
    isDualDraw_ ? makeDualSteps() : makeSteps();
    top_ = createIn<Group>(*this);
    makeColorPanelMask();
    mode_->start(*this);
}

void CustomPage::onRemove() {
    dualDraw_.reset();
    saver_.reset();  // when all is written: the next screen may read it
}

// --- Drawing, then placing stickers

void CustomPage::makeSteps() {
    stepController_ = createIn<StepController>(
        *this, scene_,
        StepControllerOptions{
            .steps = {{.prepare = [this] { prepareToDraw(); }},
                      {.prepare = [this] { prepareToAttach(); }, .waitsForPage = false, .canLeave = false}},
            .onFinish = [this] { onFinish.emit(); },
            .onHomeBack = [this] { onHomeBack.emit(); }});
}

// Stickers do not travel, so there is no step for them.
void CustomPage::makeDualSteps() {
    dualDraw_ = std::make_unique<DualDraw>(scene_, *canvasLayer_, saver_->packer(), inviterId_);
    stepController_ = createIn<connect::BaseStepController>(
        *this, scene_,
        StepControllerOptions{.steps = {{.prepare = [this] { prepareToDraw(); }}},
                              .onFinish = [this] { onFinish.emit(); },
                              .onHomeBack = [this] { onHomeBack.emit(); }},
        dualDraw_->base());
    dualDraw_->addConnectButton(*this);
}

void CustomPage::prepareToDraw() {
    worktable_->prepareToDraw();
    worktable_->show();
    canvasLayer_->prepareToDraw();
}

void CustomPage::prepareToAttach() {
    worktable_->prepareToAttach();
    worktable_->show();
    canvasLayer_->prepareToAttach();
}

bool CustomPage::showNextStep() {
    const bool canGo = !canvasLayer_->hasNoRecord();
    stepController_->hideBack();
    stepController_->setCanGoToNextStep(canGo);
    return canGo;
}

void CustomPage::hide() {
    stepController_->hide();
    mode_->hide();
}

void CustomPage::show(double delay) {
    stepController_->show(delay);
    mode_->show(delay);
}

// Over the tray: a hand that rests there while the child draws changes nothing. After
// three touches it was meant.
void CustomPage::makeColorPanelMask() {
    const Screen area = screen();
    const double top = canvasLayer_->getBounds().yMax;
    const Ref<Rect> mask = createIn<Rect>(*this, area.CX, (top + area.B) / 2, area.RW, area.B - top);
    mask->isVisible = false;
    mask->isHitTestable = true;
    mask->addTouchListener([this](TouchEvent& event) {
        if (!maskTouches_) return false;
        constexpr int meant = 3;
        if (++*maskTouches_ == meant) maskTouches_.reset();
        touches().cancelTouch(event);
        return true;
    });
}

// --- Keeping it

DrawingDocument CustomPage::document() const {
    return {canvasLayer_->toData(), canvasLayer_->fromTpl, canvasLayer_->editTimes};
}

void CustomPage::quickSave() {
    if (mode_->maySave() && !canvasLayer_->hasNoRecord()) saver_->quickSave(document());
}

Ref<Image> CustomPage::captureDraw() const {
    const Ref<CanvasTexture> picture = canvasLayer_->createPicture();
    if (!picture) return nullptr;
    return new Image(Picture(picture), picture->width(), picture->height());
}

void CustomPage::saveToFile(std::function<void(bool)> done) {
    for (MultitouchCanvas* canvas : {&canvasLayer_->outlineCanvas(), &canvasLayer_->colorCanvas()})
        canvas->endAllFingers();
    std::vector<DocumentFile> pictures;
    pictures.push_back(pictureFile("1.png", *canvasLayer_->outlineCanvas().texture()));
    pictures.push_back(pictureFile("2.png", *canvasLayer_->colorCanvas().texture()));
    pictures.push_back({"thumb.png", captureThumbnail(canvasLayer_->createPicture(32, thumbnailWidth))});
    DrawingDocument saved = document();
    ++saved.editTimes;
    saver_->save(saved, std::move(pictures), [this, done = std::move(done)](bool isSafe) {
        if (isSafe) ++canvasLayer_->editTimes;
        done(isSafe);
    });
}

void CustomPage::onSystemResume() {
    for (MultitouchCanvas* canvas : {&canvasLayer_->outlineCanvas(), &canvasLayer_->colorCanvas()})
        canvas->texture()->redraw();
    mode_->onSystemResume();
}

}  // namespace ruxi::tutorial_draw
