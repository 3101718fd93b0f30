#include "app/courses/course_lesson.h"

#include "engine/base/error.h"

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

std::vector<LessonAnchor> readAnchors(const Json& list) {
    std::vector<LessonAnchor> anchors;
    for (const Json& each : list)
        anchors.push_back(
            {{each.at("x"), each.at("y")}, each.value("drawScale", 1.0), each.value("boneName", "")});
    return anchors;
}

}  // namespace

std::vector<std::string> CourseLesson::bonesToDraw() const {
    std::vector<std::string> names;
    for (const LessonAnchor& anchor : outlineAnchors) names.push_back(anchor.boneName);
    return names;
}

Json toJson(const CourseLesson& lesson) {
    Json photos = Json::array();
    for (const LessonPhoto& photo : lesson.photoList)
        photos.push_back({{"path", photo.path}, {"x", photo.place.x}, {"y", photo.place.y}});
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
        lesson.outline = readRecordList(info.at("data").at(0));
        lesson.color = readRecordList(info.at("data").at(1));
        lesson.outlineAnchors = readAnchors(info.at("tutorialInfo").at("outline"));
        lesson.colorAnchors = readAnchors(info.at("tutorialInfo").at("color"));
        for (const Json& photo : info.at("photoList"))
            lesson.photoList.push_back({photo.at("path"), {photo.at("x"), photo.at("y")}});
    } catch (const Json::exception& error) {
        logLine(std::string("a lesson makes no sense: ") + error.what());
    }
    lesson.outlineAnchors.resize(lesson.outline.size());
    lesson.colorAnchors.resize(lesson.color.size());
    return lesson;
}

}  // namespace ruxi
