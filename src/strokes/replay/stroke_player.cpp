/*
 * Pulls recorded strokes from next() and paints them bit by bit. Each frame event runs step(),
 * which hands records to take() until its share of the tick is used up or isReading_ goes false. A
 * rest clears that flag and a timer sets it again, so the frame subscription lives on through
 * pauses until stop() drops it.
 */
#include "strokes/replay/stroke_player.h"

#include <algorithm>

#include "engine/time/frames.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

using Kind = DrawRecord::Kind;

constexpr double restAfterStroke = 100, restAfterStep = 100, restAfterUndo = 50;

}  // namespace

void StrokePlayer::build() {
    // A narrow window can be taller than any canvas.
    const double width = std::min(options_.width > 0 ? options_.width : screen().RW, largestCanvas);
    const double height = std::min(options_.height > 0 ? options_.height : screen().RH, largestCanvas);
    for (int i = 0; i < options_.numCanvas; ++i) {
        canvasList_.push_back(createIn<PlayerCanvas>(*this, width, height));
        // Each canvas goes behind the ones before it, so layer 0 ends up on top.
        sendToBack(canvasList_.back());
    }
    painter_ = std::make_unique<StreamPainter>(
        std::vector<Ref<MultitouchCanvas>>(canvasList_.begin(), canvasList_.end()));
}

void StrokePlayer::onRemove() {
    stop();
}

void StrokePlayer::start() {
    if (!isRemoved()) everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { step(); }, this);
}

void StrokePlayer::play() {
    start();
    playNextStep();
    // Reports the end within this call instead of a tick later.
    if (isAtEnd()) step();
}

void StrokePlayer::playNextStep() {
    // A rest still pending would otherwise fire later and cut short the next pause or a manual
    // wait.
    timerMgr_.cancelAll();
    isReading_ = true;
}

void StrokePlayer::stop() {
    timerMgr_.cancelAll();
    isReading_ = false;
    everyTick_.reset();
}

void StrokePlayer::rest(double time) {
    isReading_ = false;
    timerMgr_.setTimeout(time, [this] { isReading_ = true; });
}

void StrokePlayer::step() {
    const Ref<StrokePlayer> held(this);  // whoever hears of the end may let go of it
    // For whole strokes drawSpeed is ignored: the loop runs until take() clears isReading_.
    const bool isWhole = painter_->paintsWholeStrokes = options_.noDetail && canPaintWholeStrokes();
    for (int i = 0; (isWhole || i < options_.drawSpeed) && isReading_; ++i) take(next());
}

void StrokePlayer::take(const DrawRecord& record) {
    painter_->paint(record);
    switch (record.kind) {
        case Kind::brush:
        case Kind::point:
            moveCrayon(record.place);
            return showCrayon(true);
        case Kind::fingerEnd:
            rest(options_.noDetail ? 0 : restAfterStroke);
            return onSubStepComplete.emit();
        case Kind::undo:
            return rest(restAfterUndo);
        case Kind::stepEnd:
            showCrayon(false);
            // Without a timer the player waits here for playNextStep(). The state is settled
            // before the signal, so a listener may change it.
            isReading_ = false;
            if (!options_.manualStep) rest(restAfterStep);
            return onStepComplete.emit();
        case Kind::end:
        case Kind::error:
            stop();
            return onAllComplete.emit();
    }
}

void StrokePlayer::showCrayon(bool isShown) {
    if (options_.crayon) options_.crayon->isVisible = isShown;
}

void StrokePlayer::moveCrayon(Vec2 recordedPlace, double time) {
    const Ref<DisplayObject>& crayon = options_.crayon;
    if (!crayon || !crayon->parent()) return;
    // The crayon may have another parent than the canvases, so its place goes through content
    // coordinates.
    const Vec2 place = crayon->parent()->contentToLocal(canvasList_[0]->shownAt(recordedPlace));
    transMgr_.cancel(crayon);
    if (time > 0) {
        transMgr_.add(crayon, {.time = time, .x = place.x, .y = place.y});
        return;
    }
    crayon->x = place.x;
    crayon->y = place.y;
}

}  // namespace ruxi
