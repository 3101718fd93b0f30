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

// All that a course needs of its character: what is drawn, step by step, in content
// coordinates. Kept beside a drawing as "course.json".
struct CourseLesson {
    RecordList outline, color;
    std::vector<LessonAnchor> outlineAnchors, colorAnchors;  // one for each step
    std::vector<LessonPhoto> photoList;

    std::vector<std::string> bonesToDraw() const;  // the names of the outline steps
};

Json toJson(const CourseLesson& lesson);
// Invalid entries are left out.
CourseLesson readCourseLesson(const Json& value);

}  // namespace ruxi
