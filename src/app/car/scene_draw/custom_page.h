#pragma once

#include <optional>

#include "app/car/painting/canvas_layer.h"
#include "app/car/painting/paint_tools.h"
#include "app/tools/drawing_sound.h"
#include "app/tools/reference_diagram.h"
#include "lib/ui/step_controller.h"
#include "lib/ui/tab_controller.h"

namespace ruxi::car {

struct CustomPageOptions {
    std::string sceneName;
    std::optional<OpenedCar> opened;  // is painted on freely, whatever its course was
    Callback<> onFinish, onBack;
};

// The page on which a car is painted. It has one step; a subclass may add steps and their tools.
class CustomPage : public Group {
  public:
    using Options = CustomPageOptions;
    CustomPage(CustomPageOptions options, MyScene& scene) : scene_(scene), options_(std::move(options)) {}

    CanvasLayer& canvasLayer() const { return *canvasLayer_; }
    const SavedDrawing& entry() const { return entry_; }
    // `done` tells in a later tick whether the car is safe. The page stays as it is either way.
    virtual void saveToFile(std::function<void(bool)> done);
    // For when the screen is left: ends the sounds.
    void silence() { sound_.destroy(); }

  protected:
    void build() override;
    // For a subclass to add to the paint tools and the paint step.
    virtual void addTabs(std::vector<PageTab>&) {}
    virtual void addSteps(std::vector<PageStep>&) {}
    virtual void prepareToDraw();

    MyScene& scene_;
    DrawingSound sound_;
    Ref<Group> pickersGroup_;  // all tools: it slides away during a stroke
    Ref<PaintTools> paintTools_;
    Ref<TabController> tabController_;
    Ref<StepController> stepController_;

  private:
    void addCar();
    void addControllers();
    void hide();
    void show(double delay);

    CustomPageOptions options_;
    SavedDrawing entry_;
    Ref<CanvasLayer> canvasLayer_;
    Ref<ReferenceDiagram> refDiagram_;  // on a course
    std::optional<ObjectTrans> slide_;
};

}  // namespace ruxi::car
