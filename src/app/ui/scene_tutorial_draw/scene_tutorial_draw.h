#pragma once

#include <optional>

#include "app/tools/drawing_sound.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::tutorial_draw {

class CustomPage;

// The one screen on which a child draws with all tools. It saves the drawing after
// every stroke, and returns to where the child came from.
class SceneTutorialDraw : public MyScene {
  public:
    SceneTutorialDraw();
    ~SceneTutorialDraw() override;

    bool isBusy() const override;
    bool holdsUnsavedWork() const override;
    void onConnect(const std::function<void(bool)>& done, const std::string& deviceId) override;

  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;
    void onHide(ScenePhase phase) override;

  private:
    // The child says that it is finished, or only wants to leave.
    void go();
    void back();
    void finish();
    void gotoPrevScene();

    DrawingSound sound_;
    Subscription end_;                           // of the program
    Ref<CustomPage> page_;                       // while the screen is shown
    std::optional<std::size_t> drawnAtWarning_;  // bytes of strokes when "back" last failed to save
};

}  // namespace ruxi::tutorial_draw
