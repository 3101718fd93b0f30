#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "app/courses/course_lesson.h"
#include "skeleton/variants/combination.h"
#include "skeleton/view/custom_data.h"
#include "skeleton/view/spine_animation.h"

namespace ruxi {

class RecordDataMesh;

// The character of a course: it stands still and shows what its recorded strokes
// make, and pictures for parts that are not drawn. Place it first, then ask: all
// answers are about where it lies on the screen now.
class SpineRecord : public SpineAnimation {
  public:
    explicit SpineRecord(const std::string& nameOrJsonPath);

    const BonesConfig bonesConfig;
    const SkeletonCustomData customData;

    // What shows the part of a step: "arm" for "arm@2".
    std::vector<Ref<DisplayObject>> getTargetParts(const std::string& step) const;
    // The parts in the order of the lesson, each with all its steps.
    CourseLesson getRecordData(double lessonScale = 1) const;
    // The cells of a canvas that its outlines run through. `getIdInPosition` answers
    // the cell at a point of the canvas, whose middle is the screen's centre.
    std::set<std::string> getGrids(const DisplayObject& canvas,
                                   const std::function<std::string(Vec2)>& getIdInPosition) const;

  private:
    SpineRecord(const std::string& nameOrJsonPath, BonesConfig config);

    struct Part {
        std::string bone;
        Ref<DisplayObject> object;
        Ref<RecordDataMesh> drawn;  // nothing for a picture
    };
    std::vector<Part> parts() const;  // back to front
    static void addSteps(const Part& part, double scale, CourseLesson& lesson);
};

// A character of a role, mixed as the combination says, or by chance.
Ref<SpineRecord> createCombinedRole(const Combination& role,
                                    const std::optional<CombinationKey>& combination = {});

}  // namespace ruxi
