#pragma once

#include <string>
#include <vector>

#include "engine/display/group.h"
#include "lib/scenes/context.h"
#include "lib/ui/component/tab_control.h"

namespace ruxi {

// One set of tools of a page.
struct PageTab {
    std::string name;
    Ref<DisplayObject> view;
};

// Shows one of a page's sets of tools at a time. For a change, and once at the start, the
// group that holds them all dips down by its own height and comes back with the other set.
//
// The page selects the tabs: there is nothing to see or to touch.
class TabController : public Group {
  public:
    // The first tab is selected. Where `pickersGroup` lies now is where it rests.
    TabController(Context& owner, std::vector<PageTab> tabs, Ref<Group> pickersGroup);

    // From 0. Nothing happens for the selected tab.
    void selectTabByIndex(int index);

  protected:
    void build() override;

  private:
    DisplayObject& viewOf(const Ref<DisplayObject>& tab) const { return *tabs_[indexOf(tab.get())].view; }
    void dip();
    void showSelected();

    Context& owner_;
    std::vector<PageTab> tabs_;
    Ref<Group> pickersGroup_;
    double initY_;
};

}  // namespace ruxi
