/*
 * Animates a list of nodes in one of two ways: a timer makes them visible in turn, or transitions
 * move the parts of the first node through poses taken from the whole list. Both ways advance
 * index_, which starts at -1, so the first step lands on 0. Poses are read once, in the
 * constructor, so later changes to the other nodes have no effect. A tick handler watches the
 * first node and pauses, resumes or ends the timer and the current moves.
 */
#include "levels/actions/node_animation.h"

#include "engine/time/frames.h"
#include "levels/exports/godot_sprite.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

std::vector<Ref<DisplayObject>> moversOf(const Ref<DisplayObject>& frame) {
    const Ref<GodotNode> group = frame.as<GodotNode>();
    // An empty group gives no movers; easeOn() then adds no moves, and nothing calls it again.
    return group ? group->children() : std::vector{frame};
}

const GodotSpriteBase* exportedSprite(const Ref<DisplayObject>& object) {
    return dynamic_cast<GodotSpriteBase*>(object.get());
}

// An export keeps a sprite's opacity in its colour.
double& alphaOf(const Ref<DisplayObject>& object) {
    // Returned by reference because a transition writes through its address; movers_ keeps the
    // object alive meanwhile.
    return exportedSprite(object) ? object.as<Shape>()->tint.a : object->alpha;
}

}  // namespace

NodeAnimation::NodeAnimation(std::vector<Ref<DisplayObject>> frames, Options options)
    : frames_(std::move(frames)), options_(options) {
    options_.dt = std::max(options_.dt, 1.0);
    if (options_.lerp) {
        movers_ = moversOf(frames_[0]);
        for (const Ref<DisplayObject>& frame : frames_) {
            std::vector<Pose>& poses = poses_.emplace_back();
            std::ranges::transform(moversOf(frame), std::back_inserter(poses), poseOf);
            // easeOn() and jumpToFirstPose() index every frame's poses by mover, so a shorter list
            // would be read past its end.
            if (poses.size() != movers_.size())
                throw ProgramError("the frames " + frames_[0]->name + " and " + frame->name +
                                   " differ in their parts");
        }
        easeOn();
    } else {
        showOnly(0);
        timer_ = timers().start(
            options_.dt, [this] { flip(); }, endless);
    }
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { followScreen(); });
}

NodeAnimation::Pose NodeAnimation::poseOf(const Ref<DisplayObject>& object) {
    const GodotSpriteBase* sprite = exportedSprite(object);
    // An export's local rotation wins over the object's own when it is set.
    const double rotation =
        sprite ? sprite->godotData.localRotation.value_or(object->rotation) : object->rotation;
    return {object->x, object->y, rotation, object->xScale, object->yScale, alphaOf(object)};
}

void NodeAnimation::showOnly(int index) const {
    for (const Ref<DisplayObject>& frame : frames_) frame->isVisible = frame == frames_[index];
}

void NodeAnimation::flip() {
    // With three frames and no cycle the calls show 0, 1 and 2, and the fourth cancels the timer.
    // The size must be signed here, since index_ begins at -1.
    if (!options_.cycle && index_ + 1 == std::ssize(frames_)) return timer_->cancel();
    index_ = (index_ + 1) % std::ssize(frames_);
    showOnly(index_);
}

void NodeAnimation::easeOn() {
    index_ = (index_ + 1) % std::ssize(frames_);
    // In a cycle the first call eases to pose 0, which the node already has, so it waits for dt.
    // Without a cycle, reaching 0 becomes a jump there and a move to pose 1. A single frame has no
    // pose 1 and is left out.
    if (!options_.cycle && index_ == 0 && frames_.size() > 1) {
        index_ = 1;
        jumpToFirstPose();
    }
    showOnly(0);
    moves_.clear();
    for (std::size_t i = 0; i < movers_.size(); ++i) {
        const Pose& pose = poses_[index_][i];
        TransitionOptions move{.time = options_.dt,
                               .transition = *options_.lerp,
                               .x = pose.x,
                               .y = pose.y,
                               .rotation = pose.rotation,
                               .xScale = pose.xScale,
                               .yScale = pose.yScale,
                               .values = {{&alphaOf(movers_[i]), pose.alpha}}};
        // The last move to end begins the next ones, so that none writes over a jump.
        if (i + 1 == movers_.size()) move.onComplete = [this] { easeOn(); };
        moves_.push_back(transitions().add(movers_[i], std::move(move)));
    }
}

void NodeAnimation::jumpToFirstPose() const {
    for (std::size_t i = 0; i < movers_.size(); ++i) {
        const Pose& pose = poses_[0][i];
        DisplayObject& mover = *movers_[i];
        mover.x = pose.x;
        mover.y = pose.y;
        mover.rotation = pose.rotation;
        mover.xScale = pose.xScale;
        mover.yScale = pose.yScale;
        alphaOf(movers_[i]) = pose.alpha;
    }
}

void NodeAnimation::followScreen() {
    if (frames_[0]->isRemoved()) {
        showOnly(0);
        return removeSelf();
    }
    const bool runs = !isPaused_ && frames_[0]->contentBounds().meets(screen().bounds());
    // Goes on only when the state changes, so the timer and the moves are not paused or resumed
    // again in every tick.
    if (runs == std::exchange(isStarted_, runs)) return;
    if (timer_) runs ? timer_->resume() : timer_->pause();
    for (const Ref<Transition>& move : moves_) runs ? move->resume() : move->pause();
}

void NodeAnimation::setPaused(bool isPaused) {
    isPaused_ = isPaused;
    followScreen();
}

void NodeAnimation::removeSelf() {
    everyTick_.reset();
    if (timer_) timer_->cancel();
    for (const Ref<Transition>& move : moves_) move->cancel();
}

}  // namespace ruxi::levels
