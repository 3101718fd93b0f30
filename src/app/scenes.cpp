#include "app/scenes.h"

#include "app/car/scene_draw/scene_draw.h"
#include "app/car/scene_game/scene_game.h"
#include "app/car/scene_level_select/scene_level_select.h"
#include "app/ui/scene_gallery/scene_gallery.h"
#include "app/ui/scene_home/scene_home.h"
#include "app/ui/scene_items/scene_items.h"
#include "app/ui/scene_mini_game/scene_mini_game.h"
#include "app/ui/scene_monitor/scene_monitor.h"
#include "app/ui/scene_morphing/scene_morphing.h"
#include "app/ui/scene_tutorial_draw/scene_tutorial_draw.h"
#include "app/ui/scene_webview/scene_webview.h"
#include "app/ui/two_device/scene_game.h"
#include "engine/scene/scenes.h"
#include "lib/scenes/scene_info.h"

namespace ruxi {

void enterScenes() {
    scenes().enter(scene_info::home.name, [] { return Ref<Scene>(new home::SceneHome); });
    scenes().enter(scene_info::items.name, [] { return Ref<Scene>(new items::SceneItems); });
    scenes().enter(scene_info::gallery.name, [] { return Ref<Scene>(new gallery::SceneGallery); });
    scenes().enter(scene_info::draw.name, [] { return Ref<Scene>(new car::SceneDraw); });
    scenes().enter(scene_info::game.name, [] { return Ref<Scene>(new car::SceneGame); });
    scenes().enter(scene_info::level_select.name, [] { return Ref<Scene>(new car::SceneLevelSelect); });
    scenes().enter(scene_info::mini_game.name, [] { return Ref<Scene>(new mini_game::SceneMiniGame); });
    scenes().enter(scene_info::monitor.name, [] { return Ref<Scene>(new monitor::SceneMonitor); });
    scenes().enter(scene_info::morphing.name, [] { return Ref<Scene>(new morphing::SceneMorphing); });
    scenes().enter(scene_info::webview.name, [] { return Ref<Scene>(new webview::SceneWebview); });
    scenes().enter(scene_info::tutorial_draw.name,
                   [] { return Ref<Scene>(new tutorial_draw::SceneTutorialDraw); });
    using connect::Mode;
    for (const Mode mode : {Mode::tutorial, Mode::pingpong, Mode::cooperation, Mode::vs})
        scenes().enter(screenOf(mode), [mode] { return Ref<Scene>(new two_device::SceneGame(mode)); });
}

}  // namespace ruxi
