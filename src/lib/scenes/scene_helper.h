#pragma once

#include <any>
#include <string>

#include "engine/scene/scenes.h"
#include "lib/scenes/scene_info.h"

namespace ruxi {

// The usual transitions to the next screen and back.
namespace transition {
inline SceneChange forward(double time = 300) {
    return {.effect = SceneEffect::fade, .time = time};
}
inline SceneChange back(double time = 300) {
    return {.effect = SceneEffect::fade, .time = time};
}
}  // namespace transition

// Opens a screen. The loading overlay, if there is one, is left to that screen;
// where it cannot be opened, the overlay goes, and the result is false.
bool gotoScene(const SceneDescription& scene, SceneChange change = {});

// The same behind the loading overlay, which shows first. While another change waits
// behind it, nothing happens: a second tap does not navigate twice. What must not be
// dropped calls loading::start() itself. `needed` is held until the screen is made, so that
// pictures can be read meanwhile.
void gotoSceneBehindLoading(SceneDescription scene, SceneChange change = {}, std::any needed = {});

// The view of the screen that is shown; another one for each visit, nothing before the first.
Ref<Group> currentView();

// Makes the screens of this room known.
void enterLibScenes();

// Values that live until the program ends: "galleryPageNo", "itemsPageNo" …
template <class T>
void setVariable(const std::string& name, T value) {
    scenes().variable(name) = std::move(value);
}
template <class T>
T getVariable(const std::string& name, T unset) {
    const T* value = std::any_cast<T>(&scenes().variable(name));
    return value ? *value : unset;
}

// Where the car game returns to: "gallery", "select" or "home", by the screen that
// is shown when it is set. Empty before.
void setGameBackScene();
std::string getGameBackScene();
inline bool isPrevSelect() {
    return getGameBackScene() == "select";
}
inline bool isPrevGallery() {
    return getGameBackScene() == "gallery";
}

}  // namespace ruxi
