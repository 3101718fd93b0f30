/*
 * Animates a popup's content and dimmer, and holds touches off meanwhile. popup() and moveIn() run
 * from given values to the present ones, so the content must stand at its resting place before
 * they are called. onClose() runs the other way, to the target_ that the constructor or popup()
 * left.
 */
#include "lib/popups/popup_motion.h"

#include "engine/display/touches.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"

namespace ruxi {

namespace {
constexpr double dimTime = 250, fadeOutTime = 220;
}

PopupMotion::PopupMotion(TransitionManager& transMgr, Group& popup, Group& content, Callback<> onShown)
    : transMgr_(transMgr),
      popup_(popup),
      content_(content),
      onShown_(std::move(onShown)),
      target_{content.x, content.y},
      initScale_{content.xScale, content.yScale} {}

void PopupMotion::popup(std::optional<PopupFrom> from, Callback<> done, PopupTiming timing) {
    // Without a point, target_ stays as it was: at first the content's own place, so that it grows
    // out of its middle.
    if (from) target_ = *from;
    stopReceiveTouchEvent(true);
    showDim(dimTime);
    add(content_, {.time = timing.time,
                   .transition = timing.transition,
                   .x = target_.x,
                   .y = target_.y,
                   .xScale = target_.scale,
                   .yScale = target_.scale,
                   .alpha = 0,
                   .kind = TransitionKind::from,
                   .onComplete = shown(std::move(done))});
}

void PopupMotion::moveIn(Vec2 from, Callback<> done, PopupTiming timing) {
    stopReceiveTouchEvent(true);
    showDim(timing.time);
    add(content_, {.time = timing.time,
                   .transition = timing.transition,
                   .x = from.x,
                   .y = from.y,
                   .kind = TransitionKind::from,
                   .onComplete = shown(std::move(done))});
}

// Touches are let through before the callbacks run, so that either of them can start another
// motion and block them again.
TransitionCallback PopupMotion::shown(Callback<> done) {
    return [this, done = std::move(done)] {
        const Ref<Group> popup = &popup_;  // either callback may remove it
        stopReceiveTouchEvent(false);
        onShown_();
        done();
    };
}

void PopupMotion::showDim(double time) {
    if (const Ref<DisplayObject> dim = popup_.child(0))
        add(*dim, {.time = time, .alpha = 0, .kind = TransitionKind::from});
}

// The content gets two transitions: it fades out in 220 and shrinks in 250, so it can no longer be
// seen when the longer one calls done.
void PopupMotion::onClose(Callback<> done, Easing transition) {
    stopReceiveTouchEvent(true);
    add(content_, {.time = 250,
                   .transition = transition,
                   .x = target_.x,
                   .y = target_.y,
                   .xScale = target_.scale,
                   .yScale = target_.scale,
                   .onComplete = [done = std::move(done)] { done(); }});
    add(content_, {.time = fadeOutTime, .transition = Easing::inCirc, .alpha = 0});
    if (const Ref<DisplayObject> dim = popup_.child(0)) add(*dim, {.time = fadeOutTime, .alpha = 0});
}

void PopupMotion::resetTransforms() {
    stopReceiveTouchEvent(false);
    content_.xScale = initScale_.x;
    content_.yScale = initScale_.y;
    content_.alpha = 1;
    if (const Ref<DisplayObject> dim = popup_.child(0)) dim->alpha = 1;
}

void PopupMotion::stopReceiveTouchEvent(bool isStopped) {
    if (!topBlocker_ && isStopped) {
        const Screen area = screen();
        // The popup may have a frame of its own, as one that is translated has, so the screen's
        // centre is converted into it.
        const Vec2 centre = popup_.contentToLocal({area.CX, area.CY});
        topBlocker_ = createIn<Rect>(popup_, centre.x, centre.y, area.RW, area.RH);
        topBlocker_->isVisible = false;
        blockTouches(*topBlocker_);
    }
    if (!topBlocker_) return;
    // The blocker is made once and kept; this flag alone switches it on and off.
    topBlocker_->isHitTestable = isStopped;
    // Children added since the last motion would otherwise lie above the blocker and take touches.
    if (isStopped) popup_.bringToFront(topBlocker_);
}

// Call this before anything else is inserted: PopupMotion takes child 0 of the popup for the
// dimmer.
void addDimmer(Group& popup, double alpha) {
    const Ref<Rect> dim = addVeil(popup, {0.2, 0.2, 0.2, alpha});
    blockTouches(*dim);
    dim->addRemovalHook([] { touches().endDoubleTap(); });
}

}  // namespace ruxi
