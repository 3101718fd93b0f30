#pragma once

#include <optional>
#include <vector>

#include "app/courses/course_lesson.h"
#include "lib/system/callback.h"
#include "strokes/drawing/canvas_manager.h"
#include "strokes/replay/record_player.h"

namespace ruxi::tutorial_draw {

// Demonstrates the outlines of a lesson, one step at a time: it zooms to the step and
// lets a crayon draw it in faint blue. Colours are never demonstrated. The order of the
// steps is up to its owner, and so is moving the child's canvas along with each zoom.
class TutorialPlayer : public Group {
  public:
    // `roleScale` is the size of the picture parts.
    TutorialPlayer(CourseLesson lesson, double roleScale)
        : lesson_(std::move(lesson)), roleScale_(roleScale) {}

    // A zoom to this placement begins. Whoever moves along has to jump there when the flag is set.
    Signal<const Placement&, bool> onDrawScale;
    Signal<> onStepComplete;

    const CourseLesson& getData() const { return lesson_; }
    // Other strokes and anchors; the picture parts stay.
    void setData(CourseLesson lesson);
    // Stops, and forgets what it has drawn unless that is to stay.
    void reset(bool keepsDrawn = false);

    // The layers of a lesson that an owner plays itself, outlines first. `recordBounds` is then where it
    // lies.
    std::vector<RecordList> createRecordData(const CourseLesson& lesson, const Bounds& bounds);
    Bounds recordBounds;
    static void tranlsatePoint(std::vector<StrokePoint>& points, std::size_t index, Vec2 way) {
        points.at(index) = StrokePoint::rounded(points.at(index).place() + way);
    }

    void playStep(int step);
    void clearPrevDraw();
    // Which of the lesson's wheels the step that is under way or comes next belongs to.
    std::optional<int> getDrawingWheelIndex() const;

    // Brings an anchor to the middle of the screen. Where the view is neither zoomed nor
    // going to be, it is done at once.
    void updateDrawScale(const LessonAnchor& anchor, Callback<> done);
    // Zooms so that what the child has outlined lies above the tray.
    void fitToProperPosition(const CanvasManager& canvasLayer, Callback<> done, bool isAtOnce = false);
    void resetDrawScale(Callback<> done, bool isAtOnce = false);

    // The demonstration fades while the child draws, and comes back after so many ms.
    void hide();
    void show(double delay);

    // Put it over everything else. It is removed with the player.
    const Ref<Group>& crayon() const { return crayon_; }
    // The picture parts, front to back. They are hidden at first.
    const std::vector<CanvasManager::Photo>& photo() const { return photo_; }
    void showThePartsThatNoNeedToDraw(bool areShown = true);

    void onSystemResume() { player_->canvas().texture()->redraw(); }

  protected:
    void build() override;
    void onRemove() override;

  private:
    void zoom(const Placement& view, double time, Callback<> done, bool isAtOnce = false);
    void fade(double alpha, double delay);

    CourseLesson lesson_;
    double roleScale_;
    Ref<Group> group_;  // all that is zoomed
    Ref<Group> crayon_;
    Ref<RecordPlayer> player_;
    std::vector<CanvasManager::Photo> photo_;
    TransitionManager transMgr_;
};

}  // namespace ruxi::tutorial_draw
