/*
 * Builds two fixed course lists once and returns one by reference. Only the exact suffix "3+"
 * gives the cars; any other suffix gives the list of roles.
 */
#include "lib/assets/course_info.h"

namespace ruxi {

namespace {

std::vector<CourseInfo> carCourses() {
    std::vector<CourseInfo> courses;
    // Written out because the numbers are not evenly spaced: 901 and 902 come between, and 1500,
    // 3900 and 5500 to 5800 are absent. 100 becomes "car_100".
    for (const int number :
         {100,  200,  300,  400,  500,  600,  700,  800,  900,  901,  902,  1000, 1100, 1200, 1300, 1400,
          1600, 1700, 1800, 1900, 2000, 2100, 2200, 2300, 2400, 2500, 2600, 2700, 2800, 2900, 3000, 3100,
          3200, 3300, 3400, 3500, 3600, 3700, 3800, 4000, 4100, 4200, 4300, 4400, 4500, 4600, 4700, 4800,
          4900, 5000, 5100, 5200, 5300, 5400, 5900, 6000, 6100, 6200, 6300, 6400, 6500, 6600, 6700, 6800})
        courses.push_back({"car_" + std::to_string(number), ""});
    return courses;
}

}  // namespace

const std::vector<CourseInfo>& courseInfo(const std::string& ageSuffix) {
    static const std::vector<CourseInfo> courses = {
        {"animal", "动物"}, {"human", "人"},          {"photo", "实物"}, {"monster3", "怪物3"},
        {"face3", "脸3"},   {"stickman3", "火柴人3"}, {"zawu", "杂物"}};
    static const std::vector<CourseInfo> forOlderChildren = carCourses();
    return ageSuffix == "3+" ? forOlderChildren : courses;
}

}  // namespace ruxi
