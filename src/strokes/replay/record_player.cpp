/*
 * Hands out recorded strokes one DrawRecord at a time. next reads at the cursor made of record_,
 * stroke_ and point_, and endStroke moves it on when a stroke is used up. Changes of step pass
 * through go, which also closes strokes that are still open. Wherever a stroke is to begin,
 * glideToStroke sends the crayon ahead to its first point.
 */
#include "strokes/replay/record_player.h"

#include <algorithm>

namespace ruxi {

namespace {

constexpr double glideTime = 100;
constexpr std::size_t longestDot = 3;  // points

// Steps stay, also empty ones: callers count them.
RecordList withoutEmptyStrokes(RecordList records) {
    for (StrokeSteps& strokes : records)
        std::erase_if(strokes, [](const StrokeStep& stroke) { return stroke.points.empty(); });
    return records;
}

}  // namespace

RecordPlayer::RecordPlayer(ReplayOptions options, RecordList records, std::optional<Colour> manualColor)
    : StrokePlayer(std::move(options)),
      records_(withoutEmptyStrokes(std::move(records))),
      manualColor_(manualColor) {}

void RecordPlayer::build() {
    StrokePlayer::build();
    painter().longestWithDot = longestDot;
    timerMgr_.setTimeout(0, [this] { glideToStroke(glideTime); });  // its owner may move it first
}

Colour RecordPlayer::getCurrentColor() const {
    // Only the first step is looked at: if it is empty the answer is black, even when later steps
    // have strokes.
    const bool hasStroke = !records_.empty() && !records_[0].empty();
    return manualColor_.value_or(hasStroke ? records_[0][0].brush.color : Colour{0, 0, 0, 1});
}

DrawRecord RecordPlayer::next() {
    if (isAtEnd()) return {};
    // An empty step has no stroke to index, so it is passed over at once but still counts as a
    // step done.
    if (records_[record_].empty()) return endStroke();
    const StrokeStep& stroke = records_[record_][stroke_];
    if (point_ == stroke.points.size()) return endStroke();
    // The brush record carries the first place as well, so a stroke of three points gives a brush,
    // two points and then its end.
    DrawRecord record{.kind = point_ == 0 ? DrawRecord::Kind::brush : DrawRecord::Kind::point};
    if (point_ == 0) record.brush = stroke.brush;
    if (manualColor_) record.brush.color = *manualColor_;
    record.place = stroke.points[point_++].place();
    return record;
}

DrawRecord RecordPlayer::endStroke() {
    if (stroke_ + 1 < records_[record_].size()) {
        ++stroke_;
        point_ = 0;
        glideToStroke(glideTime);
        return {.kind = DrawRecord::Kind::fingerEnd};
    }
    // The cursor moves before the record is returned, so getCurrentStepIndex already counts this
    // step as done.
    go(record_ + 1);
    showCrayon(false);
    if (isAtEnd()) return {};
    glideToStroke(glideTime);
    return {.kind = DrawRecord::Kind::stepEnd};
}

void RecordPlayer::go(std::size_t record) {
    // Comes before the cursor changes, so that no open stroke is carried over into another step.
    painter().finish();
    record_ = record;
    stroke_ = point_ = 0;
}

void RecordPlayer::glideToStroke(double time) {
    if (!isAtEnd() && !records_[record_].empty())
        moveCrayon(records_[record_][stroke_].points[0].place(), time);
}

void RecordPlayer::undo(int count) {
    // A negative count acts as 0 and restarts the step under way. Going back 5 from step 2 is
    // clamped to step 0 by setCurrentStep.
    setCurrentStep(getCurrentStepIndex() - std::max(count, 0));
}

void RecordPlayer::setCurrentStep(int step, int stroke) {
    go(std::clamp(step, 0, static_cast<int>(records_.size())));
    // A stroke that the step does not have leaves stroke_ at 0, where go has put it.
    if (!isAtEnd() && stroke > 0 && stroke < std::ssize(records_[record_])) stroke_ = stroke;
    glideToStroke(0);
    start();  // the end may have been reached before
}

void RecordPlayer::reset(bool keepsPicture) {
    stop();
    go(0);
    glideToStroke(0);
    if (!keepsPicture) clearPrevDraw();
}

void RecordPlayer::setData(RecordList records) {
    // The cursor may lie beyond the new list until reset sets it to 0, so nothing may read at it
    // in between.
    records_ = withoutEmptyStrokes(std::move(records));
    reset();
}

}  // namespace ruxi
