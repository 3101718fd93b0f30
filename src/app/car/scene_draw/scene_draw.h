#pragma once

#include "app/car/document/screen_params.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::car {

class CustomPage;
struct CustomPageOptions;

// Where a child paints a car. A car that cannot be reopened gives a hint and an empty page; after a
// failed save the child can paint on, and finish again.
class SceneDraw : public MyScene {
  public:
    SceneDraw();
    ~SceneDraw() override;

    int pageNo = 1;

    void go();    // asks for a road, saves the car and drives it
    void back();  // leaves

    // A car is kept only once it is finished.
    bool isBusy() const override;

  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;
    void onDestroy() override;
    virtual Ref<CustomPage> createPage(CustomPageOptions options);

  private:
    void finishSave(bool isSafe, const GameParams& drive);

    Ref<CustomPage> page_;
    bool isReopened_ = false, isLeaving_ = false;
};

}  // namespace ruxi::car
