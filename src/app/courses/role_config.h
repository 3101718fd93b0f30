#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

namespace ruxi {

using PartSet = std::vector<std::string>;  // types of body parts

// The roles that two children can draw, each split into two halves.
const std::map<std::string, std::array<PartSet, 2>>& roleConfig();

}  // namespace ruxi
