#pragma once

#include <optional>

#include "engine/display/group.h"
#include "engine/display/shape.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"

namespace ruxi {

// Where a popup grows out of and closes into, in the frame of its content: the
// button that opened it, as a rule.
struct PopupFrom {
    double x = 0, y = 0;
    double scale = 0.01;
};

struct PopupTiming {
    double time = 250;
    Easing transition = Easing::linear;
};

// The motions of a popup, its `popupMotion`. A popup is a group whose first child
// dims the screen behind it, and whose content moves. Nothing can be touched while
// it does.
class PopupMotion {
  public:
    PopupMotion(TransitionManager& transMgr, Group& popup, Group& content, Callback<> onShown = {});

    // Grows to how it stands now, out of a point or out of its own middle.
    void popup(std::optional<PopupFrom> from = {}, Callback<> done = {}, PopupTiming timing = {});
    // Comes from another place.
    void moveIn(Vec2 from, Callback<> done = {}, PopupTiming timing = {250, Easing::outElastic});
    // Shrinks into the point it grew out of. From then on it takes no touches: it
    // is to be removed, or reset.
    void onClose(Callback<> done = {}, Easing transition = Easing::linear);
    // Shows the content again as it was, where the last motion left it.
    void resetTransforms();

    void stopReceiveTouchEvent(bool isStopped);

  private:
    TransitionCallback shown(Callback<> done);
    void showDim(double time);
    void add(DisplayObject& object, TransitionOptions params) { transMgr_.add(&object, std::move(params)); }

    TransitionManager& transMgr_;
    // References, not Refs: this is a member of the popup, which holds both.
    Group& popup_;
    Group& content_;
    Callback<> onShown_;
    PopupFrom target_;
    Vec2 initScale_;
    Ref<Rect> topBlocker_;
};

// What every popup begins with: dims the screen behind it and blocks touches.
void addDimmer(Group& popup, double alpha = 0.5);

}  // namespace ruxi
