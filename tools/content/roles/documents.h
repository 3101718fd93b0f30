#pragma once

#include <nlohmann/json.hpp>

#include "figure.h"

namespace content {

// What the program reads about characters.
nlohmann::json skeletonOf(const Role& role, const Figure& figure);
nlohmann::json bonesOf(const Role& role);
// Largest width and height, smallest width and height of all mixtures.
nlohmann::json sizesOf(const Role& role, const std::vector<Figure>& figures);

// Lets the program exchange the parts of some random mixtures: returns those that it cannot build, or that
// look otherwise than here.
std::vector<std::string> mergeFaults(const Role& role, const std::vector<Figure>& figures);

}  // namespace content
