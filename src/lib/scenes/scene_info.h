#pragma once

#include <any>
#include <string>
#include <utility>

namespace ruxi {

// A screen and what it is opened with.
struct SceneDescription {
    std::string name;
    std::any params;
};

// Describes a screen by its parameters: `scene_info::gallery({.pageNo = 2})`.
template <class Params>
struct SceneEntry {
    const char* name;
    SceneDescription operator()(Params params = {}) const { return {name, std::move(params)}; }
};

// Parameters of screens that are opened from this room, or need no more than these.
struct PageParams {
    int pageNo = 1;  // of the list that the screen shows, or to which it returns
};
struct MiniGameParams {
    int pageNo = 1;
    std::string typeName;  // of the character
    std::string gameName;  // "vending_machine", "fruit_machine", "slot_machine", "egg_machine", "pinball"
};
struct RecorderSelectParams {
    int pageNo = 1;
    std::string typeName;  // of the role whose characters are listed
};

// Parameters that a screen defines in its own header.
struct TutorialDrawParams;
struct RemoteDrawParams;
struct MonitorParams;
struct MorphingParams;
struct CarDrawParams;
struct GameParams;
struct LevelSelectParams;
struct RecorderParams;

// All screens of the program. Their names are searched for words ("gallery",
// "items", "select" …) by others that want to know where a child came from.
namespace scene_info {

inline constexpr SceneEntry<PageParams> home{"home"};
inline constexpr SceneEntry<PageParams> items{"items"};
inline constexpr SceneEntry<PageParams> gallery{"gallery"};
inline constexpr SceneEntry<PageParams> webview{"webview"};
inline constexpr SceneEntry<TutorialDrawParams> tutorial_draw{"tutorial_draw"};
inline constexpr SceneEntry<RemoteDrawParams> dual_draw{"dual_draw"};
inline constexpr SceneEntry<RemoteDrawParams> pingpong_draw{"pingpong_draw"};
inline constexpr SceneEntry<RemoteDrawParams> cooperation_draw{"cooperation_draw"};
inline constexpr SceneEntry<RemoteDrawParams> vs_draw{"vs_draw"};
inline constexpr SceneEntry<MonitorParams> monitor{"monitor"};
inline constexpr SceneEntry<MiniGameParams> mini_game{"mini_game"};
inline constexpr SceneEntry<MorphingParams> morphing{"morphing"};
inline constexpr SceneEntry<CarDrawParams> draw{"draw"};
inline constexpr SceneEntry<GameParams> game{"game"};
inline constexpr SceneEntry<LevelSelectParams> level_select{"level_select"};
inline constexpr SceneEntry<RecorderSelectParams> select{"select"};
inline constexpr SceneEntry<RecorderParams> recorder{"new"};
inline constexpr SceneEntry<PageParams> developer{"developer"};

// An empty screen that goes on to another one at once. That may be the screen that was shown before: this is
// how a screen is entered anew.
inline constexpr SceneEntry<SceneDescription> empty{"empty"};

}  // namespace scene_info

}  // namespace ruxi
