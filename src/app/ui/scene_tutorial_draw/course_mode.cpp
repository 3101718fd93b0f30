/*
 * Leads the child through a lesson as a chain of states: the whole character waits for a press,
 * then each outline is zoomed to, demonstrated and drawn, and at last the page opens for
 * colouring. `next` and `undo` pick the step, `zoomTo` moves there, and a callback says what
 * follows. The state changes only in `enter`, and `update` derives canvas, tray and buttons from
 * it. `steps_` has to stay in line with the records of the outline canvas, so recording and
 * undoing adjust both. The canvas layer must be created before `start`.
 */
#include "app/ui/scene_tutorial_draw/course_mode.h"

#include "app/courses/spine_record.h"
#include "app/ui/scene_tutorial_draw/custom_page.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"

namespace ruxi::tutorial_draw {

namespace {

constexpr Vec2 roomAroundRole{100, 380};
constexpr double startDelay = 500, coverTime = 100;
constexpr double followTime = 290;  // a little less than the player's zooms
constexpr double colouringBrushSize = 0.6;

}  // namespace

// --- Building

Ref<CanvasManager> CourseMode::createCanvasLayer(CustomPage& page) {
    page_ = &page;
    createRoleAndPlayer();
    const Vec2 size = courseCanvasSize();
    canvasLayer_ = newCanvasLayer(page, {.width = size.x, .height = size.y, .packer = page.saver().packer()});
    canvasLayer_->fromTpl = character_.typeName;
    // A finished stroke can make the next-step button appear, which is why the state is worked out
    // again here.
    canvasLayer_->signals().onDrawRelease.add([this](CanvasStroke&) {
        if (state_ == State::complete)
            page_->showNextStep();
        else
            update();
    });
    createCoverAndButtons();
    return canvasLayer_;
}

void CourseMode::createRoleAndPlayer() {
    const Screen area = screen();
    const Ref<SpineRecord> role = character_.createRole();
    page_->insert(role);
    // Leaves room around the character: a screen of 1400 x 1000 gives it 1300 x 620.
    zoomObject(*role, Vec2{area.RW, area.RH} - roomAroundRole);
    role->centreContents();
    role->translate(area.CX, area.CY);
    role->name = "role";
    role_ = role;
    const auto begin = [this] {
        // The button is there from the opening on, but a press counts only while the character
        // waits.
        if (state_ != State::waiting) return;
        page_->context().sndMgr.tap();
        next();
    };
    component::add<component::Button>(*role, {.overScale = 1, .onRelease = begin});

    // The player is given the role's scale, so the zooming above has to come first.
    player_ = createIn<TutorialPlayer>(*page_, role->getRecordData(), role->xScale);
    player_->onDrawScale.add([this](const Placement& view, bool isAtOnce) { follow(view, isAtOnce); });
    player_->onStepComplete.add([this] { enter(State::drawing); });
    steps_.records.resize(player_->getData().outline.size());
    page_->saver().setCourse(toJson(player_->getData()));
}

void CourseMode::createCoverAndButtons() {
    undoButton_ = createIn<SideButton>(*page_,
                                       {.image = "assets/images/scene/connect/tutorial_draw/undo.png",
                                        .inset = 0.55,
                                        .onRelease = [this] { undo(); }},
                                       page_->context());
    cover_ = addVeil(*page_, {0.3, 0.3, 0.3, 0.3});
    cover_->alpha = 0;
    nextStep_ = createIn<SideButton>(
        *page_,
        {.image = "assets/images/scene/draw/next_step.png", .isRight = true, .onRelease = [this] { next(); }},
        page_->context());
    nextStep_->setBreath();
}

void CourseMode::start(CustomPage& page) {
    page.top().insert(player_->crayon());
    page.prepareToDraw();
    // Needed after `prepareToDraw`: in the opening state it keeps canvas and tray closed until the
    // timer has moved the tray away.
    update();
    page.context().timerMgr.setTimeout(startDelay, [this] {
        page_->worktable().hide();
        enter(State::waiting);
    });
}

// --- The state

void CourseMode::enter(State state) {
    state_ = state;
    // Zooming leaves the cover as the state before had it. From the first press to the end of the
    // first demonstration it therefore stays without a break.
    if (state != State::zooming) showCover(state == State::waiting || state == State::demonstrating);
    update();
}

void CourseMode::update() {
    const bool isComplete = state_ == State::complete;
    const MultitouchCanvas& outlines = canvasLayer_->outlineCanvas();
    canvasLayer_->setDrawable(state_ == State::drawing || isComplete);
    page_->worktable().setTouchable(isComplete);
    // It takes a new stroke to go on, also in a step that the child has come back to.
    nextStep_->isVisible =
        state_ == State::waiting || (state_ == State::drawing && outlines.hasUnrecordedSteps());
    nextStep_->setEnabled(nextStep_->isVisible);
    // Stays in sight during zooms and demonstrations, but can be pressed only while drawing.
    undoButton_->isVisible = !isComplete && !outlines.isEmpty();
    undoButton_->setEnabled(state_ == State::drawing);
}

void CourseMode::showCover(bool isShown) {
    TransitionManager& transMgr = page_->context().transMgr;
    // A fade that is still running would otherwise work against the new one.
    transMgr.cancel(cover_);
    transMgr.add(cover_, {.time = coverTime, .alpha = isShown ? 1 : 0});
}

// --- From step to step

void CourseMode::next() {
    // A stroke under way has to end first, so that it is recorded with the step it was drawn in.
    canvasLayer_->outlineCanvas().endAllFingers();
    if (state_ == State::waiting) {
        std::exchange(role_, nullptr)->removeSelf();
        player_->showThePartsThatNoNeedToDraw();
        // The child may be called away in the middle, and the drawing is saved as it is.
        canvasLayer_->countThePartsThatNoNeedToDraw(player_->photo());
    } else {
        // Counts only when a record was really made, so the sum over all steps matches the canvas.
        // The first press comes through the other branch and leaves the current step at 0.
        if (canvasLayer_->outlineCanvas().record()) ++steps_.records[steps_.current];
        ++steps_.current;
    }
    const CourseLesson& lesson = player_->getData();
    // With three outlines the step goes from 2 to 3 after the last one, which is past the end, and
    // colouring begins.
    if (steps_.current < std::ssize(lesson.outline))
        return zoomTo(lesson.viewOf(steps_.current), [this] { demonstrate(); });
    zoomTo(lesson.colorAnchors.empty() ? LessonAnchor() : lesson.colorAnchors.front(),
           [this] { prepareToColor(); });
}

void CourseMode::undo() {
    MultitouchCanvas& canvas = canvasLayer_->outlineCanvas();
    // A stroke that is under way is the latest one, and must not end in another step.
    canvas.endAllFingers();
    // Has to be asked before `canvas.undo()`, which can change the answer.
    const bool wasRecorded = !canvas.hasUnrecordedSteps();
    const CourseUndo result = undoInCourse(steps_, wasRecorded, canvas.undo());
    steps_ = result.steps;
    const auto goOn = [this, showsAgain = result.showsAgain] {
        showsAgain ? demonstrate() : enter(State::drawing);
    };
    // Three outcomes: going back needs a zoom first, an emptied step is demonstrated again where
    // it is, and otherwise only the buttons are brought up to date.
    if (result.goesBack) return zoomTo(player_->getData().viewOf(steps_.current), goOn);
    if (result.showsAgain) return demonstrate();
    update();
}

void CourseMode::zoomTo(const LessonAnchor& anchor, Callback<> done) {
    // Comes before the move, so canvas and undo are closed while the view changes. The callback
    // must lead on to another state.
    enter(State::zooming);
    player_->clearPrevDraw();
    player_->updateDrawScale(anchor, std::move(done));
}

void CourseMode::follow(const Placement& view, bool isAtOnce) {
    canvasLayer_->updateColouringTransform(view);
    // Puts the layer in place directly, which leaves the move below no distance to cover.
    if (isAtOnce) view.applyTo(*canvasLayer_);
    canvasLayer_->moveTo(view, followTime);  // also ends a move that is under way
}

void CourseMode::demonstrate() {
    enter(State::demonstrating);
    // The player reports the end through `onStepComplete`, which opens the canvas for drawing.
    player_->playStep(steps_.current);
}

// --- The end

void CourseMode::prepareToColor() {
    canvasLayer_->addThePartsThatNoNeedToDraw(player_->photo());
    canvasLayer_->setPaintReady(true);
    page_->worktable().prepareToDraw(Crayon::color);
    page_->setSliderValue(colouringBrushSize);
    page_->worktable().show();
    update();  // the tray has opened the canvas
    // The state is still zooming until the character has reached its place, so no stroke can be
    // drawn before `complete`.
    player_->fitToProperPosition(*canvasLayer_, [this] { complete(); });
}

void CourseMode::complete() {
    canvasLayer_->prepareToColor();
    canvasLayer_->endUndo();
    // From here on `maySave` is true, so this has to come before the quick save at the end.
    enter(State::complete);
    nextStep_->removeSelf();  // else it would breathe on, out of sight
    std::exchange(player_, nullptr)->removeSelf();
    page_->showNextStep();
    page_->quickSave();
}

// --- For the page

void CourseMode::hide() {
    // The player is gone in this state, so the return also keeps the calls below from using it.
    if (state_ == State::complete) return;
    player_->hide();
    if (nextStep_->isVisible) nextStep_->hide();  // else it appears in place when the stroke ends
    undoButton_->hide();
}

void CourseMode::show(double delay) {
    if (state_ == State::complete) return;
    player_->show(delay);
    nextStep_->show(delay);
    undoButton_->show(delay);
}

void CourseMode::onSystemResume() {
    if (player_) player_->onSystemResume();
}

}  // namespace ruxi::tutorial_draw
