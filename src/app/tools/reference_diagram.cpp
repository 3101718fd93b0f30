#include "app/tools/reference_diagram.h"

#include "engine/display/image.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

constexpr double slideTime = 300;
// In widths of the card: its middle from the screen's edge, and how far it collapses.
constexpr double openInset = 0.42, collapse = 0.8;
constexpr double belowCorner = 30;

}  // namespace

void ReferenceDiagram::build() {
    name = "reference";
    const Ref<Image> frame = createIn<Image>(*this, "assets/images/scene/draw/preview.png");
    zoomObject(*createIn<Image>(*this, options_.picture),
               {frame->width() - options_.inset, frame->height() - options_.inset});
    initPos_ = {screen().R - openInset * width(), screen().T + height() + belowCorner};
    x = restingPlace().x;
    y = restingPlace().y;
    addTouchListener([this](TouchEvent& event) { return touch(event); });
}

bool ReferenceDiagram::touch(const TouchEvent& event) {
    if (!canTouch_) return false;
    if (event.phase != TouchPhase::began) return true;
    if (!event.isFake) scene_.sndMgr.tap();
    toggle();
    return true;
}

void ReferenceDiagram::toggle() {
    if (!canTouch_) return;
    isShowed_ = !isShowed_;
    slideTo(restingPlace());
}

void ReferenceDiagram::hide() {
    slideTo({initPos_.x + width(), y});
}

void ReferenceDiagram::show(double delay) {
    hasAdjusted_ = false;
    slideTo(restingPlace(), delay, [this] { canTouch_ = true; });
}

void ReferenceDiagram::adjust() {
    if (!isShowed_ || !parent()) return;
    parent()->insert(1, this);
    if (std::exchange(hasAdjusted_, true)) return;
    canTouch_ = false;
    slideTo({initPos_.x, screen().T + height() / 2});
}

void ReferenceDiagram::resumeFromAdjust(double delay) {
    if (hasAdjusted_) show(delay);
    if (parent()) parent()->bringToFront(this);
}

Vec2 ReferenceDiagram::restingPlace() const {
    return {initPos_.x + (isShowed_ ? 0 : collapse * width()), initPos_.y};
}

void ReferenceDiagram::slideTo(Vec2 place, double delay, TransitionCallback done) {
    scene_.transMgr.cancel(this);
    scene_.transMgr.add(
        this, {.time = slideTime, .delay = delay, .x = place.x, .y = place.y, .onComplete = std::move(done)});
}

}  // namespace ruxi
