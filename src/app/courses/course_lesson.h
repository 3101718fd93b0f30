#pragma once

#include <string>
#include <vector>

#include "engine/files/json.h"
#include "strokes/records/stroke_step.h"

namespace ruxi {

// Where a course looks while it shows one step.
struct LessonAnchor {
    Vec2 place;
    double drawScale = 1;  // how far it zooms in
    std::string boneName;  // names the step: "arm", its second one "arm@2"
};

// A part that is shown as a picture, not drawn.
struct LessonPhoto {
    std::string path;
    Vec2 place;
};

// The steps that draw one wheel, counted from 0. The lesson of a role has no wheels.
struct LessonWheel {
    std::vector<int> outline;
};

// All that a course needs of its character: what is drawn, step by step, in content
// coordinates. Kept beside a drawing as "course.json".
struct CourseLesson {
    RecordList outline, color;
    std::vector<LessonAnchor> outlineAnchors, colorAnchors;  // one for each step
    std::vector<LessonPhoto> photoList;
    std::vector<LessonWheel> wheelData;
    std::vector<std::string> partNames;  // only of a lesson that names its parts, not its steps

    std::vector<std::string> bonesToDraw() const;  // `partNames`, or else the names of the outline steps
    // The anchor of an outline step, with less zoom if a line would otherwise leave the screen.
    LessonAnchor viewOf(int step) const;
};

Json toJson(const CourseLesson& lesson);
// Invalid entries are left out.
CourseLesson readCourseLesson(const Json& value);

}  // namespace ruxi
