#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/random.h"

namespace ruxi::mini_game {

// The variants of each type of a role's parts.
using PartLists = std::vector<std::vector<std::string>>;

// Which part lists of a role the slot machine's reels carry.
struct ReelPlan {
    std::vector<int> reelLists;    // for each reel the index of its list
    std::optional<int> bodyIndex;  // of the list of bodies, where that is kept off the reels
};

// Three reels, or four for a role with more than three lists that offer a real choice.
ReelPlan planReels(const PartLists& lists, const std::string& typeName);

// One variant of each list: the one that its reel shows, the first body, or else a random one.
std::vector<std::string> combineReels(const PartLists& lists, const ReelPlan& plan,
                                      const std::vector<std::string>& shown, Random& random);

}  // namespace ruxi::mini_game
