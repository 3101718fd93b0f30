#pragma once

#include <string>
#include <vector>

namespace ruxi::car {

inline constexpr int sectionCount = 12;

// A road to drive on.
struct LevelInfo {
    std::string levelId;            // the section "level" + levelId; empty: a random one
    std::string bkg = "play_bkg1";  // the layout behind it
};

// What the numbered buttons stand for: a random road, then each section.
inline std::vector<LevelInfo> levelSetting() {
    std::vector<LevelInfo> list(1);
    for (int section = 1; section <= sectionCount; ++section) list.push_back({std::to_string(section)});
    return list;
}

}  // namespace ruxi::car
