/*
 * Builds the paths of the picture pairs for the matching games from a key, which is both the
 * folder and the choice of naming scheme. Numbers in the file names start at 1.
 */
#include "levels/games/matching/match_images.h"

namespace ruxi::levels {

namespace {

constexpr int motifCount = 25, numberCount = 5;

MatchPair pairIn(std::string_view folder, const std::string& silhouette, const std::string& shape) {
    const std::string start = matchImagePath(folder) + "/";
    return {start + silhouette + ".png", start + shape + ".png"};
}

}  // namespace

std::string matchImagePath(std::string_view file) {
    return std::string("assets/images/scene/game/match/").append(file);
}

std::vector<MatchPair> trainMatchList(std::string_view key) {
    if (key != "flat_shape" && key != "stone_shape") return {};
    std::vector<MatchPair> pairs;
    for (int number = 1; number <= motifCount; ++number) {
        // Numbers below ten get a leading zero: 7 gives "shade07.png" and "shape07.png", 12 gives
        // "shade12.png".
        const std::string digits = (number < 10 ? "0" : "") + std::to_string(number);
        pairs.push_back(pairIn(key, "shade" + digits, "shape" + digits));
    }
    return pairs;
}

std::vector<MatchPair> matchImagesList(std::string_view key) {
    std::vector<MatchPair> pairs;
    // The number follows from the pairs made so far, so the order of the fruits matters: "pear"
    // comes third and belongs to "fruit-shape3.png".
    const auto nextNumber = [&pairs] { return std::to_string(pairs.size() + 1); };
    if (key == "fruit")
        for (const std::string fruit : {"melon", "apple", "pear", "grape", "peach", "berry"})
            pairs.push_back(pairIn(key, "fruit-shape" + nextNumber(), "fruit-" + fruit));
    if (key == "number")
        while (pairs.size() < numberCount)
            pairs.push_back(pairIn(key, "number-" + nextNumber(), "number-shape" + nextNumber()));
    return pairs;
}

}  // namespace ruxi::levels
