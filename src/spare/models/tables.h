#pragma once

#include <map>
#include <string>

#include "lib/assets/course_info.h"

namespace ruxi::spare {

struct CourseEntry {
    CourseInfo info;
    int id = 0;  // its position in the edition, from 1
    bool isFree = false;
};

// The courses of an edition under their positions, and the free car painting under "car_free".
inline std::map<std::string, CourseEntry> allCourses(const std::string& ageSuffix) {
    std::map<std::string, CourseEntry> courses{{"car_free", {.isFree = true}}};
    int id = 0;
    for (const CourseInfo& info : courseInfo(ageSuffix)) {
        ++id;
        courses[std::to_string(id)] = {info, id};
    }
    return courses;
}

}  // namespace ruxi::spare
