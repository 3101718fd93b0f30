#include "app/ui/scene_mini_game/reel_plan.h"

namespace ruxi::mini_game {

namespace {
constexpr int fewestReels = 3, mostReels = 4;
constexpr std::size_t variantsOfARealChoice = 3;
}  // namespace

ReelPlan planReels(const PartLists& lists, const std::string& typeName) {
    const int listCount = static_cast<int>(lists.size());
    const bool skipsBody = typeName != "photo" && listCount > fewestReels;
    ReelPlan plan;
    int choices = 0;
    for (int i = 0; i < listCount; ++i) {
        if (skipsBody && lists[i].front().starts_with("body"))
            plan.bodyIndex = i;
        else if (lists[i].size() >= variantsOfARealChoice)
            ++choices;
    }
    const int reelCount = choices > fewestReels ? mostReels : fewestReels;
    for (int i = 0; i < listCount && std::ssize(plan.reelLists) < reelCount; ++i)
        if (i != plan.bodyIndex) plan.reelLists.push_back(i);
    return plan;
}

std::vector<std::string> combineReels(const PartLists& lists, const ReelPlan& plan,
                                      const std::vector<std::string>& shown, Random& random) {
    std::vector<std::string> key;
    for (const std::vector<std::string>& variants : lists) key.push_back(random.pick(variants));
    if (plan.bodyIndex) key[*plan.bodyIndex] = lists[*plan.bodyIndex].front();
    for (std::size_t reel = 0; reel < plan.reelLists.size(); ++reel)
        key[plan.reelLists[reel]] = shown.at(reel);
    return key;
}

}  // namespace ruxi::mini_game
