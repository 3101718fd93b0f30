/*
 * A headless engine is taken from screen to screen, and the tests look at what has been created,
 * what still runs and whether the loading overlay is up. The fixture registers two kinds of scene:
 * one that starts timers, transitions and listeners wherever it can, and one that notes the page
 * number it was opened with. Both report through variables outside the fixture, which its
 * constructor resets for each test. Navigation and fades need time, so nearly every check comes
 * after an engine.advance of a chosen length.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/display/shape.h"
#include "engine/display/touches.h"
#include "lib/config/app.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "test_run.h"

namespace ruxi {

namespace {

int beats = 0;  // of all that screens have started

// Starts something of every kind, at every occasion.
struct Restless : MyScene {
    // Handed to the screen's signals in the constructor. The first test emits it after the screen
    // was left and expects its listener to stay silent.
    Signal<> called;
    Restless() { signals.add(called); }

    void onCreate() override {
        const Ref<Rect> card = createIn<Rect>(view(), 768, 1024, 400, 400);
        card->name = "card";
        // The listener keeps a plain pointer to the card. A Ref held by the card's own listener
        // would be a cycle, and the card would stay in the count of live objects.
        card->addTouchListener([this, card = card.get()](TouchEvent& event) {
            if (event.phase == TouchPhase::began) touches().setFocus(*card, event.id);
            // A finger that is still down when the screen goes may be cancelled at that moment,
            // and then a new timer and transition start in the middle of leaving.
            if (event.phase == TouchPhase::cancelled) start(*card);
            return true;
        });
        called.add([card] { ++beats; });
        start(*card);
        loading::destroy();
    }
    void onHide(ScenePhase) override { start(*view().child(0)); }
    void start(DisplayObject& card) {
        // An interval of 20 ms gives about ten beats in 200 ms, so the test can ask for more than
        // five without depending on the exact number.
        timerMgr.setInterval(20, [] { ++beats; });
        transMgr.add(&card, {.time = 100, .x = 0, .onComplete = [] { ++beats; }});
    }
};

struct Page : MyScene {
    void onCreate() override { pages.push_back(info<PageParams>().pageNo); }
    inline static std::vector<int> pages;
};

struct ScreensTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-screens"}};
    ScreensTest() {
        enterLibScenes();
        scenes().enter("restless", [] { return Ref<Scene>(new Restless); });
        for (const char* name : {"home", "items", "gallery", "select"})
            scenes().enter(name, [] { return Ref<Scene>(new Page); });
        Page::pages.clear();
        beats = 0;
    }
};

TEST_F(ScreensTest, AScreenThatIsLeftIsSilentAndLeavesNothingBehind) {
    // One visit is made before the objects are counted, so that whatever is made once and kept is
    // not taken for a leftover.
    gotoScene({"restless"});
    gotoScene(scene_info::home());
    engine.advance(1500);
    const int objects = RefCounted::liveObjects();
    gotoScene({"restless"});
    engine.advance(200);
    EXPECT_GT(beats, 5);
    Play(engine).line("press \"card\"");
    // Holding the screen keeps its signal valid for the emit after it was left.
    const Ref<Restless> screen = scenes().current().as<Restless>();
    gotoScene(scene_info::home(), transition::forward());
    // Set to zero after the navigation has begun, so any beat during the forward transition or
    // later makes the test fail.
    beats = 0;
    engine.advance(2500);
    screen->called.emit();
    EXPECT_EQ(beats, 0);
    Play(engine).line("release");
    EXPECT_EQ(RefCounted::liveObjects(), objects);
}

TEST_F(ScreensTest, ScreensAreOpenedWithTheirOwnParameters) {
    std::string changes;
    app().onEverySceneCreate = [&](Scene& scene) { changes += "+" + scene.name() + " "; };
    app().onEverySceneDestroy = [&](Scene& scene) { changes += "-" + scene.name() + " "; };
    gotoScene(scene_info::gallery({.pageNo = 3}));
    gotoScene(scene_info::home());
    // The new scene is created before the old one is destroyed: home comes in first, and only then
    // does gallery go.
    EXPECT_EQ(changes, "+gallery +home -gallery ");
    // The two callbacks refer to the local string and must not outlive it. This also ends the
    // recording for the rest of the test.
    app() = App();
    gotoScene({"gallery"});  // as before
    gotoScene(scene_info::empty(scene_info::gallery({.pageNo = 5})));
    EXPECT_EQ(scenes().currentName(), "empty");
    engine.advance(120);
    EXPECT_EQ(scenes().currentName(), "gallery");
    // The way was home, gallery, empty, gallery. Neither the stop at empty nor the return to the
    // same name counts as the previous screen.
    EXPECT_EQ(scenes().previousName(), "home");
    // Gallery was opened with 3, home reports 1, gallery without parameters gets its 3 again, and
    // the way through empty delivers 5.
    EXPECT_EQ(Page::pages, (std::vector{3, 1, 3, 5}));
    EXPECT_THROW(scenes().current().as<Page>()->info<MiniGameParams>(), ProgramError);
}

TEST_F(ScreensTest, ASecondTapDoesNotNavigateTwice) {
    gotoScene(scene_info::home());
    gotoSceneBehindLoading({"restless"});
    engine.advance(200);
    gotoSceneBehindLoading(scene_info::gallery());
    // Now 520 ms after the first request. Its screen is already current under the overlay, and the
    // request made at 200 ms has changed nothing.
    engine.advance(320);
    EXPECT_EQ(scenes().currentName(), "restless");
    EXPECT_TRUE(loading::isShown());
    engine.advance(1000);
    EXPECT_EQ(scenes().currentName(), "restless");
    EXPECT_FALSE(loading::isShown());
}

TEST_F(ScreensTest, TheOverlayAlwaysCallsBackWhileItCoversEverything) {
    // Before the first callback, while it waits for its end, before its fade, during it.
    for (const double moment : {200, 550, 650, 850}) {
        SCOPED_TRACE(moment);
        int calls = 0, ends = 0;
        // Each callback ends the overlay 100 ms later, so a second start meets it in a different
        // stage for each moment. The callback must find it fully opaque, also when it was already
        // fading.
        const auto ready = [&] {
            ++calls;
            EXPECT_EQ(findShown("loading")->alpha, 1);
            timers().start(100, [&] { loading::destroy([&] { ++ends; }); });
        };
        loading::start(ready);
        engine.advance(moment);
        loading::start(ready);
        // Long enough for both rounds to finish, since the callbacks refer to counters that live
        // only in this pass of the loop.
        engine.advance(1500);
        EXPECT_EQ(calls, 2);
        EXPECT_EQ(ends, 2);
        EXPECT_FALSE(loading::isShown());
    }
}

TEST_F(ScreensTest, NothingOnTheStageIsTouchedThroughTheOverlay) {
    int touched = 0;
    const auto addCard = [&] {
        create<Rect>(768, 1024, 400, 400)->addTouchListener([&](TouchEvent&) { return ++touched > 0; });
    };
    addCard();
    loading::start();
    // One card is older than the overlay and one is newer. Neither may be reached, so the cover
    // cannot depend on the order in which objects were created.
    addCard();
    Play(engine).line("tap 768,1024");
    EXPECT_EQ(touched, 0);
    loading::destroy();
    engine.advance(450);
    Play(engine).line("tap 768,1024");
    EXPECT_GT(touched, 0);
}

TEST_F(ScreensTest, TheOverlayGoesWhenItsScreenCannotBeOpened) {
    gotoScene(scene_info::home());
    gotoSceneBehindLoading(scene_info::webview());
    // No screen comes that could call loading::destroy, so the overlay has to go by itself while
    // home remains.
    engine.advance(1000);
    EXPECT_FALSE(loading::isShown());
    EXPECT_EQ(scenes().currentName(), "home");
}

TEST_F(ScreensTest, TheOverlayGoesWhenAScreenFailsHalfWay) {
    expectUnhandledErrors();
    struct Broken : MyScene {
        void onCreate() override { throw ProgramError("a fault on purpose"); }
    };
    scenes().enter("broken", [] { return Ref<Scene>(new Broken); });
    gotoSceneBehindLoading({"broken"});
    engine.advance(1000);
    // The name has already changed when onCreate throws. The broken scene stays current, and the
    // overlay goes although the scene never asked for it.
    EXPECT_EQ(scenes().currentName(), "broken");
    EXPECT_FALSE(loading::isShown());
}

TEST_F(ScreensTest, TheCarGameKnowsWhereItReturnsTo) {
    EXPECT_EQ(getGameBackScene(), "");
    // Items leads back to home, while gallery and select lead back to themselves. Before the first
    // setGameBackScene the answer is an empty string.
    for (const auto& [screen, back] :
         {std::pair{"items", "home"}, {"gallery", "gallery"}, {"select", "select"}}) {
        gotoScene({screen});
        setGameBackScene();
        EXPECT_EQ(getGameBackScene(), back);
    }
}

}  // namespace

}  // namespace ruxi
