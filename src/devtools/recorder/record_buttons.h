#pragma once

#include "devtools/recorder/bone_buttons.h"
#include "lib/layout/layout_node.h"
#include "lib/system/transition_manager.h"

namespace ruxi::recorder {

// The two buttons at the left edge, which end a step and take one back.
class Buttons : public Group {
  public:
    explicit Buttons(DrawingWheelButtons& bones) : bones_(bones) {}

    // The row of bones comes and goes with them.
    void show();
    void hide();

  protected:
    void build() override;

  private:
    void addButton(Group& place, const std::string& buttonName, const std::string& label,
                   Callback<> onRelease);
    void slideTo(double place);

    DrawingWheelButtons& bones_;
    TransitionManager transMgr_;
};

}  // namespace ruxi::recorder
