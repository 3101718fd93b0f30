#include "app/ui/scene_tutorial_draw/tutorial_player.h"

#include <algorithm>

#include "lib/system/screen.h"

namespace ruxi::tutorial_draw {

namespace {

constexpr double stepZoomTime = 300, fitTime = 320, fadeTime = 1000;
constexpr double faint = 0.25;
constexpr int speedFromTheStart = 3;  // who sees a lesson once more gets more time
constexpr double crayonTip = 10;      // from the top left corner of its picture

Vec2 centre() {
    return {screen().CX, screen().CY};
}

}  // namespace

void TutorialPlayer::build() {
    group_ = createIn<Group>(*this, centre().x, centre().y);
    for (const LessonPhoto& photo : lesson_.photoList) {
        const Vec2 place = photo.place - centre();
        const Ref<Image> image = createIn<Image>(*group_, photo.path, place.x, place.y);
        image->scale(roleScale_, roleScale_);
        photo_.insert(photo_.begin(), {image, photo.path});
    }
    showThePartsThatNoNeedToDraw(false);

    crayon_ = createIn<Group>(*this);
    crayon_->name = "crayon";
    crayon_->isVisible = false;
    const auto picture =
        createIn<Image>(*crayon_, "assets/images/scene/draw/crayon.png", -crayonTip, -crayonTip);
    picture->anchorX = picture->anchorY = 0;

    player_ = createIn<RecordPlayer>(*group_, {.manualStep = true, .crayon = crayon_}, lesson_.outline,
                                     Colour::fromHex("0066cc"));
    player_->canvas().alpha = faint;
    for (Signal<>* end : {&player_->onStepComplete, &player_->onAllComplete})
        end->add([this] { onStepComplete.emit(); });
}

void TutorialPlayer::onRemove() {
    transMgr_.cancelAll();
    crayon_->removeSelf();
}

void TutorialPlayer::setData(CourseLesson lesson) {
    lesson_ = std::move(lesson);
    player_->setData(lesson_.outline);
    reset();
}

void TutorialPlayer::reset(bool keepsDrawn) {
    player_->reset(keepsDrawn);
    player_->setDrawSpeed(speedFromTheStart);
    crayon_->isVisible = false;
}

std::vector<RecordList> TutorialPlayer::createRecordData(const CourseLesson& lesson, const Bounds& bounds) {
    recordBounds = bounds;
    return {lesson.outline, lesson.color};
}

void TutorialPlayer::playStep(int step) {
    // The child's last stroke may have left it half faded.
    transMgr_.cancel(player_);
    player_->alpha = 1;
    player_->setCurrentStep(step);
    player_->play();
}

void TutorialPlayer::clearPrevDraw() {
    player_->clearPrevDraw();
}

std::optional<int> TutorialPlayer::getDrawingWheelIndex() const {
    for (int wheel = 0; wheel < std::ssize(lesson_.wheelData); ++wheel)
        if (std::ranges::count(lesson_.wheelData[wheel].outline, player_->getCurrentStepIndex()))
            return wheel;
    return std::nullopt;
}

void TutorialPlayer::showThePartsThatNoNeedToDraw(bool areShown) {
    for (const CanvasManager::Photo& photo : photo_) photo.object->isVisible = areShown;
}

// --- Zooms

void TutorialPlayer::updateDrawScale(const LessonAnchor& anchor, Callback<> done) {
    const double scale = anchor.drawScale;
    if (scale == 1 && group_->xScale == 1) return done();
    const Vec2 place = scale == 1 ? centre() : centre() + (centre() - anchor.place) * scale;
    zoom({.position = place, .scale = {scale, scale}}, stepZoomTime, std::move(done));
}

void TutorialPlayer::fitToProperPosition(const CanvasManager& canvasLayer, Callback<> done, bool isAtOnce) {
    const Bounds outlines = canvasLayer.getClampedRecordBound({.noStickers = true, .outlineOnly = true});
    // At this scale the whole screen fits above the tray.
    const double leastScale = canvasLayer.getBounds().height() / screen().RH;
    zoom(canvasLayer.placementToFit(outlines, leastScale), fitTime, std::move(done), isAtOnce);
}

void TutorialPlayer::resetDrawScale(Callback<> done, bool isAtOnce) {
    zoom({.position = centre()}, fitTime, std::move(done), isAtOnce);
}

void TutorialPlayer::zoom(const Placement& view, double time, Callback<> done, bool isAtOnce) {
    // First, so that whatever follows has arrived when `done` is called.
    onDrawScale.emit(view, isAtOnce);
    transMgr_.cancel(group_);
    transMgr_.add(group_, {.time = time,
                           .x = view.position.x,
                           .y = view.position.y,
                           .xScale = view.scale.x,
                           .yScale = view.scale.y,
                           .onComplete = [this, done = std::move(done)] {
                               const Ref<TutorialPlayer> self = this;  // the owner may remove it
                               done();
                           }});
}

// --- Making room

void TutorialPlayer::hide() {
    fade(0, 0);
}

void TutorialPlayer::show(double delay) {
    fade(1, delay);
}

void TutorialPlayer::fade(double alpha, double delay) {
    transMgr_.cancel(player_);
    transMgr_.add(player_, {.time = fadeTime, .delay = delay, .alpha = alpha});
}

}  // namespace ruxi::tutorial_draw
