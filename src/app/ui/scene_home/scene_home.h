#pragma once

#include <optional>

#include "app/ui/background_music.h"
#include "app/ui/scene_home/service_entries.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_info.h"
#include "lib/ui/widget_helper.h"

namespace ruxi::home {

// Where the program begins, and where every road leads back to.
class SceneHome : public MyScene {
  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;
    void onDestroy() override;

  private:
    void addPictures();
    void addGalleryButton();
    void addRemoteDrawButton();
    void addMusicSwitch();
    void addDeveloperLabels();
    void addDeveloperSquare(const std::string& scene, Vec2 place);
    void appear();
    void goTo(const Ref<ui::Button>& button, SceneDescription scene);

    std::optional<BackgroundMusic> music_;
    ServiceEntries services_;
    Ref<ui::Button> play_, gallery_;  // no gallery without a drawing
    Ref<ui::SwitchButton> musicButton_;
};

}  // namespace ruxi::home
