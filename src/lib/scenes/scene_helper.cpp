/*
 * Opens screens through the shared scenes() and keeps named values there. gotoScene() makes the
 * change and clears the overlay on failure; gotoSceneBehindLoading() goes through it too, once the
 * overlay has covered the old screen.
 */
#include "lib/scenes/scene_helper.h"

#include "lib/scenes/loading.h"
#include "lib/scenes/scene_empty.h"

namespace ruxi {

bool gotoScene(const SceneDescription& scene, SceneChange change) {
    // Parameters that the change brought along are replaced by those of the description.
    change.params = scene.params;
    const bool isOpening = scenes().gotoScene(scene.name, std::move(change));
    if (!isOpening) loading::destroy();
    return isOpening;
}

void gotoSceneBehindLoading(SceneDescription scene, SceneChange change, std::any needed) {
    if (loading::isWaiting()) return;
    loading::start([scene = std::move(scene), change = std::move(change), needed = std::move(needed)] {
        gotoScene(scene, change);
    });
}

Ref<Group> currentView() {
    return scenes().current() ? &scenes().current()->view() : nullptr;
}

void enterLibScenes() {
    scenes().enter(scene_info::empty.name, [] { return Ref<Scene>(new SceneEmpty); });
}

void setGameBackScene() {
    const std::string& name = scenes().currentName();
    const auto holds = [&](const char* word) { return name.find(word) != std::string::npos; };
    // The words match anywhere in the name, and "gallery" is tried first: "level_select" gives
    // "select", and "items" gives "home".
    setVariable<std::string>("gameBackScene", holds("gallery")  ? "gallery"
                                              : holds("select") ? "select"
                                                                : "home");
}

std::string getGameBackScene() {
    return getVariable<std::string>("gameBackScene", "");
}

}  // namespace ruxi
