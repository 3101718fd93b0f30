#pragma once

#include <string>
#include <vector>

namespace ruxi {

struct CourseInfo {
    std::string name;   // of its role, or of a car's course folder
    std::string label;  // for developers, and for a card without a picture
};

// The courses of an edition by its suffix (`age_suffix` of the configuration), in
// the order they are shown in.
const std::vector<CourseInfo>& courseInfo(const std::string& ageSuffix);

}  // namespace ruxi
