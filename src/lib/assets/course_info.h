#pragma once

#include <string>
#include <vector>

namespace ruxi {

// The courses of an edition by its suffix (`age_suffix` of the configuration), in
// the order they are shown in.
const std::vector<std::string>& courseInfo(const std::string& ageSuffix);

}  // namespace ruxi
