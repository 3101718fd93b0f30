#include "yard_fixture.h"

namespace ruxi::devtools {
namespace {

struct YardsTest : YardFixture {};

TEST_F(YardsTest, TheCartDrivesToTheGoalOnOnePedal) {
    openRoad({{"road/levelstart", "road/level1", "road/levelend"}, false});
    hold(1, 16000);
    EXPECT_EQ(host->unansweredCalls(), std::vector<std::string>{"finish"});
    EXPECT_FALSE(host->isCarControllable());
    EXPECT_NEAR(cart().getLinearSpeed(), 0, 1);
}

}  // namespace
}  // namespace ruxi::devtools
