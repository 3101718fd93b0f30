/*
 * Runs one test as a screen: it creates the test, adds a back button and the screen log, and
 * starts the test last. Leaving takes these apart again in a set order.
 */
#include "devtools/test_host.h"

#include "app/ui/corner_buttons.h"
#include "engine/display/helpers.h"
#include "engine/physics/world.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/debug_overlay.h"
#include "lib/ui/widget.h"

namespace ruxi::devtools {

void TestHost::onCreate() {
    const bool isFromHome = scenes().previousName() == scene_info::home.name;
    test_ = factory_(view());
    // Before the test builds itself: also one that fails can be left.
    const auto leave = [isFromHome] { gotoScene(isFromHome ? scene_info::home() : scene_info::developer()); };
    putAt(*widget::newEasyButton(view(), *this,
                                 {.image = "assets/images/buttons/back.png", .onRelease = leave}),
          leftCorner());
    // Subscribed before start(), so that lines logged while the test builds itself can reach its
    // console too.
    screenLog_ = screenLog().subscribe([this](const std::string& line) { test_->showLine(line); });
    timerMgr.setTimeout(100, [] { loading::destroy(); });
    test_->start(params());
}

void TestHost::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    // The log goes first, because its listener uses test_, which is null from the next line on.
    screenLog_.reset();
    if (const Ref<TestBase> test = std::exchange(test_, nullptr)) test->removeSelf();
    physics::stop();
}

}  // namespace ruxi::devtools
