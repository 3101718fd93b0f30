/*
 * Plays the touch scene with five random fingers and checks that its buttons, pages and row settle
 * properly afterwards. Ten seeds each get a fresh engine and scene. The order is fixed: seed,
 * play, lift the fingers, let three seconds pass, then measure.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "devtools/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/base/random.h"
#include "engine/display/container.h"
#include "engine/display/touches.h"
#include "engine/scene/scenes.h"
#include "engine/time/clock.h"
#include "lib/config/app.h"
#include "lib/start/set_up.h"

namespace ruxi {

namespace {

// Five fingers go anywhere, as when a whole kindergarten has one tablet.
void playWildly(Engine& engine) {
    Touches& all = touches();
    Random& chance = ruxi::random();
    for (int step = 0; step < 3000; ++step) {
        const long finger = chance.whole(1, 5);
        const Vec2 way{chance.between(-40, 40), chance.between(-40, 40)};
        const int what = chance.whole(0, 99);
        // A finger that is up goes down somewhere. One that is down is released for 5 of the 100
        // draws, cancelled for 1 and moved for the other 94.
        if (!all.isPressed(finger))
            all.press(finger, {chance.between(0, 1536), chance.between(0, 2048)}, engineTime());
        else if (what < 5)
            all.release(finger, all.placeOf(finger), engineTime());
        else if (what == 5)
            all.cancel(finger);
        else
            all.move(finger, all.placeOf(finger) + way, engineTime());
        // About a third of the steps end a frame, so several touches can fall into one.
        if (what % 3 == 0) engine.tick();
    }
    for (long finger = 1; finger <= 5; ++finger) all.release(finger, all.placeOf(finger), engineTime());
}

TEST(ManyFingersTest, EverythingComesToRestWhereItBelongs) {
    for (int seed = 1; seed <= 10; ++seed) {
        Engine engine({.headless = true, .home = testing::TempDir() + "ruxi-fingers"});
        setUpApp({});
        devtools::enterDeveloperScenes();
        scenes().gotoScene("touch");
        // Seeded after the scene is entered, so numbers drawn on entering do not shift the
        // fingers' sequence.
        ruxi::random().seed(seed);
        engine.advance(500);
        playWildly(engine);
        engine.advance(3000);

        for (const char* name : {"back", "close", "next", "finish"})
            EXPECT_NEAR(findShown(name)->xScale, 1, 1e-9) << name << ", seed " << seed;
        const Ref<Group> pages = findShown("pages").as<Group>(), row = findShown("row").as<Group>();
        // The remainder is the distance to the nearest multiple of the page width. With a width of
        // 1536, x = -3072 gives 0 and x = -1500 gives 36.
        EXPECT_NEAR(std::remainder(pages->child(1)->x, pages->width()), 0, 1e-6) << seed;
        const Bounds cells = row->child(0)->contentBounds(), window = row->contentBounds();
        EXPECT_LE(cells.xMin, window.xMin + 40.1) << seed;
        EXPECT_GE(cells.xMax, window.xMax - 40.1) << seed;
    }
}

}  // namespace

}  // namespace ruxi
