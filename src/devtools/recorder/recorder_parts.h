#pragma once

#include <optional>

#include "devtools/recorder/canvas_manager.h"
#include "devtools/recorder/combination_scene.h"
#include "devtools/recorder/layered_canvas_manager.h"
#include "devtools/recorder/recorder_tools.h"
#include "devtools/recorder/wheel_tools.h"
#include "devtools/test_base.h"

namespace ruxi::recorder {

// Shows the pieces of the recorder that its page does not use, one at a time.
class RecorderParts : public devtools::TestBase {
  public:
    RecorderParts() : TestBase("recorder_parts") {}

  protected:
    void init(const std::any& params) override;

  private:
    void addSheet();
    void addWheelTools();
    void addCombination();
    void showOnly(const Ref<Group>& tools);

    Ref<LayeredCanvasManager> sheet_;
    Ref<CanvasManager> otherSheet_;  // which the tools can be handed to
    Ref<RecorderTools> paintTools_;
    Ref<Group> wheelTools_, combination_;
    std::optional<SliderScaleManager> sizes_;
    std::optional<morphing::CombinationManager> combinationMgr_;
};

}  // namespace ruxi::recorder
