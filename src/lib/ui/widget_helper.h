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

// Lies over the whole screen and leaves every touch to what is below.
class ScreenDetector : public Rect {
  public:
    using Rect::Rect;

    bool handTouch = false;  // a touch has begun, and its end was not heard of
    // Ends it: the end of a touch that something below took hold of does not come here.
    void release();
};

// Calls `onOutside` whenever a touch begins outside of all these objects. Ends when the
// returned object is removed.
Ref<ScreenDetector> addScreenHiddenDetect(std::vector<Ref<DisplayObject>> objects, Callback<> onOutside,
                                          Callback<> onEnded = {});

struct HiddenPanelOptions {
    Ref<Group> panel;  // where it shall be when it is shown
    bool startsHidden = false;
    std::vector<Ref<DisplayObject>> neighbours;  // a touch on these does not send it away
};

// Keeps a panel with a button out of small fingers' way, above the top left corner of the
// screen: a press on a small tab there brings it, and a touch anywhere else sends it back.
// The tab comes with the first hide().
class LeftTopHiddenTrigger : public Group {
  public:
    using Options = HiddenPanelOptions;
    LeftTopHiddenTrigger(HiddenPanelOptions options, Context& owner);

    ui::Button& tab() { return *tab_; }
    // Sends the panel away, and the tab back.
    void hide();

  protected:
    void build() override;
    void onRemove() override { detector_->removeSelf(); }

  private:
    void drop();
    void hideOnTouchOutside();

    HiddenPanelOptions options_;
    Context& owner_;
    Vec2 panelShown_, panelHidden_;
    Ref<ui::Button> tab_;
    Ref<Rect> detector_;  // of touches outside; it lies on the stage
    double tabShownY_ = 0, tabHiddenY_ = 0;
    std::optional<ObjectTrans> tabSlide_;
    ObjectTrans panelSlide_;
};

}  // namespace ruxi
