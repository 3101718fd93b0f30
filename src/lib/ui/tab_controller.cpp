/*
 * Swaps a page's sets of tools while their group is down. A selection goes through TapControl,
 * whose callbacks hide the new view and start dip(); after dipTime, with the group at the bottom,
 * showSelected() changes the views. The children are empty groups that stand for the tabs, made in
 * the order of tabs_, because viewOf() finds a view by its child's index.
 */
#include "lib/ui/tab_controller.h"

#include "engine/base/error.h"

namespace ruxi {

namespace {

constexpr double dipTime = 200;  // of each way

}  // namespace

// initY_ reads the member, as the parameter has been moved from; pickersGroup_ must stay declared
// before it.
TabController::TabController(Context& owner, std::vector<PageTab> tabs, Ref<Group> pickersGroup)
    : owner_(owner),
      tabs_(std::move(tabs)),
      pickersGroup_(std::move(pickersGroup)),
      initY_(pickersGroup_->y) {}

void TabController::build() {
    for (const PageTab& tab : tabs_) createIn<Group>(*this)->name = tab.name;
    const auto onTriggered = [this](const component::TabEvent&) {
        dip();
        return true;
    };
    // The previous tools stay until they are out of sight.
    const auto onOther = [this](const component::TabEvent& event) {
        if (event.tab != event.previous) viewOf(event.tab).isVisible = false;
    };
    component::add<component::TapControl>(*this, {.onTriggered = onTriggered, .otherTabsCall = onOther});
    isVisible = false;
}

void TabController::selectTabByIndex(int index) {
    if (isRemoved()) return;
    if (!child(index)) throw ProgramError("there is no tab " + std::to_string(index));
    component::get<component::TapControl>(*this)->selectTab(child(index));
}

void TabController::dip() {
    TransitionManager& transMgr = owner_.transMgr;
    // Captures no `this`, so the tools rise again even if the controller is gone by then.
    const auto rise = [&transMgr, group = pickersGroup_, y = initY_] {
        transMgr.add(group, {.time = dipTime, .y = y});
    };
    transMgr.cancel(pickersGroup_);
    // Counted from initY_, so that a dip interrupting another sinks no deeper: from a rest at 500
    // with a height of 200, to 700.
    transMgr.add(pickersGroup_,
                 {.time = dipTime, .y = initY_ + pickersGroup_->contentHeight(), .onComplete = rise});
    // A transition of its own: the page may cancel those of the group to slide it away.
    transMgr.cancel(this);
    transMgr.add(this, {.time = dipTime, .onComplete = [this] { showSelected(); }});
}

void TabController::showSelected() {
    // Asked now, not when the dip began, so that quick changes end with the last tab chosen.
    const Ref<DisplayObject> selected = component::get<component::TapControl>(*this)->getCurrentTab();
    for (const Ref<DisplayObject>& tab : children()) viewOf(tab).isVisible = tab == selected;
}

}  // namespace ruxi
