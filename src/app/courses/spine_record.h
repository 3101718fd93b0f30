#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "app/courses/course_lesson.h"
#include "app/courses/spine_role.h"
#include "skeleton/variants/combination.h"

namespace ruxi {

// The character of a course: it stands still and shows what its recorded strokes
// make, and pictures for parts that are not drawn. Place it first, then ask: all
// answers are about where it lies on the screen now.
class SpineRecord : public SpineRole {
  public:
    explicit SpineRecord(const std::string& nameOrJsonPath);

    const BonesConfig bonesConfig;

    // The objects that show the part of a step. The steps "arm" and "arm@2" both draw the part "arm".
    std::vector<Ref<DisplayObject>> getTargetParts(const std::string& step) const override;
    // The parts in the order of the lesson, each with all its steps.
    CourseLesson getRecordData(double lessonScale = 1) const;
    // The cells of a canvas that its outlines run through. `getIdInPosition` returns the cell at a
    // point of the canvas, whose middle is the screen's centre.
    std::set<std::string> getGrids(const DisplayObject& canvas,
                                   const std::function<std::string(Vec2)>& getIdInPosition) const;

  private:
    SpineRecord(const std::string& nameOrJsonPath, BonesConfig config);
};

// A character whose drawn parts are painted from their strokes, with their own brushes,
// in place of the pictures. It can play animations.
class SpineDrawPlayer : public SpineRole {
  public:
    explicit SpineDrawPlayer(const std::string& nameOrJsonPath);

    // The parts back to front. Every step looks at the middle of its part, and is named
    // after its bone.
    CourseLesson getRecordData() const;
};

// A character of a role, mixed as the combination says, or at random.
Ref<SpineRecord> createCombinedRole(const Combination& role,
                                    const std::optional<CombinationKey>& combination = {});

}  // namespace ruxi
