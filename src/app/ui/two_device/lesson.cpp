// Teacher and student: one draws a part, the other copies it, and the first passes or refuses
// the copy.

#include "app/connect/connect_service.h"
#include "app/courses/spine_record.h"
#include "app/ui/corner_buttons.h"
#include "app/ui/two_device/button_hint.h"
#include "app/ui/two_device/game_page.h"

namespace ruxi::two_device {

namespace {

constexpr double faint = 0.25, fadeTime = 1000, hintLimit = 3000, reviewSpacing = 130;
constexpr double longestRoundTrip = 2000;  // of a signal and what crosses it, in ms

class Lesson : public Game {
  protected:
    // A round goes from teacherDraws to studentDraws to studentHasDrawn, then back to the first on
    // a pass or to the second on a refusal. Each device keeps its own state and follows the other
    // by signals, so the two can differ while a signal travels.
    enum class State { teacherDraws, studentDraws, studentHasDrawn, over };

    explicit Lesson(GamePage& page)
        : Game(page),
          otherCanvas_(page.addPartnerCanvas<TutorialCanvas>(partnerBlue)),
          canvas_(page.addOwnCanvas<TutorialCanvas>(1)),
          notice_(
              createIn<Text>(page.overMask(),
                             {.x = screen().CX, .y = rightCorner().y, .size = 60, .colour = {0, 0, 0, 0.5}})),
          hourglass_(page.addHourglass(rightCorner().y + 50)) {
        otherCanvas_->alpha = faint;
        hideNotice();
    }

    bool isStudentsTurn() const { return state_ == State::studentDraws || state_ == State::studentHasDrawn; }

    void showNotice(const std::string& key) {
        notice_->setText(page_.text(key));
        notice_->isVisible = true;
    }
    void hideNotice() { notice_->isVisible = false; }
    // While the other child draws.
    void showHourglass(bool isShown) { hourglass_->isVisible = isShown; }

    // Strokes are ended first so that one still under way belongs to the step. Once recorded, they
    // can't be taken back by an undo.
    void closeStep() {
        page_.endStrokes();
        canvas_->record();
        otherCanvas_->record();
    }

    void onStop() override {
        state_ = State::over;
        hideNotice();
        showHourglass(false);
    }

    GameResult result() override {
        return {.layout = "tutorial_complete",
                .drawings = {GameDrawing({canvas_}), GameDrawing({otherCanvas_})},
                .celebratesUnsaved = true};
    }

    void restart(connect::Service& service, const std::string& deviceId) override {
        service.onTutorialDraw(page_.params().courseInfo, deviceId);
    }

    State state_ = State::teacherDraws;
    // Declared in this order because members are built in it: the partner's canvas is added first
    // and so lies behind the own one.
    Ref<TutorialCanvas> otherCanvas_, canvas_;

  private:
    Ref<Text> notice_;
    Ref<Image> hourglass_;
};

class Teacher : public Lesson {
  public:
    explicit Teacher(GamePage& page)
        : Lesson(page),
          nextStep_(page.addButton("next", rightCorner(), [this] { handOver(); })),
          reviewPass_(
              page.addButton("pass", {screen().CX + reviewSpacing, rightCorner().y}, [this] { pass(); })),
          reviewNo_(
              page.addButton("refuse", {screen().CX - reviewSpacing, rightCorner().y}, [this] { refuse(); })),
          nextHint_(nextStep_, hintLimit, page.scene().transMgr),
          passHint_(reviewPass_, hintLimit, page.scene().transMgr) {
        // Without a course the teacher draws freely, with no guide.
        if (page.params().courseInfo) {
            courseRole_ = page.params().courseInfo->createRole();
            courseRole_->alpha = faint;
            page.addGuide(courseRole_, {200, 200});
        }
        // The page begins masked. The teacher has the first turn and lifts the mask at once, while
        // the student's stays until beginCopy().
        page.setMask(false);
        showNotice("label_hint_teacher");
        page.scene().timerMgr.setTimeout(1000, [this] {
            // A teacher who hands over within the first second isn't told to draw any more.
            if (state_ == State::teacherDraws) page_.announce("speech_hint_teacher");
        });
    }

  private:
    void tick() override {
        nextHint_.tick();
        passHint_.tick();
        passTravels_ = std::max(passTravels_ - tickTime, 0.0);
    }

    void onTouch(TouchPhase) override {
        hideNotice();
        // Finishing is offered only between a pass and the next stroke, so a lesson doesn't end in
        // the middle of a part.
        page_.showFinish(false);
        nextHint_.reset();
    }

    void onFingerRelease() override { showDrawingButtons(true); }

    void onUndo() override {
        // Signals only an undo that took something back, which keeps the student's copy in step.
        if (page_.undoOwn()) page_.base().sendSignal("teacher_undo");
        showDrawingButtons(canvas_->hasUnrecordedSteps());
    }

    void onFinish() override {
        page_.askToFinish([this] {
            page_.base().sendSignal("teacher_end");
            page_.end();
        });
    }

    void showDrawingButtons(bool isShown) {
        nextHint_.stop();
        nextStep_->isVisible = isShown;
        page_.showUndo(isShown);
    }

    void showReviewButtons(bool isShown) {
        passHint_.stop();
        reviewPass_->isVisible = reviewNo_->isVisible = isShown;
    }

    // The student's canvas goes to 0 and not to faint while the teacher draws, so the copies don't
    // show through the next part.
    void makeOtherCanvasMain(bool isMain) {
        page_.setMask(isMain);
        otherCanvas_->alpha = isMain ? 1 : 0;
        canvas_->alpha = isMain ? faint : 1;
        if (courseRole_) courseRole_->isVisible = !isMain;
    }

    void handOver() {
        // A second tap finds the state changed and does nothing.
        if (state_ != State::teacherDraws) return;
        state_ = State::studentDraws;
        closeStep();
        showDrawingButtons(false);
        makeOtherCanvasMain(true);
        showHourglass(true);
        // Sent last: the teacher's strokes are ended and recorded, and mayPartnerDraw() already
        // allows the student.
        page_.base().sendSignal("teacher_next");
    }

    void takeOver() {
        state_ = State::teacherDraws;
        showReviewButtons(false);
        showHourglass(false);
        makeOtherCanvasMain(false);
    }

    void pass() {
        if (state_ != State::studentHasDrawn) return;
        takeOver();
        // The student's strokes are left unrecorded here until the next handOver(), so a
        // "student_undo" that crosses the pass can still be carried out.
        passTravels_ = longestRoundTrip;
        page_.base().sendSignal("student_review_pass");
        page_.showFinish(true);
        showNotice("label_hint_teacher");
        page_.announce("speech_hint_teacher");
    }

    void refuse() {
        if (state_ != State::studentHasDrawn) return;
        state_ = State::studentDraws;
        // Ends a stroke under way before the loop wipes the copy. The loop stops at the last
        // recorded step, so parts passed earlier stay.
        page_.endStrokes();
        while (page_.undoPartners()) continue;
        showReviewButtons(false);
        showHourglass(true);
        page_.base().sendSignal("student_undo_current_step");
    }

    // The student draws on until it hears of a pass, and ends its strokes then.
    bool mayPartnerDraw() const override { return isStudentsTurn() || passTravels_ > 0; }
    void onPartnerTouch() override { passHint_.reset(); }

    void onSignal(const std::string& event, const std::string&) override {
        // Stands before the check of the turn, because after a pass the state is already
        // teacherDraws while undos may still arrive.
        if (event == "student_undo" && mayPartnerDraw()) page_.undoPartners();
        if (!isStudentsTurn()) return;
        if (event == "student_next") takeOver();  // it does without a review
        if (event != "student_complete") return;
        state_ = State::studentHasDrawn;
        showHourglass(false);
        showReviewButtons(true);
    }

    void onStop() override {
        Lesson::onStop();
        showDrawingButtons(false);
        showReviewButtons(false);
    }

    Ref<ui::Button> nextStep_, reviewPass_, reviewNo_;
    ButtonHint nextHint_, passHint_;
    Ref<SpineRecord> courseRole_;
    double passTravels_ = 0;  // for so many ms more, at most
};

class Student : public Lesson {
  public:
    explicit Student(GamePage& page) : Lesson(page) {
        page.hideTvButton();
        showHourglass(true);
    }

  private:
    void tick() override {}
    void onFinish() override {}

    // The teacher's part fades out when a stroke begins and comes back to faint on release.
    void onTouch(TouchPhase phase) override {
        hideNotice();
        if (phase == TouchPhase::began) fadeTarget(0);
    }

    void onFingerRelease() override {
        page_.showUndo(true);
        fadeTarget(faint);
        // The first release after beginCopy() reports the copy; further strokes find the state
        // already set and send nothing. The teacher can therefore review while the student draws
        // on.
        if (std::exchange(state_, State::studentHasDrawn) != State::studentHasDrawn)
            page_.base().sendSignal("student_complete");
    }

    void onUndo() override {
        if (page_.undoOwn()) page_.base().sendSignal("student_undo");
        page_.showUndo(canvas_->hasUnrecordedSteps());
    }

    void fadeTarget(double alpha) {
        // A fade takes a second, and a short stroke ends sooner. Without the cancel two fades
        // would pull at the same alpha.
        page_.scene().transMgr.cancel(otherCanvas_.get());
        page_.scene().transMgr.add(otherCanvas_, {.time = fadeTime, .alpha = alpha});
    }

    bool mayPartnerDraw() const override { return state_ == State::teacherDraws; }
    void onPartnerTouch() override { showNotice("label_hint_student_teacher_is_drawing"); }

    // Signals count only in the state they fit. A pass or refusal is heard after the copy was
    // reported, and "teacher_end" only once a part has passed.
    void onSignal(const std::string& event, const std::string&) override {
        if (state_ == State::teacherDraws) {
            if (event == "teacher_undo") page_.undoPartners();
            if (event == "teacher_next") beginCopy("hint_student");
            if (event == "teacher_end" && hasPassed_) page_.end();
        } else if (state_ == State::studentHasDrawn) {
            if (event == "student_review_pass") onPassed();
            if (event == "student_undo_current_step") onRefused();
        }
    }

    // The hint is the common part of two keys: "hint_student" shows "label_hint_student" and
    // speaks "speech_hint_student".
    void beginCopy(const std::string& hint) {
        page_.endStrokes();
        state_ = State::studentDraws;
        page_.setMask(false);
        showHourglass(false);
        showNotice("label_" + hint);
        page_.announce("speech_" + hint);
    }

    // A finger that was still down is never released, so the target is brought back here.
    void endCopy() {
        page_.endStrokes();
        page_.showUndo(false);
        fadeTarget(faint);
    }

    void onPassed() {
        endCopy();
        closeStep();
        state_ = State::teacherDraws;
        hasPassed_ = true;
        page_.setMask(true);
        showHourglass(true);
        // Hides the finished part so that the next one starts on an empty view; result() brings it
        // back.
        otherCanvas_->fakeClear();
    }

    void onRefused() {
        endCopy();
        // The teacher has wiped what it had. These undos take back what was still on its way.
        while (page_.undoOwn()) page_.base().sendSignal("student_undo");
        // Sets the state back to studentDraws, so the next release reports the new copy.
        beginCopy("hint_student_again");
    }

    GameResult result() override {
        // Has to come first, because GameDrawing paints its picture from the canvas as soon as
        // Lesson::result() builds it.
        otherCanvas_->removeAllFakeClearObjects();
        return Lesson::result();
    }

    bool hasPassed_ = false;
};

}  // namespace

std::unique_ptr<Game> makeLesson(GamePage& page) {
    if (page.params().isStudent) return std::make_unique<Student>(page);
    return std::make_unique<Teacher>(page);
}

}  // namespace ruxi::two_device
