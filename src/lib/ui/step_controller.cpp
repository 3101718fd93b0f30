/*
 * Leads through the steps of a page by its buttons. A tap goes through changeStep(): the step
 * number changes first, the buttons slide out while touches are blocked, and after swapTime they
 * return and onStep() readies the page. next() and setCurrentStep() do without the motion.
 * control_ holds the step that moves count from, step_ the one entered; they part only after
 * setCurrentStep() without `apply`. Building enters no step, so the first has to be entered from
 * outside or by a subclass.
 */
#include "lib/ui/step_controller.h"

#include "engine/display/helpers.h"
#include "lib/motion/animation.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/widget.h"

namespace ruxi {

namespace {

constexpr double swapTime = 400;
constexpr double breathTime = 800, breathDepth = 0.06;

// In an upper corner of the screen, a little over its edges.
void placeInCorner(DisplayObject& button, bool isRight) {
    const Screen area = screen();
    // A button 100 wide has its origin 35 inside the edge; if it is centred on its origin, 15 of
    // it lie outside.
    const double inside = 0.35 * button.contentWidth();
    button.x = isRight ? area.R - inside : area.L + inside;
    button.y = area.T + 0.35 * button.contentHeight();
}

}  // namespace

// control_ takes its count from options_, which must stay declared before it.
StepController::StepController(MyScene& scene, StepControllerOptions options)
    : scene_(scene), options_(std::move(options)), control_(static_cast<int>(options_.steps.size())) {
    // step() reads the entry at step_ - 1, and step_ starts at 1, so an empty list would be read
    // past its end.
    if (options_.steps.empty()) throw ProgramError("a page needs a step");
}

void StepController::build() {
    addButtons();
    placeButtons();
    backTrigger_ = createIn<LeftTopHiddenTrigger>(*this, {.panel = backPanel_}, ctx_);
    hideBack();
    // addSliding() notes where a button rests, so this has to follow placeButtons(). A button
    // moved later still slides back to the place noted here.
    addSliding(go_, {1, 0});
    addSliding(backTrigger_, {0, -1});
    addSliding(nextstep_, {1, 0});
    addSliding(backstep_, {-1, 0});
    go_->isVisible = nextstep_->isVisible = backstep_->isVisible = false;
    onInit();
    if (!options_.breathes) return;
    breath(nextstep_, breathTime, breathDepth, breathing_);
    breath(go_, breathTime, breathDepth, breathing_);
}

void StepController::addButtons() {
    backstep_ = widget::newEasyButton(
        *this, ctx_, {.image = options_.backstep, .onRelease = [this] { changeStep(StepMove::backward); }});
    nextstep_ = widget::newEasyButton(*this, ctx_,
                                      {.image = options_.nextstep,
                                       .onRelease = [this] { changeStep(StepMove::forward); },
                                       .touchRange = Vec2{256, 256}});
    backPanel_ = createIn<Group>(*this);
    widget::newEasyButton(*backPanel_, ctx_,
                          {.faces = {{options_.back, options_.backScale}},
                           .onRelease = [this] { askToLeave(options_.onHomeBack); }});
    // Held touches are cancelled first, so that onFinish() does not start with a finger still on
    // something.
    const auto finish = [this] {
        cancelAllTouchEvent(scene_.view());
        onFinish();
    };
    if (options_.confirm.empty())
        go_ = widget::newEasyButton(*this, ctx_, {.image = options_.finish, .onRelease = finish});
    else
        go_ = widget::newNeedToConfirmButton(*this, ctx_, options_.finish, options_.confirm, finish);
}

void StepController::placeButtons() {
    placeInCorner(*backstep_, false);
    placeInCorner(*backPanel_, false);
    placeInCorner(*nextstep_, true);
    go_->x = nextstep_->x;
    go_->y = nextstep_->y;
}

void StepController::onInit() {
    setCanGoToNextStep(false);
}

void StepController::addSliding(const Ref<DisplayObject>& object, Vec2 direction) {
    sliding_.push_back({object, {object->x, object->y}, direction, ObjectTrans(object, ctx_.transMgr)});
}

void StepController::setCanGoToNextStep(bool canGo) {
    // Goes by the step entered. Of three steps, 1 and 2 can show the next button and 3 the finish
    // button, never both.
    const bool isShown = canGo || !step().waitsForPage, isLast = step_ == std::ssize(options_.steps);
    go_->isVisible = isShown && isLast;
    nextstep_->isVisible = isShown && !isLast;
}

void StepController::setCurrentStep(int step, bool apply) {
    control_.setStep(step);
    // From step 1, setCurrentStep(3, false) leaves getCurrentStep() at 1, and next() then enters
    // 4, if there is one.
    if (!apply) return;
    step_ = control_.getStep();
    onStep();
}

// Changes the numbers and calls the hook, but prepares nothing: next() and changeStep() follow up
// with onStep().
void StepController::move(StepMove direction) {
    direction == StepMove::forward ? control_.forward() : control_.backward();
    step_ = control_.getStep();
    onStepImmediately();
}

void StepController::next() {
    move(StepMove::forward);
    onStep();
}

void StepController::changeStep(StepMove direction) {
    move(direction);
    stopTouch(true);
    cancelAllTouchEvent(scene_.view());
    swapShow([this] {
        // Before onStep(), so that a prepare() which stops touches itself is not undone.
        stopTouch(false);
        onStep();
    });
}

void StepController::stopTouch(bool isStopped) {
    // The cover lasts as long as blocker_ holds it. A removed controller gets none, since
    // onRemove() is what lets go of it in the end.
    blocker_ = isStopped && !isRemoved() ? coverScreen() : nullptr;
}

void StepController::swapShow(Callback<> done) {
    // `done` is not called after removal, nor if removal comes during the wait, as onRemove()
    // cancels the timer.
    if (isRemoved()) return;
    hide();
    ctx_.timerMgr.setTimeout(swapTime, [this, done = std::move(done)] {
        show();
        done();
    });
}

void StepController::onStep() {
    // True in every step but the last: there the next button shows on entry even if the step waits
    // for the page, while the finish button of a waiting last step does not.
    setCanGoToNextStep(control_.canForward());
    backstep_->isVisible = control_.canBackward() && step().canGoBack;
    backTrigger_->isVisible = step().canLeave;
    hideBack();
    // Last, so that the page can still change the buttons, for instance with
    // setCanGoToNextStep(false).
    step().prepare();
}

void StepController::hide() {
    // Relative to where it is: a button 120 wide with direction {1, 0} goes 120 to the right.
    for (Sliding& each : sliding_)
        each.trans.out({.x = each.direction.x * each.object->contentWidth(),
                        .y = each.direction.y * each.object->contentHeight(),
                        .delta = true});
}

void StepController::show(double delay) {
    // To the noted place, not back by the same way, so that calling hide() twice leaves no lasting
    // shift.
    for (Sliding& each : sliding_) each.trans.in({.delay = delay, .x = each.initPos.x, .y = each.initPos.y});
}

void StepController::onRemove() {
    blocker_.reset();
    ctx_.timerMgr.cancelAll();
    ctx_.transMgr.cancelAll();
}

}  // namespace ruxi
