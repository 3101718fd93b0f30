#include "lib/ui/step_controller.h"

#include "engine/display/helpers.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/widget.h"

namespace ruxi {

namespace {

constexpr double slideTime = 300, swapTime = 400;

// The corner of the screen that a button lies in, a little over its edges.
Vec2 cornerPlace(const DisplayObject& button, bool isRight) {
    const Screen area = screen();
    const double inside = 0.35 * button.contentWidth();
    return {isRight ? area.R - inside : area.L + inside, area.T + 0.35 * button.contentHeight()};
}

}  // namespace

StepController::StepController(MyScene& scene, StepControllerOptions options)
    : scene_(scene), options_(std::move(options)), control_(static_cast<int>(options_.steps.size())) {
    if (options_.steps.empty()) throw ProgramError("a page needs a step");
}

void StepController::build() {
    backstep_ = addCornerButton(
        {.image = options_.backstep, .onRelease = [this] { changeStep(getCurrentStep() - 1); }}, false);
    nextstep_ = addCornerButton({.image = options_.nextstep,
                                 .onRelease = [this] { changeStep(getCurrentStep() + 1); },
                                 .touchRange = Vec2{256, 256}},
                                true);
    addBackButton();
    const auto finish = [this] {
        cancelAllTouchEvent(scene_.view());
        options_.onFinish();
    };
    go_ = widget::newEasyButton(*this, ctx_, {.image = options_.finish, .onRelease = finish});
    go_->x = nextstep_->x;
    go_->y = nextstep_->y;

    addSliding(go_, {1, 0});
    addSliding(backTrigger_, {0, -1});
    addSliding(nextstep_, {1, 0});
    addSliding(backstep_, {-1, 0});
    backstep_->isVisible = false;
    setCanGoToNextStep(false);
}

Ref<ui::Button> StepController::addCornerButton(ui::ButtonOptions options, bool isRight) {
    const Ref<ui::Button> button = widget::newEasyButton(*this, ctx_, std::move(options));
    const Vec2 place = cornerPlace(*button, isRight);
    button->x = place.x;
    button->y = place.y;
    return button;
}

void StepController::addBackButton() {
    const Ref<Group> panel = createIn<Group>(*this);
    widget::newEasyButton(*panel, ctx_,
                          {.image = options_.back, .onRelease = [this] { options_.onHomeBack(); }});
    const Vec2 shown = cornerPlace(*panel, false), hidden{shown.x, screen().T - 0.6 * panel->contentHeight()};
    panel->x = shown.x;
    panel->y = shown.y;
    backTrigger_ =
        createIn<LeftTopHiddenTrigger>(*this, {.panel = panel, .shown = shown, .hidden = hidden}, ctx_);

    // A finger may wait where the button will come to.
    const Ref<Rect> room =
        createIn<Rect>(*this, shown.x, shown.y, panel->contentWidth(), panel->contentHeight());
    room->isVisible = false;
    leftTopDetector_ = addScreenHiddenDetect({room, &backTrigger_->tab()}, [this] { hideBack(); });
    hideBack();
}

void StepController::addSliding(const Ref<DisplayObject>& object, Vec2 way) {
    sliding_.push_back({object, {object->x, object->y}, way, ObjectTrans(object, ctx_.transMgr)});
}

void StepController::setCanGoToNextStep(bool canGo) {
    const bool isShown = canGo || !step().waitsForPage, isLast = !control_.canForward();
    go_->isVisible = isShown && isLast;
    nextstep_->isVisible = isShown && !isLast;
}

void StepController::setCurrentStep(int step) {
    control_.setStep(step);
    onStep();
}

void StepController::changeStep(int step) {
    control_.setStep(step);
    blocker_ = coverScreen();
    cancelAllTouchEvent(scene_.view());
    hide();
    ctx_.timerMgr.setTimeout(swapTime, [this] {
        show();
        blocker_.reset();
        onStep();
    });
}

void StepController::onStep() {
    setCanGoToNextStep(control_.canForward());
    backstep_->isVisible = control_.canBackward() && step().canGoBack;
    backTrigger_->isVisible = step().canLeave;
    hideBack();
    step().prepare();
}

void StepController::hide() {
    for (Sliding& each : sliding_)
        each.trans.out({.time = slideTime,
                        .x = each.way.x * each.object->contentWidth(),
                        .y = each.way.y * each.object->contentHeight(),
                        .delta = true});
}

void StepController::show(double delay) {
    for (Sliding& each : sliding_)
        each.trans.in({.time = slideTime, .delay = delay, .x = each.initPos.x, .y = each.initPos.y});
}

void StepController::onRemove() {
    leftTopDetector_->removeSelf();  // it lies on the stage
    blocker_.reset();
    ctx_.timerMgr.cancelAll();
    ctx_.transMgr.cancelAll();
}

}  // namespace ruxi
