/*
 * Converts a course lesson to and from JSON and works out how far the view may zoom in on an
 * outline step. Steps and anchors are kept in two parallel lists, matched by index, so reading
 * adds to both or to neither. viewOf() and bonesToDraw() rely on that pairing.
 */
#include "app/courses/course_lesson.h"

#include <algorithm>
#include <cmath>

#include "engine/base/error.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

Json toJson(const std::vector<LessonAnchor>& anchors) {
    Json list = Json::array();
    for (const LessonAnchor& anchor : anchors)
        list.push_back({{"x", anchor.place.x},
                        {"y", anchor.place.y},
                        {"drawScale", anchor.drawScale},
                        {"boneName", anchor.boneName}});
    return list;
}

LessonAnchor readAnchor(const Json& value) {
    // A place is required and at() throws without it; zoom and name have defaults.
    return {{value.at("x"), value.at("y")}, value.value("drawScale", 1.0), value.value("boneName", "")};
}

// A step that draws nothing is left out together with its anchor.
void readSteps(const Json& steps, const Json& anchorList, RecordList& records,
               std::vector<LessonAnchor>& anchors) {
    for (std::size_t i = 0; i < steps.size(); ++i) {
        // Each step is read in an array of its own, so that a dropped one cannot shift the others
        // against their anchors. If step 1 of 0, 1, 2 is empty, steps 0 and 2 remain, with anchors
        // 0 and 2.
        RecordList step = readRecordList(Json::array({steps.at(i)}));
        if (step.empty()) continue;
        // A step beyond the end of the anchor list gets a default anchor. A bad anchor throws
        // before either list has grown.
        anchors.push_back(i < anchorList.size() ? readAnchor(anchorList.at(i)) : LessonAnchor());
        records.push_back(std::move(step.front()));
    }
}

}  // namespace

std::vector<std::string> CourseLesson::bonesToDraw() const {
    if (!partNames.empty()) return partNames;
    std::vector<std::string> names;
    for (const LessonAnchor& anchor : outlineAnchors) names.push_back(anchor.boneName);
    return names;
}

LessonAnchor CourseLesson::viewOf(int step) const {
    constexpr double margin = 50;  // for the finger
    const Vec2 reach{screen().RW / 2 - margin, screen().RH / 2 - margin};
    LessonAnchor anchor = outlineAnchors.at(step);
    for (const StrokeStep& stroke : outline.at(step))
        for (const StrokePoint& point : stroke.points) {
            const Vec2 offset = point.place() - anchor.place;
            // The part of the way to the margin that the point takes up without zoom, on the worse
            // axis. If reach.x is 450, a point 300 to the side has a share of 2/3; at zoom 2 that
            // is 4/3, too far, so the zoom drops to 1.5 and the point lands exactly on the margin.
            const double share = std::max(std::abs(offset.x) / reach.x, std::abs(offset.y) / reach.y);
            // Unzoomed, the whole character is in view.
            if (share * anchor.drawScale > 1) anchor.drawScale = std::max(1 / share, 1.0);
        }
    return anchor;
}

Json toJson(const CourseLesson& lesson) {
    Json photos = Json::array();
    for (const LessonPhoto& photo : lesson.photoList)
        photos.push_back({{"path", photo.path}, {"x", photo.place.x}, {"y", photo.place.y}});
    // Outline before colour: readCourseLesson() tells the two apart by position. It does not read
    // "bonesToDraw" back; a lesson that was read takes its names from the outline anchors.
    return {{"info",
             {{"data", {toJson(lesson.outline), toJson(lesson.color)}},
              {"photoList", photos},
              {"tutorialInfo",
               {{"outline", toJson(lesson.outlineAnchors)}, {"color", toJson(lesson.colorAnchors)}}},
              {"bonesToDraw", lesson.bonesToDraw()},
              {"version", "1.3"}}}};
}

CourseLesson readCourseLesson(const Json& value) {
    CourseLesson lesson;
    try {
        const Json& info = value.at("info");
        const Json& steps = info.at("data");
        const Json anchors = info.value("tutorialInfo", Json::object());
        // Without "tutorialInfo" or its entry the anchor list is null, which has size 0, so all
        // steps get default anchors.
        readSteps(steps.at(0), anchors.value("outline", Json()), lesson.outline, lesson.outlineAnchors);
        readSteps(steps.at(1), anchors.value("color", Json()), lesson.color, lesson.colorAnchors);
        for (const Json& photo : info.at("photoList"))
            lesson.photoList.push_back({photo.at("path"), {photo.at("x"), photo.at("y")}});
    } catch (const Json::exception& error) {
        // The exception ends the reading, but what was read before it is kept: after a bad photo
        // the steps and the earlier photos are still there.
        logLine(std::string("a lesson makes no sense: ") + error.what());
    }
    return lesson;
}

}  // namespace ruxi
