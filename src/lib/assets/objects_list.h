#pragma once

#include <string>
#include <vector>

namespace ruxi {

// Something to draw on: a layout or a picture, and its small picture in the gallery.
struct ObjectTemplate {
    std::string file, thumbFile;
};

// In the order they are shown in; only those that have been painted so far.
std::vector<ObjectTemplate> objectsList();

}  // namespace ruxi
