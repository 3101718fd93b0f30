/*
 * Runs a popup where a wheel is painted on a canvas laid over an enlarged picture of it. build()
 * leaves the view above the screen with a transparent veil; show() slides it in and enables
 * drawing, and hide() does the reverse. isShown_ makes show() and hide() take turns, while
 * isClosing_ keeps the two buttons from acting twice. The owner listens to the signals and can
 * call generateWheel() to turn the canvas into a wheel.
 */
#include "app/car/painting/draw_wheel_layer.h"

#include <utility>

#include "app/car/document/car_config.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/widget.h"

namespace ruxi::car {

namespace {

constexpr double slideTime = 300;
constexpr double wheelZoom = 2;  // at its own size the wheel would be small for a finger

}  // namespace

void scratchOn(BaseCanvas& canvas, DrawingSound& sound) {
    canvas.drawMoved.add([&sound](double dx, double dy) { sound.paint(dx * dx + dy * dy); });
    canvas.drawReleased.add([&sound] { sound.stopPaint(); });
}

void DrawWheelLayer::build() {
    bkg_ = addVeil(*this, {0.2, 0.2, 0.2, 0.5});
    blockTouches(*bkg_);
    view_ = createIn<Group>(*this, screen().CX, 0);
    const Ref<Image> paper = createIn<Image>(*view_, drawImages + "drawwheel-paper.png");
    const Ref<Image> wheel = createIn<Image>(*view_, baseFile_);
    wheel->scale(wheelZoom, wheelZoom);

    // Measured after the zoom, so that canvas and mask cover the wheel at the size in which it is
    // shown.
    const Vec2 size{wheel->contentWidth(), wheel->contentHeight()};
    canvas_ = createIn<GridCanvas>(*view_, {size.x, size.y});
    canvas_->setMask(Mask{loadTexture(WheelCustom::maskOf(baseFile_)), size.x, size.y});
    scratchOn(*canvas_, sound_);
    addButtons(*paper);

    view_->y = hiddenPlace();
    bkg_->alpha = 0;
}

void DrawWheelLayer::addButtons(const DisplayObject& paper) {
    const auto confirm = [this] {
        // The flag makes a second tap silent and also disables the close button. It is cleared by
        // show(), which acts again only after a hide().
        if (std::exchange(isClosing_, true)) return;
        onComplete.emit();
        onClose.emit();
    };
    const auto close = [this] {
        if (isClosing_) return;
        hide([this] {
            onClose.emit();
            removeSelf();
        });
    };
    // Slightly inside the corners of the paper: at 500 by 400 the buttons sit 240 and 192 from the
    // centre, not 250 and 200.
    const Vec2 corner = Vec2{paper.width(), paper.height()} * 0.48;
    widget::newEasyButton(*view_, ctx_, {.image = "assets/images/scene/common/close.png", .onRelease = close})
        ->translate(-corner.x, -corner.y);
    const Ref<ui::Button> done = widget::newEasyButton(
        *view_, ctx_, {.image = "assets/images/scene/common/confirm.png", .onRelease = confirm});
    done->translate(corner.x, -corner.y);
    done->isVisible = false;
    // There is nothing to confirm before the first stamp, so the button waits for it.
    canvas_->stamped.add([done] { done->isVisible = true; });
}

double DrawWheelLayer::hiddenPlace() const {
    // The view hangs around its centre, so half its height would just clear the edge and the rest
    // is spare. At a height of 500 and an edge at 0 it waits at -300, with its lower end at -50.
    return screen().T - 0.6 * view_->contentHeight();
}

void DrawWheelLayer::setPosition(Vec2 place) {
    view_->x = place.x;
    view_->y = place.y;
}

void DrawWheelLayer::show(double time, std::optional<Vec2> place) {
    if (std::exchange(isShown_, true)) return;
    isClosing_ = false;
    canvas_->setDrawable(true);
    const Vec2 target = place.value_or(Vec2{screen().CX, screen().CY});
    ctx_.transMgr.cancelAll();
    ctx_.transMgr.add(view_, {.time = time, .transition = Easing::outExpo, .x = target.x, .y = target.y});
    ctx_.transMgr.add(bkg_, {.time = time, .alpha = 1});
}

void DrawWheelLayer::hide(Callback<> done) {
    // A popup that is not shown returns here without calling `done`, so callers can't count on the
    // callback.
    if (!std::exchange(isShown_, false)) return;
    isClosing_ = true;
    canvas_->endAllFingers();
    canvas_->setDrawable(false);
    ctx_.transMgr.cancelAll();
    ctx_.transMgr.add(bkg_, {.time = slideTime, .alpha = 0});
    // `done` may remove the popup, as the close button's does; the captured reference keeps it
    // alive until the callback is over.
    ctx_.transMgr.add(view_, {.time = slideTime,
                              .transition = Easing::inExpo,
                              .y = hiddenPlace(),
                              .onComplete = [self = Ref(this), done] { done(); }});
}

Ref<WheelCustom> DrawWheelLayer::generateWheel(Group& parent) const {
    constexpr int idLength = 16;
    // The random id gives wheels painted on the same base file different names.
    return createIn<WheelCustom>(parent, {"wheel_" + random().id(idLength), baseFile_}, canvas_->texture());
}

}  // namespace ruxi::car
