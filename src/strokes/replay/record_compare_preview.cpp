#include "strokes/replay/record_compare_preview.h"

#include <algorithm>

#include "lib/system/screen.h"

namespace ruxi {

namespace {

constexpr double restBetweenTurns = 300, restBeforeStickers = 500;

}  // namespace

void RecordComparePreview::build() {
    const Screen area = screen();
    const Ref<Rect> panel = createReplayPanel(*this);
    // Both halves show the whole sheet, which may be larger than the screen.
    const Vec2 own = loadDrawing(path_, folder_).value_or(DrawingDocument{}).info.canvasSize;
    const Vec2 sheet{std::max(own.x, area.RW), std::max(own.y, area.RH)};
    const auto half = [&area, sheet](double y, std::array<int, 2> drawSpeed) {
        return ReplayPopupOptions{.place = Vec2{area.CX, y},
                                  .scaleValue = std::min(area.RW / sheet.x, area.RH / 2 / sheet.y),
                                  .width = sheet.x,
                                  .height = sheet.y,
                                  .drawSpeed = drawSpeed,
                                  .manualStep = true,
                                  .isBare = true};
    };
    drawing_ = createIn<MultitouchRecordPreview>(*this, half(area.B - area.RH / 4, {5, 10}), path_, folder_);
    course_ = createIn<RecordPreview>(*this, half(area.T + area.RH / 4, {10, 20}),
                                      besides(path_, "course.json"), folder_, true);
    createIn<Rect>(*this, area.CX, area.CY, area.RW, 8)->setFillColor(0, 0, 0);
    for (ReplayPopup* each : std::array<ReplayPopup*, 2>{course_.get(), drawing_.get()}) {
        each->showPhotos(drawing_->info().photos);
        each->addOrientationListener();
    }
    createCloseButton(*this, *panel, context_, [this] { onClose([this] { removeSelf(); }); });
    takeTurns();
}

void RecordComparePreview::takeTurns() {
    course_->onStepComplete.add(
        [this] { context_.timerMgr.setTimeout(restBetweenTurns, [this] { letDrawingGo(); }); });
    drawing_->onStepComplete.add(
        [this] { context_.timerMgr.setTimeout(restBetweenTurns, [this] { course_->playNextStep(); }); });
    course_->onAllComplete.add([this] {
        finish(isCourseDone_, [this] {
            drawing_->setManualStep(false);
            letDrawingGo();
        });
    });
    drawing_->onAllComplete.add([this] {
        finish(isDrawingDone_, [this] {
            course_->setManualStep(false);
            course_->playNextStep();
        });
    });
}

void RecordComparePreview::letDrawingGo() {
    std::exchange(hasDrawingBegun_, true) ? drawing_->playNextStep() : drawing_->play();
}

void RecordComparePreview::finish(bool& isDone, const std::function<void()>& letOtherGo) {
    if (std::exchange(isDone, true)) return;
    if (isCourseDone_ && isDrawingDone_)
        context_.timerMgr.setTimeout(restBeforeStickers, [this] { drawing_->showAttachments(); });
    else
        letOtherGo();
}

void RecordComparePreview::stop() {
    context_.timerMgr.cancelAll();
    course_->stop();
    drawing_->stop();
}

void RecordComparePreview::onClose(Callback<> done) {
    stop();
    fadeOut(this, context_.transMgr, std::move(done));
}

}  // namespace ruxi
