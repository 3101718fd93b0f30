#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ruxi::levels {

// The paths of two pictures that belong together.
struct MatchPair {
    std::string silhouette, shape;
};

// The 25 pairs of "flat_shape" or "stone_shape". Empty for another key.
std::vector<MatchPair> trainMatchList(std::string_view key);
// The pairs of "fruit" or "number", whose pictures nobody has drawn. Empty for another key.
std::vector<MatchPair> matchImagesList(std::string_view key);

// The path of a file in the folder of the matching games.
std::string matchImagePath(std::string_view file);

}  // namespace ruxi::levels
