#pragma once

#include <optional>
#include <string>

#include "app/courses/character.h"
#include "app/tools/drawing_sound.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_info.h"

namespace ruxi {

// Without any of these the screen opens an empty sheet.
struct TutorialDrawParams {
    int pageNo = 1;  // of the list that the screen returns to

    // A saved drawing to go on with: its folder, "data/", name and "/", and the type
    // of its entry in the list of saved drawings.
    std::string dataDir, type;

    // Something to draw on: a picture, or a layout ("…layout.json").
    std::string objectFile;

    // The character of a course. The screen checks it.
    std::optional<Character> character;

    // An empty sheet offers drawing together, in place of stickers.
    bool isDualDraw = false;
    // On an invitation: who invited, and its strokes so far.
    std::string originalDeviceId, bytesData;
};

}  // namespace ruxi

namespace ruxi::tutorial_draw {

class CustomPage;

// The one screen on which a child draws with all tools. It saves the drawing after
// every stroke, and returns to where the child came from.
class SceneTutorialDraw : public MyScene {
  public:
    SceneTutorialDraw();
    ~SceneTutorialDraw() override;

    void onConnect(const std::function<void()>& done, const std::string& deviceId) override;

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
    Ref<CustomPage> page_;                       // while the screen is shown
    std::optional<std::size_t> drawnAtWarning_;  // bytes of strokes when "back" last failed to save
};

}  // namespace ruxi::tutorial_draw
