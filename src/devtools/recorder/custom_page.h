#pragma once

#include "devtools/recorder/record_buttons.h"
#include "devtools/recorder/recorder_params.h"
#include "lib/ui/step_controller.h"

namespace ruxi::recorder {

struct CustomPageOptions {
    RecorderParams character;
    Callback<> onFinish, onBack;
};

// A character is traced bone by bone; a second step confirms. It goes on once every bone has a record.
class CustomPage : public Group {
  public:
    using Options = CustomPageOptions;
    CustomPage(CustomPageOptions options, MyScene& scene) : options_(std::move(options)), scene_(scene) {}

    CanvasManager& canvasLayer() const { return *canvasLayer_; }
    // Into a new folder, which replaces the character's course once all is safe. The page stays as it is.
    bool saveToFile();
    // Slide the step buttons and the tools off the screen, and back.
    void hide();
    void show(double delay = 0);

  protected:
    void build() override;

  private:
    Ref<SpineRole> addRole();
    void addTools();
    void edit(const SavedItem& item);
    void prepareToDraw();

    CustomPageOptions options_;
    MyScene& scene_;
    Ref<CanvasManager> canvasLayer_;
    Ref<DrawingWheelButtons> bones_;
    Ref<Buttons> recordButtons_;
    Ref<StepController> stepController_;
    Ref<Group> pickersGroup_;
    std::optional<ObjectTrans> slide_;  // of the pickers
};

}  // namespace ruxi::recorder
