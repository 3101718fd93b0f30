#pragma once

#include "engine/display/shape.h"
#include "lib/scenes/context.h"
#include "lib/system/object_trans.h"
#include "lib/ui/ui.h"

namespace ruxi {

struct ReleaseBounce {
    double peakScale = 1.2, endScale = 1;
};

// The bounce of a button that was let go, before the screen reacts. Until then no
// touch reaches anything.
void releaseAnimate(Context& owner, const Ref<DisplayObject>& target, Callback<> done = {},
                    ReleaseBounce bounce = {});

// Calls `onOutside` whenever a touch begins outside of all these objects. The touch
// goes on to what lies below. Ends when the returned object is removed.
Ref<Rect> addScreenHiddenDetect(std::vector<Ref<DisplayObject>> objects, Callback<> onOutside);

struct HiddenPanelOptions {
    Ref<Group> panel;
    Vec2 shown, hidden;  // its places
};

// Keeps a panel out of sight above the top left corner: a child has to pull a small
// tab there first, which then makes room for the panel. Both begin hidden; hide()
// brings the tab.
class LeftTopHiddenTrigger : public Group {
  public:
    using Options = HiddenPanelOptions;
    LeftTopHiddenTrigger(HiddenPanelOptions options, Context& owner);

    ui::Button& tab() { return *tab_; }
    // Sends the panel away, and the tab back.
    void hide();

  protected:
    void build() override;

  private:
    void drop();

    HiddenPanelOptions options_;
    Context& owner_;
    Ref<ui::Button> tab_;
    double tabShownY_ = 0, tabHiddenY_ = 0;
    std::optional<ObjectTrans> tabSlide_;
    ObjectTrans panelSlide_;
};

}  // namespace ruxi
