/*
 * Plays a course and a drawing in two halves of the screen, by turns. build picks the layout and
 * scale, creates both halves in manual mode and lets takeTurns connect their events. From then on
 * the end of a step in one half starts the other after a short rest. When one half is done, finish
 * lets the other run on without waiting, and when both are, it shows the stickers.
 */
#include "strokes/replay/record_compare_preview.h"

#include <algorithm>
#include <cmath>

#include "engine/files/file.h"
#include "lib/system/screen.h"
#include "strokes/records/draw_data_reader.h"

namespace ruxi {

namespace {

constexpr double restBetweenTurns = 300, restBeforeStickers = 500;

// How wide a strip in the middle of its sheet a lesson's drawing needs.
double widthOf(const DrawingInfo& info, std::string stream) {
    constexpr double character = 1400, border = 64;
    // Starting from half a character keeps the strip at least 2 * (700 + 64) = 1528 wide. A point
    // 900 from the centre widens it to 1928.
    double reach = character / 2;
    DrawDataReader reader(std::move(stream));
    for (DrawRecord record = reader.read();
         record.kind != DrawRecord::Kind::end && record.kind != DrawRecord::Kind::error;
         record = reader.read())
        if (record.kind == DrawRecord::Kind::point || record.kind == DrawRecord::Kind::brush)
            reach = std::max(reach, std::abs(record.place.x - screen().CX));
    // Stickers are already placed from the centre, so no CX is taken off here. One at x = -800,
    // 200 wide and at scale 0.5, reaches 800 + 50 = 850.
    for (const AttachmentRecord& sticker : info.attachments)
        reach = std::max(reach, std::abs(sticker.transform.position.x) +
                                    std::abs(sticker.transform.scale.x) * sticker.size.x / 2);
    return 2 * (reach + border);
}

}  // namespace

void RecordComparePreview::build() {
    const Screen area = screen();
    const Ref<Rect> panel = createReplayPanel(*this);
    const DrawingInfo info = loadDrawing(path_, folder_).value_or(DrawingDocument{}).info;
    // The sheet is at least as large as the screen, also when the drawing could not be loaded.
    const Vec2 own = info.canvasSize, sheet{std::max(own.x, area.RW), std::max(own.y, area.RH)};
    // Both halves show the whole sheet, which may be larger than the screen; side by side only as much of its
    // width as is drawn on.
    const double scaleBelow = std::min(area.RW / sheet.x, area.RH / 2 / sheet.y);
    const std::string stream = readFile(besides(path_, info.drawFile), folder_).value_or("");
    const double scaleBeside = std::min(area.RW / 2 / widthOf(info, stream), area.RH / sheet.y);
    // On a screen and sheet of 2000 by 800 with a strip of 1528, one above the other gives 0.5 and
    // side by side about 0.65, so they go side by side. At 1024 by 768 it is 0.5 against about
    // 0.34, and they stay stacked.
    const bool isBeside = area.RW > area.RH && scaleBeside > scaleBelow;
    // The way from the screen's centre to the middle of a half: the drawing lies on its plus side,
    // the course on its minus side.
    const Vec2 toHalf = isBeside ? Vec2{area.RW / 4, 0} : Vec2{0, area.RH / 4}, centre{area.CX, area.CY};
    const auto half = [&](Vec2 place, std::array<int, 2> drawSpeed) {
        return ReplayPopupOptions{.place = place,
                                  .scaleValue = isBeside ? scaleBeside : scaleBelow,
                                  .width = sheet.x,
                                  .height = sheet.y,
                                  .drawSpeed = drawSpeed,
                                  .manualStep = true,
                                  .isBare = true};
    };
    drawing_ = createIn<MultitouchRecordPreview>(*this, half(centre + toHalf, {5, 10}), path_, folder_);
    course_ = createIn<RecordPreview>(*this, half(centre - toHalf, {10, 20}), besides(path_, "course.json"),
                                      folder_, true);
    constexpr double line = 8;
    createIn<Rect>(*this, area.CX, area.CY, isBeside ? line : area.RW, isBeside ? area.RH : line)
        ->setFillColor(0, 0, 0);
    for (ReplayPopup* each : std::array<ReplayPopup*, 2>{course_.get(), drawing_.get()}) {
        // The course gets the drawing's photos too, so both halves have the same background.
        each->showPhotos(drawing_->info().photos);
        each->addOrientationListener();
    }
    createCloseButton(*this, *panel, context_, [this] { onClose([this] { removeSelf(); }); });
    takeTurns();
}

void RecordComparePreview::takeTurns() {
    // Each half starts the other from its own event, so after the first play() the turns keep
    // themselves going.
    course_->onStepComplete.add(
        [this] { context_.timerMgr.setTimeout(restBetweenTurns, [this] { letDrawingGo(); }); });
    drawing_->onStepComplete.add(
        [this] { context_.timerMgr.setTimeout(restBetweenTurns, [this] { course_->playNextStep(); }); });
    course_->onAllComplete.add([this] {
        finish(isCourseDone_, [this] {
            // Manual mode must be off before the drawing goes on, since no more steps of the
            // course will come to wake it.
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
    // The exchange gives the old value, so the first turn starts the drawing with play() and later
    // ones continue it with playNextStep().
    std::exchange(hasDrawingBegun_, true) ? drawing_->playNextStep() : drawing_->play();
}

void RecordComparePreview::finish(bool& isDone, const std::function<void()>& letOtherGo) {
    // The flag belongs to the half that has just ended, and a second report from it changes
    // nothing. The first half to end releases the other; the second finds both flags set and
    // brings the stickers.
    if (std::exchange(isDone, true)) return;
    if (isCourseDone_ && isDrawingDone_)
        context_.timerMgr.setTimeout(restBeforeStickers, [this] { drawing_->showAttachments(); });
    else
        letOtherGo();
}

void RecordComparePreview::stop() {
    // Timers go first, or a turn that is still resting would start a half again after it was
    // stopped.
    context_.timerMgr.cancelAll();
    course_->stop();
    drawing_->stop();
}

void RecordComparePreview::onClose(Callback<> done) {
    stop();
    fadeOut(this, context_.transMgr, std::move(done));
}

}  // namespace ruxi
