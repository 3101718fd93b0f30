/*
 * Does the bookkeeping between steps and canvas records without touching the canvas itself. One
 * function adjusts the counts after an undo, the other uses them to cut the flat list of records
 * into parts.
 */
#include "app/ui/scene_tutorial_draw/course_steps.h"

#include <iterator>

namespace ruxi::tutorial_draw {

CourseUndo undoInCourse(CourseSteps steps, bool wasRecorded, Undone undone) {
    if (steps.records.empty() || !wasRecorded || undone == Undone::nothing) return {std::move(steps)};
    // Records {1, 0} at step 1: undoing a whole record goes back to step 0 and lowers its count to
    // 0, so that step is shown again. With {2, 0} one record is left, and drawing goes on without
    // a demonstration.
    const bool goesBack = steps.records[steps.current] == 0 && steps.current > 0;
    if (goesBack) --steps.current;
    int& records = steps.records[steps.current];
    const bool showsAgain = undone == Undone::record && records > 0 && --records == 0;
    return {std::move(steps), goesBack, showsAgain};
}

std::vector<PartData> drawnParts(const CourseSteps& steps, const std::vector<std::string>& names,
                                 const RecordList& records) {
    std::vector<PartData> parts;
    auto first = records.begin();
    for (std::size_t step = 0; step < steps.records.size(); ++step) {
        // Stops at the end of the list if the counts ask for more than it holds.
        const auto last = std::ranges::next(first, steps.records[step], records.end());
        if (first != last) parts.push_back({names.at(step), RecordList(first, last)});
        first = last;
    }
    return parts;
}

}  // namespace ruxi::tutorial_draw
