#pragma once

#include <optional>
#include <string>

#include "lib/scenes/context.h"
#include "lib/system/object_trans.h"
#include "lib/ui/ui.h"

namespace ruxi::tutorial_draw {

struct SideButtonOptions {
    std::string image;
    bool isRight = false;
    double inset = 0.5;  // of its middle from the edge, in widths of its picture
    Callback<> onRelease;
};

// A button of a course, at the left or right edge below the corner buttons. It slides
// off that edge while the child draws. It begins hidden.
class SideButton : public Group {
  public:
    using Options = SideButtonOptions;
    SideButton(SideButtonOptions options, Context& context)
        : options_(std::move(options)), context_(context) {}

    void setEnabled(bool isEnabled) { button_->stopReceiveTouchEvent = !isEnabled; }
    void hide();
    void show(double delay);
    // Asks to be pressed, from now on.
    void setBreath();

  protected:
    void build() override;

  private:
    SideButtonOptions options_;
    Context& context_;
    Ref<ui::Button> button_;
    double shownX_ = 0;
    std::optional<ObjectTrans> slide_;
};

}  // namespace ruxi::tutorial_draw
