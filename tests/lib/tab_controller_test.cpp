/*
 * Choosing another tab sends the tool group down, exchanges the visible view there and brings the
 * group back. The test stops in between to see that the old view stays until the group has moved
 * away.
 */
#include "lib/ui/tab_controller.h"

#include "ui_fixture.h"

namespace ruxi {

namespace {

using TabControllerTest = UiTest;

TEST_F(TabControllerTest, TheToolsChangeWhileTheyAreOutOfSight) {
    Context page;
    const Ref<Group> tools = create<Group>(0, 1900);
    std::vector<PageTab> tabs;
    for (const char* name : {"a", "b", "c"}) tabs.push_back({name, createIn<Rect>(*tools, 0, 0, 100, 100)});
    // Joins the names of all visible views, so two views shown together would be noticed as well.
    const auto shown = [&tabs] {
        std::string names;
        for (const PageTab& tab : tabs) names += tab.view->isVisible ? tab.name : "";
        return names;
    };
    const Ref<TabController> controller = create<TabController>(page, tabs, tools);
    engine.advance(500);
    EXPECT_EQ(shown(), "a");

    controller->selectTabByIndex(1);
    engine.advance(150);
    EXPECT_EQ(shown(), "a");
    EXPECT_GT(tools->y, 1950);
    engine.advance(400);
    EXPECT_EQ(shown(), "b");

    // A second change before the first is seen.
    controller->selectTabByIndex(2);
    engine.advance(100);
    // The group is already on its way down for "c". The last choice wins, and the group must still
    // end exactly at its first height.
    controller->selectTabByIndex(0);
    engine.advance(500);
    EXPECT_EQ(shown(), "a");
    EXPECT_EQ(tools->y, 1900);
}

}  // namespace

}  // namespace ruxi
