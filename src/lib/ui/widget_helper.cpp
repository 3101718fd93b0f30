/*
 * Plays the bounce of a released button, watches the screen for touches outside of given objects,
 * and slides a panel and its tab in turns. The trigger builds on the watching: build() places the
 * tab and starts a detector, whose outside touches call hide(). drop() sends the tab out and then
 * brings the panel; hide() sends the panel out and then brings the tab. Each second slide starts
 * from the completion of the first.
 */
#include "lib/ui/widget_helper.h"

#include <algorithm>

#include "engine/display/helpers.h"
#include "engine/display/touches.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"

namespace ruxi {

namespace {

constexpr double slideTime = 300;

// Reaches only buttons that are direct children of the group; one nested deeper keeps its touches.
void stopChildrenTouch(Group& group, bool isStopped) {
    for (const Ref<DisplayObject>& child : group.children())
        if (const Ref<ui::Button> button = child.as<ui::Button>()) button->stopReceiveTouchEvent = isStopped;
}

}  // namespace

void releaseAnimate(Context& owner, const Ref<DisplayObject>& target, Callback<> done, ReleaseBounce bounce) {
    TransitionManager& transMgr = owner.transMgr;
    // Both motions hold the cover, so it also goes when they are cancelled.
    const auto cover = std::make_shared<std::shared_ptr<void>>(coverScreen());
    // The cover goes before done() runs, so done() finds the screen open to touches. Resetting the
    // shared inner pointer lifts it even while other copies of this callback are alive.
    const auto finish = [cover, done = std::move(done)] {
        cover->reset();
        done();
    };
    const auto shrink = [&transMgr, target, end = bounce.endScale, finish] {
        transMgr.add(target, {.time = 150, .xScale = end, .yScale = end, .onComplete = finish});
    };
    // Both managers may be moving the target already, and a leftover motion would work against the
    // bounce.
    transMgr.cancel(target);
    transitions().cancel(target.get());
    // With the default bounce the target grows to 1.2 in 200 ms and returns to 1 in another 150
    // ms, so the cover stays for about 350 ms.
    transMgr.add(target, {.time = 200,
                          .transition = Easing::outExpo,
                          .xScale = bounce.peakScale,
                          .yScale = bounce.peakScale,
                          .onComplete = shrink});
}

// Sends the detector an end of its own making, which takes the usual way through the listener:
// handTouch is cleared and onEnded called.
void ScreenDetector::release() {
    TouchEvent event;
    event.phase = TouchPhase::ended;
    touches().send(*this, event);
}

Ref<ScreenDetector> addScreenHiddenDetect(std::vector<Ref<DisplayObject>> objects, Callback<> onOutside,
                                          Callback<> onEnded) {
    const Screen area = screen();
    const Ref<ScreenDetector> detector = create<ScreenDetector>(area.CX, area.CY, area.RW, area.RH);
    detector->isVisible = false;
    // The detector draws nothing, yet it has to be hit to hear of touches.
    detector->isHitTestable = true;
    // handTouch is captured by reference because it belongs to the detector that keeps this
    // listener; a Ref to the detector would make it hold itself.
    detector->addTouchListener([&handTouch = detector->handTouch, objects = std::move(objects),
                                onOutside = std::move(onOutside),
                                onEnded = std::move(onEnded)](TouchEvent& event) {
        const auto isTouched = [&](const Ref<DisplayObject>& object) {
            return object->contentBounds().contains({event.x, event.y});
        };
        if (event.phase == TouchPhase::moved) return false;
        // Moves were sorted out above, so whatever is not a beginning counts as the end.
        handTouch = event.phase == TouchPhase::began;
        if (!handTouch)
            onEnded();
        else if (std::ranges::none_of(objects, isTouched))
            onOutside();
        return false;
    });
    return detector;
}

// --- The tab and its panel

LeftTopHiddenTrigger::LeftTopHiddenTrigger(HiddenPanelOptions options, Context& owner)
    : options_(std::move(options)),
      owner_(owner),
      panelShown_{options_.panel->x, options_.panel->y},
      panelHidden_{panelShown_.x, screen().T - 0.6 * options_.panel->contentHeight()},
      panelSlide_(options_.panel, owner.transMgr) {
    // The shown position was read from the panel in the initializer list, before this line moves
    // it. That list relies on the order in which the members are declared: options_, panelShown_,
    // then panelHidden_.
    if (options_.startsHidden) putAt(*options_.panel, panelHidden_);
}

void LeftTopHiddenTrigger::build() {
    tab_ = createIn<ui::Button>(*this,
                                {.image = "assets/images/buttons/drop.png", .onPress = [this] { drop(); }});
    const Screen area = screen();
    const double height = tab_->contentHeight();
    // For a tab 100 high the two places are 50 above the top edge and 24.5 below it. With the
    // anchor in the middle, that hides it just fully or shows 74.5 of it.
    tabHiddenY_ = area.T - 0.5 * height;
    tabShownY_ = area.T + 0.245 * height;
    tab_->x = area.L + 0.4 * tab_->contentWidth();
    tab_->y = tabHiddenY_;
    // The slide needs the tab, which exists only from here on; hence the optional.
    tabSlide_.emplace(tab_, owner_.transMgr);
    hideOnTouchOutside();
}

void LeftTopHiddenTrigger::hideOnTouchOutside() {
    // Not the panel itself: a finger may wait where it will come to.
    const Group& panel = *options_.panel;
    const Ref<Rect> room = createIn<Rect>(*panel.parent(), panelShown_.x, panelShown_.y, panel.contentWidth(),
                                          panel.contentHeight());
    room->isVisible = false;
    std::vector<Ref<DisplayObject>> inside = options_.neighbours;
    // The tab counts as inside, or the press that calls drop() would call hide() as well.
    inside.insert(inside.end(), {room, tab_});
    // The callback holds a bare pointer to this trigger; onRemove() takes the detector away with
    // it.
    detector_ = addScreenHiddenDetect(std::move(inside), [this] { hide(); });
}

void LeftTopHiddenTrigger::drop() {
    owner_.sndMgr.tap();
    // The Ref keeps the trigger alive until the slides are over.
    const auto showPanel = [self = Ref(this)] {
        self->panelSlide_.in(
            {.time = slideTime, .x = self->panelShown_.x, .y = self->panelShown_.y, .onComplete = [self] {
                 stopChildrenTouch(*self->options_.panel, false);
             }});
    };
    // The panel's buttons are stopped when out() returns true, and freed once the panel has
    // arrived.
    if (tabSlide_->out({.time = slideTime, .y = tabHiddenY_, .onComplete = showPanel}))
        stopChildrenTouch(*options_.panel, true);
}

// The detector calls this for each touch that begins outside, also when the panel is away already.
// The tab is therefore stopped only when in() returns true, and its completion frees it again.
void LeftTopHiddenTrigger::hide() {
    const auto showTab = [self = Ref(this)] {
        const bool isComing =
            self->tabSlide_->in({.time = slideTime, .y = self->tabShownY_, .onComplete = [self] {
                                     self->tab_->stopReceiveTouchEvent = false;
                                 }});
        if (isComing) self->tab_->stopReceiveTouchEvent = true;
    };
    panelSlide_.out({.time = slideTime, .x = panelHidden_.x, .y = panelHidden_.y, .onComplete = showTab});
}

}  // namespace ruxi
