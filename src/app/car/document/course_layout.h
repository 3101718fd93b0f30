#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/files/folders.h"

namespace ruxi::car {

// A layer in the layout of a car course.
struct CourseElement {
    std::string key;
    std::string name;  // of a wheel, its picture
    Vec2 size;
    bool isHide = false;
    std::optional<Vec2> localPos;  // from the middle of the grey template, if the layout has one

    bool isWheel() const { return key.find("wheel") != std::string::npos; }
};

// Throws when the file is missing or invalid.
std::vector<CourseElement> loadCourseLayout(const std::string& path, Folder folder = Folder::resource);

}  // namespace ruxi::car
