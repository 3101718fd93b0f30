/*
 * Paints the white and the pupil of an eye into one texture and moves the pupil a little with each
 * frame. stareAt() merely stores what to look at; update() asks goal() where the pupil should be,
 * shifts it part of the way and repaints. With no stare, the goal is the rest place.
 */
#include "app/ui/scene_mini_game/pinball/eye.h"

#include "engine/display/image.h"
#include "engine/time/frames.h"

namespace ruxi::mini_game {

namespace {

constexpr double deadZone = 60;
constexpr Vec2 travel{65, 50};
// At 0.015, a frame of 16 ms covers 0.24 of the remaining way, so the pupil starts fast and slows
// down as it gets near.
constexpr double followingPace = 0.015, restingPace = 0.025;  // share of the way, each ms
constexpr double nearEnough = 0.25;

}  // namespace

Eye::Eye(std::string eyePicture, std::string pupilPicture, Vec2 offset)
    : eyePicture_(std::move(eyePicture)), pupilPicture_(std::move(pupilPicture)), offset_(offset) {}

void Eye::build() {
    const Ref<Image> white = create<Image>(eyePicture_),
                     pupil = create<Image>(pupilPicture_, offset_.x, offset_.y);
    // Source-atop paints just where the canvas is already covered, so the white has to be drawn
    // before the pupil.
    pupil->fill.blendMode = BlendMode::srcAtop;
    eyeball_ = pupil;
    canvas_ = new CanvasTexture(2 * white->width(), 2 * white->height());
    canvas_->draw(white);
    canvas_->draw(pupil);
    canvas_->invalidate();
    createIn<Image>(*this, Picture(canvas_), canvas_->width(), canvas_->height());
    enterFrame().add([this](const FrameEvent& frame) { update(frame.time); }, this);
}

void Eye::onRemove() {
    stare_.reset();
    canvas_ = nullptr;
}

void Eye::stareAt(Vec2 centre, const Ref<DisplayObject>& target) {
    stare_ = {.centre = centre, .target = target};
}

void Eye::stareAt(Vec2 centre, Vec2 target) {
    stare_ = {.centre = centre, .point = target};
}

// The direction counts, not the distance: a target at (120, 160) from the centre is 200 away,
// which moves the pupil by (65 * 0.6, 50 * 0.8) = (39, 40). The dead zone also keeps a length of
// zero out of the division.
Vec2 Eye::goal() const {
    if (!stare_) return offset_;
    const Vec2 way = (stare_->target ? stare_->target->localToContent({}) : stare_->point) - stare_->centre;
    if (way.length() <= deadZone) return offset_;
    return offset_ + Vec2{travel.x * way.x, travel.y * way.y} * (1 / way.length());
}

void Eye::update(double time) {
    // On the first frame there is no earlier time, so `passed` is 0 and the pupil doesn't jump.
    // The time is stored before the early return, so a rest doesn't count towards the next step.
    const double passed = time - std::exchange(lastTime_, time).value_or(time);
    const Vec2 way = goal() - pupilPlace();
    if (way.length() < nearEnough) return;
    const Vec2 step = way * (passed * (stare_ ? followingPace : restingPace));
    eyeball_->translate(step.x, step.y);
    canvas_->redraw();
}

}  // namespace ruxi::mini_game
