#pragma once

#include "app/courses/character.h"
#include "app/ui/scene_tutorial_draw/course_steps.h"
#include "app/ui/scene_tutorial_draw/draw_mode.h"
#include "app/ui/scene_tutorial_draw/side_button.h"
#include "app/ui/scene_tutorial_draw/tutorial_player.h"

namespace ruxi::tutorial_draw {

// A course: a crayon shows each outline of a character, and the child draws it after.
// Nothing is scored. After the last step the page is a colouring page like any other,
// and only from then on is it kept.
class CourseMode : public DrawMode {
  public:
    // The character has been checked.
    explicit CourseMode(Character character) : character_(std::move(character)) {}

    Ref<CanvasManager> createCanvasLayer(CustomPage& page) override;
    void start(CustomPage& page) override;
    void hide() override;
    void show(double delay) override;
    bool maySave() const override { return state_ == State::complete; }
    void onSystemResume() override;

  private:
    enum class State {
        opening,  // the tray is still in sight
        waiting,  // the whole character is shown, until the first press
        zooming,
        demonstrating,
        drawing,
        complete,
    };

    void createRoleAndPlayer();
    void createCoverAndButtons();

    // Cover, canvas, tray and both buttons follow from the state.
    void enter(State state);
    void update();
    void showCover(bool isShown);

    void next();
    void undo();
    void zoomTo(const LessonAnchor& anchor, Callback<> done);
    void follow(const Placement& view, bool isAtOnce);
    void demonstrate();
    void prepareToColor();
    void complete();

    Character character_;
    CustomPage* page_ = nullptr;  // owns the mode
    Ref<CanvasManager> canvasLayer_;
    Ref<Group> role_;  // until the first press
    Ref<TutorialPlayer> player_;
    Ref<Rect> cover_;
    Ref<SideButton> nextStep_, undoButton_;

    State state_ = State::opening;
    CourseSteps steps_;
};

}  // namespace ruxi::tutorial_draw
