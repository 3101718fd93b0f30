#include "app/tools/attachment_manager.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "engine/display/helpers.h"
#include "engine/display/touches.h"
#include "engine/time/frames.h"
#include "lib/config/app.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"
#include "lib/ui/axis.h"
#include "lib/ui/component/button.h"
#include "lib/ui/ui.h"
#include "strokes/drawing/course_config.h"

namespace ruxi {

namespace {

constexpr const char* buttonFolder = "assets/images/scene/draw/buttons/";
constexpr double buttonSpacing = 130;

double buttonScale() {
    return app().pf.isPhone ? 1.5 : 1;  // for the same fingers
}

// The middle of the column while it is shown, and out of sight.
double shownPlace() {
    return screen().R - 66 * buttonScale();
}
double hiddenPlace() {
    return shownPlace() + 200 * buttonScale();
}

int mostOf(std::string_view typeName) {
    if (typeName == "spine") return course::mostSpineStickers;
    if (typeName == "particle") return course::mostParticleStickers;
    if (typeName == "wheel") return course::mostWheels;
    return course::mostStickers;
}

ui::ButtonOptions buttonOptions(const std::string& image) {
    return {.faces = {{.image = buttonFolder + image, .scale = 1.1}},
            .overScale = 0.95,
            .filter = {.groupIndex = -1},  // they can be held together
            .touchRange = Vec2{128, 128}};
}

}  // namespace

// --- Buttons

void AttachmentManager::build() {
    buttons_ = createIn<Group>(*this, hiddenPlace(), screen().CY - buttonSpacing * buttonScale());
    buttons_->scale(buttonScale(), buttonScale());
    slide_.emplace(buttons_, context_.transMgr);
    addTurnButton(1, 0);
    addTurnButton(-1, buttonSpacing);
    ui::ButtonOptions mirror = buttonOptions("flipx.png");
    mirror.onPress = [this] { flip(); };
    createIn<ui::Button>(*buttons_, mirror)->y = 2 * buttonSpacing;
}

void AttachmentManager::addTurnButton(int direction, double place) {
    const Ref<ui::Button> button = createIn<ui::Button>(*buttons_, buttonOptions("rota.png"));
    button->y = place;
    button->face().xScale = -direction;
    if (direction > 0) button->name = "rota-right";
    const Ref<component::Button> press = component::get<component::Button>(*button);
    press->onPress.add([this, direction](TouchEvent&) {
        context_.sndMgr.tap();
        setTurn(direction);
    });
    // Of two held buttons the later one turns, until it is let go.
    const auto release = [this, direction](TouchEvent&) {
        if (turn_ != direction) return;
        setTurn(0);
        finishChange();
    };
    press->onRelease.add(release);
    press->onEnsure.add(release);
    // Also when the page goes: too late to keep anything.
    press->onCancel.add([this, direction](TouchEvent&) {
        if (turn_ == direction) setTurn(0);
    });
}

void AttachmentManager::setTurn(int direction) {
    turn_ = direction;
    if (turn_ == 0)
        everyTick_.reset();
    else
        everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { turn(); }, this);
}

void AttachmentManager::turn() {
    constexpr double step = 0.8;
    for (const Ref<Sticker>& sticker : activeObjects_)
        sticker->rotation = std::remainder(sticker->rotation + turn_ * step, 360);
}

// About its own upright axis, and its tilt with it.
void AttachmentManager::flip() {
    for (const Ref<Sticker>& sticker : activeObjects_) {
        sticker->xScale = -sticker->xScale;
        sticker->rotation = -sticker->rotation;
    }
    finishChange();
}

void AttachmentManager::finishChange() {
    // One under a finger is checked when it is dropped.
    for (const Ref<Sticker>& sticker : activeObjects_)
        if (touches().touchesOf(*sticker).empty()) checkBounds(*sticker);
    onChange_();
}

void AttachmentManager::show() {
    if (topActiveObject()) setTargetStrokeWidth(*topActiveObject_);
    if (slide_ && canvasLayer_.getAttachmentCount() > 0) slide_->in({.x = shownPlace()});
}

void AttachmentManager::hide() {
    // A copy, since dropping changes the list.
    for (const Ref<Sticker>& sticker : std::vector(activeObjects_)) cancelHeldTouches(*sticker);
    hideButtons();
}

void AttachmentManager::hideButtons() {
    setTurn(0);
    hideAllStroke();
    if (slide_) slide_->out({.x = hiddenPlace()});
}

// --- Stickers

Ref<Sticker> AttachmentManager::topActiveObject() const {
    return topActiveObject_ && topActiveObject_->isOnDisplay() ? topActiveObject_ : nullptr;
}

void AttachmentManager::active(const Ref<Sticker>& sticker) {
    context_.transMgr.cancel(sticker);  // it may still slide back into the drawing
    select(sticker);
}

void AttachmentManager::select(const Ref<Sticker>& sticker) {
    if (std::ranges::find(activeObjects_, sticker) == activeObjects_.end()) activeObjects_.push_back(sticker);
}

void AttachmentManager::deactive(const Ref<Sticker>& sticker) {
    std::erase(activeObjects_, sticker);
}

// Asks the fingers, so that no drag can count on after it ended unseen.
bool AttachmentManager::isDragging() const {
    return std::ranges::any_of(
        activeObjects_, [](const Ref<Sticker>& sticker) { return !touches().touchesOf(*sticker).empty(); });
}

bool AttachmentManager::isOverLayer(const Sticker& sticker) const {
    constexpr double core = 0.25;
    return scaled(sticker.contentBounds(), core).meets(canvasLayer_.getAttachmentBounds());
}

void AttachmentManager::drop(const Ref<Sticker>& sticker) {
    deactive(sticker);
    sticker->setStrokeWidth(0);
    if (isOverLayer(*sticker)) {
        makeRoomFor(*sticker);
        canvasLayer_.addAttachment(sticker);
        checkBounds(*sticker, canvasLayer_.getAttachmentBounds());
    } else {
        deleteSticker(sticker);
    }
    checkActive();
    onChange_();
}

void AttachmentManager::setTargetStrokeWidth(Sticker& sticker) {
    sticker.setStrokeWidth(course::selectedStrokeWidth / std::abs(sticker.worldXScale()));
}

void AttachmentManager::hideAllStroke() {
    if (topActiveObject_) topActiveObject_->setStrokeWidth(0);
    for (const Ref<Sticker>& sticker : activeObjects_) sticker->setStrokeWidth(0);
}

void AttachmentManager::deleteSticker(const Ref<Sticker>& sticker) {
    deactive(sticker);
    if (topActiveObject_ == sticker) topActiveObject_ = nullptr;
    canvasLayer_.removeAttachment(sticker);
    if (canvasLayer_.getAttachmentCount() == 0) hideButtons();
}

void AttachmentManager::checkActive() {
    const Ref<Sticker> latest = canvasLayer_.getLatestAttachment();
    if (!latest) return;
    if (topActiveObject_ && topActiveObject_ != latest) {
        deactive(topActiveObject_);
        topActiveObject_->setStrokeWidth(0);
    }
    topActiveObject_ = latest;
    select(latest);
    show();
    while (!checkAmount(latest.get())) {
        const bool isPlain = latest->typeName == "all";
        const Ref<Sticker> previous = canvasLayer_.getPrevAttachment(isPlain ? nullptr : latest.get());
        if (!previous) return;
        deleteSticker(previous);
    }
}

bool AttachmentManager::checkAmount(const Sticker* latest) const {
    return canvasLayer_.getAttachmentCount() <= course::mostStickers &&
           canvasLayer_.getAttachmentsCountByType(latest->typeName) <= mostOf(latest->typeName);
}

void AttachmentManager::checkBounds(DisplayObject& sticker, const Bounds& area) {
    const Vec2 way = wayInParent(sticker, clampBoxInToBox(sticker.contentBounds(), area));
    if (way == Vec2{}) return;
    constexpr double time = 200;
    const auto keepPlace = [self = Ref(this)] {
        if (!self->isRemoved()) self->onChange_();
    };
    context_.transMgr.add(
        &sticker, {.time = time, .x = sticker.x + way.x, .y = sticker.y + way.y, .onComplete = keepPlace});
}

}  // namespace ruxi
