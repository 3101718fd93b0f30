#pragma once

#include <string>
#include <vector>

#include "strokes/canvas/record_canvas.h"

namespace ruxi::tutorial_draw {

// Which step of a course the child works on, and how many records of its canvas belong
// to each step. A step has several when the child came back to it and drew more.
struct CourseSteps {
    std::vector<int> records;  // one entry for each step of the lesson
    int current = 0;

    bool operator==(const CourseSteps&) const = default;
};

// What the course does after a stroke was taken back.
struct CourseUndo {
    CourseSteps steps;
    bool goesBack = false;    // to the step before, which is the current one now
    bool showsAgain = false;  // nothing is left of the current step: it is demonstrated again
};

// `wasRecorded`: the stroke belonged to a record. `undone` is the canvas's answer.
CourseUndo undoInCourse(CourseSteps steps, bool wasRecorded, Undone undone);

// What the child has drawn of one part.
struct PartData {
    std::string partName;
    RecordList outline;

    bool operator==(const PartData&) const = default;
};

// Deals the records of the outline canvas out to the steps, which have these names. Steps
// without a record are left out.
std::vector<PartData> drawnParts(const CourseSteps& steps, const std::vector<std::string>& names,
                                 const RecordList& records);

}  // namespace ruxi::tutorial_draw
