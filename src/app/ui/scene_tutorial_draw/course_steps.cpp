#include "app/ui/scene_tutorial_draw/course_steps.h"

namespace ruxi::tutorial_draw {

CourseUndo undoInCourse(CourseSteps steps, bool wasRecorded, Undone undone) {
    if (steps.records.empty() || !wasRecorded || undone == Undone::nothing) return {std::move(steps)};
    const bool goesBack = steps.records[steps.current] == 0 && steps.current > 0;
    if (goesBack) --steps.current;
    int& records = steps.records[steps.current];
    const bool showsAgain = undone == Undone::record && records > 0 && --records == 0;
    return {std::move(steps), goesBack, showsAgain};
}

}  // namespace ruxi::tutorial_draw
