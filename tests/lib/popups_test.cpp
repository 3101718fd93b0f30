/*
 * Plays touches against popups and buttons on a headless engine and checks what they report and
 * when. Input goes in as script lines, time passes through advance(), and results come back
 * through callbacks that raise counters or append to a string. GateTest adds an open Calculater to
 * the common fixture, whose numbers are read from the texts on the screen. The course popup needs
 * a layout of its own, so its test writes one and then moves the resource folder there.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/display/text.h"
#include "engine/files/file.h"
#include "lib/config/app.h"
#include "lib/popups/calculater.h"
#include "lib/popups/draw_complete.h"
#include "lib/popups/items_entry_select.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/ui/component/button.h"
#include "lib/ui/widget.h"

namespace ruxi {

namespace {

struct PopupsTest : testing::Test {
    const std::string home = testing::TempDir() + "ruxi-popups";
    Engine engine{{.headless = true, .home = home}};
    Context owner;

    PopupsTest() { setUpApp({}); }
    // A new Play serves each line, so a press must live on outside it for a later call to release
    // it.
    void play(const std::string& line) { Play(engine).line(line); }
};

TEST_F(PopupsTest, APopupGrowsOutOfAPointAndClosesIntoIt) {
    const Ref<Group> popup = create<Group>();
    addDimmer(*popup);
    const Ref<Group> content = createIn<Group>(*popup, 768, 1024);
    createIn<Rect>(*content, 0, 0, 400, 400);
    int touched = 0;
    component::add<component::Button>(*content, {.onRelease = [&] { ++touched; }});
    PopupMotion motion(owner.transMgr, *popup, *content);

    bool isShown = false, isClosed = false;
    // The point given here is kept: onClose() below receives none, yet shrinks the content back to
    // y = 200.
    motion.popup(PopupFrom{100, 200}, [&] { isShown = true; });
    EXPECT_EQ(content->x, 100);
    EXPECT_EQ(content->alpha, 0);
    play("tap 768,1024");
    // A tap while the popup is still opening must not reach the button's callback.
    EXPECT_EQ(touched, 0);
    engine.advance(250);
    EXPECT_TRUE(isShown);
    EXPECT_EQ(content->x, 768);
    play("tap 768,1024");
    EXPECT_EQ(touched, 1);

    motion.onClose([&] { isClosed = true; });
    engine.advance(300);
    EXPECT_TRUE(isClosed);
    EXPECT_EQ(content->y, 200);
    EXPECT_EQ(content->xScale, 0.01);
    EXPECT_EQ(popup->child(0)->alpha, 0);
    motion.resetTransforms();
    // A product of 1 checks the content's scale and both alphas together after the close had left
    // them at 0.01 and 0.
    EXPECT_EQ(content->xScale * content->alpha * popup->child(0)->alpha, 1);
    // The reset leaves the position alone, so the content is now hit at the point it closed into.
    play("tap 100,200");
    EXPECT_EQ(touched, 2);
}

struct GateTest : PopupsTest {
    int passed = 0, closed = 0;
    // The callbacks raise the two counters above, which are initialised before the gate that could
    // call them.
    Ref<Calculater> gate = create<Calculater>([this] { ++passed; }, [this] { ++closed; });

    static int number(const char* name) { return std::stoi(findShown(name).as<Text>()->text()); }
    void type(const std::string& digits) {
        for (const char digit : digits) play(std::string("tap \"calculater/") + digit + "\"");
    }
};

TEST_F(GateTest, OnlyTheRightAnswerOpensIt) {
    const std::string answer = std::to_string(number("num1") * number("num2"));
    // The wrong entry has as many digits as the answer, so it counts as a full attempt. Sevens
    // serve unless the answer consists of them: for 12 the keys are 7, 7 and then 9, for 7 they
    // are 8 and 9.
    const std::string wrong(answer.size(), answer == "7" || answer == "77" ? '8' : '7');
    type(wrong + "9");
    engine.advance(1000);
    EXPECT_EQ(passed, 0);
    // A second after the failure nothing of the earlier digits may be left, or this entry would be
    // spoilt.
    type(answer);
    engine.advance(200);
    EXPECT_EQ(passed, 1);
    // Passing closes the gate as well, so both callbacks run.
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(gate->isRemoved());
}

TEST_F(GateTest, ItClosesWithoutAnAnswer) {
    play("tap \"close\"");
    // The callback waits for the closing motion, so it has not run right after the tap.
    EXPECT_EQ(closed, 0);
    engine.advance(300);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(passed, 0);
    EXPECT_TRUE(gate->isRemoved());
}

TEST_F(GateTest, AStrictOneIsNotPassedByPressingTheKeysInTurn) {
    for (const auto kind : {Calculater::Kind::patient, Calculater::Kind::strict}) {
        std::set<int> answers;
        for (int i = 0; i < 300; ++i) {
            // The old gate goes first, so that the numbers found on the screen belong to the new
            // one.
            gate->removeSelf();
            gate = create<Calculater>([this] { ++passed; }, nullptr, kind);
            answers.insert(number("num1") * number("num2"));
        }
        EXPECT_EQ(answers, kind == Calculater::Kind::strict
                               ? (std::set{14, 15, 16, 18, 21, 24, 27})
                               : (std::set{2, 3, 4, 5, 6, 7, 8, 9, 12, 14, 15, 16, 18, 21, 24, 27}));
    }
    // The gate left by the loop is a strict one. Its answers have two digits and never include 12,
    // so the keys 1 and 2 in turn make a full wrong attempt, which closes it without passing.
    type("12");
    engine.advance(1000);
    EXPECT_TRUE(gate->isRemoved());
    EXPECT_EQ(passed, 0);
}

TEST_F(PopupsTest, AFinishedDrawingFitsItsFrame) {
    const struct {
        std::optional<Vec2> realWH;
        double scale;
    } cases[] = {{Vec2{450, 300}, 1}, {Vec2{1800, 1080}, 0.5}, {std::nullopt, 9}};
    // A drawing of 1800 at 0.5 and one of 100 at 9 both come out 900 wide. With a given size of
    // 450 by 300 the scale stays 1, so that one is not enlarged.
    for (const auto& test : cases) {
        const Ref<Rect> drawing = create<Rect>(5, 5, 100, 100);
        createIn<DrawComplete>(stage(), owner,
                               DrawCompleteOptions{.drawing = drawing, .realWH = test.realWH});
        EXPECT_DOUBLE_EQ(drawing->xScale, test.scale);
        EXPECT_EQ(drawing->worldPlace().x, findShown("draw_complete/base")->worldPlace().x);
        // The stage is emptied so that the next search for the base finds the next popup's.
        clearStage();
    }
}

// The layout as far as the popup needs it, beside what the loading overlay shows.
void makeEntryResources(const std::string& folder) {
    const std::vector<std::string> needed = {"assets/image_info.json", "assets/images/bg_texture.jpg",
                                             "assets/images/scene/loading/loading.png"};
    std::string entries;
    int place = 0;
    for (const char* key : {"close", "test1", "game1", "game2", "game3", "game4", "game5"}) {
        // The faces are 150 high and the entries 200 apart, so a tap on one does not fall on its
        // neighbour.
        const auto face = [&](const char* name) {
            return std::string(R"({"name": ")") + name + R"(;rect=ff0000", "key": ")" + name +
                   R"(", "x": 700, "y": )" + std::to_string(200 * place) +
                   R"(, "width": 150, "height": 150})";
        };
        entries += std::string(place++ ? "," : "") + R"({"name": "e;button=1", "key": ")" + key +
                   R"(", "isGroup": true, "children": [)" + face("face") + "," + face("spare") + "]}";
    }
    for (const std::string& name : needed) {
        std::filesystem::create_directories(std::filesystem::path(folder + "/" + name).parent_path());
        // These files come from the resource folder in force now, so this must run before
        // setBaseFolders() points to the new one, where they do not exist yet.
        std::ofstream(folder + "/" + name) << *readFile(name, Folder::resource);
    }
    std::filesystem::create_directories(folder + "/assets/psd/items_entry_select");
    std::ofstream(folder + "/assets/psd/items_entry_select/layout.json")
        << R"({"contentWidth": 1536, "contentHeight": 2048, "layout": [{"name": "root", "isGroup": true, "children": [)"
        << entries << "]}]}";
}

TEST_F(PopupsTest, TheCoursePopupReportsWhatAChildChose) {
    makeEntryResources(home + "/own");
    ASSERT_TRUE(setBaseFolders(home, home + "/own"));
    std::string chosen;
    for (const char* button : {"close", "test1", "game3"}) {
        const Ref<ItemsEntrySelect> popup = createIn<ItemsEntrySelect>(
            stage(), owner, [&](const std::string& choice) { chosen += choice + " "; });
        play(std::string("tap \"") + button + "\"");
        engine.advance(1000);
        EXPECT_TRUE(popup->isRemoved());
    }
    // Closing reports no choice, so the text holds two words for three popups.
    EXPECT_EQ(chosen, "morphing slot_machine ");
}

TEST_F(PopupsTest, TheSecondTapIsTheOneThatCounts) {
    const std::string next = "assets/images/buttons/next.png", finish = "assets/images/buttons/finish.png";
    int confirmed = 0;
    const Ref<ui::SwitchButton> button =
        widget::newNeedToConfirmButton(stage(), owner, next, finish, [&] { ++confirmed; });
    button->x = button->y = 500;
    play("tap \"next\"");
    engine.advance(4000);
    // Going back by hand must also end the first waiting time. Otherwise it would run out during
    // the next 4000 ms, and the tap on "finish" would find the button switched back.
    button->switchBack();
    play("tap \"next\"");
    engine.advance(4000);  // the first time is over, this one is not
    play("tap \"finish\"");
    EXPECT_EQ(confirmed, 1);

    play("press \"finish\"");
    engine.advance(1000);
    // About 5000 ms after the second tap on "next" the time is up, even with the finger down, and
    // the release no longer confirms.
    EXPECT_EQ(button->curIdx(), 0);
    play("release");  // too late
    EXPECT_EQ(confirmed, 1);
}

TEST_F(PopupsTest, ButtonsAreEasyToHitUnlessToldOtherwise) {
    std::string heard;
    const auto make = [&](std::optional<Vec2> range) {
        return createIn<ui::Button>(stage(),
                                    {.image = "assets/images/scene/calculater/close.png",  // 100 wide
                                     .onPress = [&] { heard += "press "; },
                                     .onRelease = [&] { heard += "release "; },
                                     .onReleaseOut = [&] { heard += "out "; },
                                     .touchRange = range});
    };
    const Ref<ui::Button> wide = make(Vec2{200, 200}), narrow = make(std::nullopt);
    wide->x = wide->y = 300;
    narrow->x = narrow->y = 900;
    EXPECT_EQ(wide->width(), 200);
    EXPECT_EQ(narrow->width(), 100);
    // Both taps fall 95 from a centre: inside the wide button's reach of 100, outside the narrow
    // one's 50. Hence a single press and release is heard.
    play("tap 395,300");
    play("tap 995,900");
    EXPECT_EQ(heard, "press release ");
    play("drag 300,300 600,300 over 100ms");
    // Letting go outside reports "out" in place of "release".
    EXPECT_EQ(heard, "press release press out ");
    wide->stopReceiveTouchEvent = true;
    play("press 300,300");
    // A stopped button still shrinks under the finger; it just calls nothing.
    EXPECT_EQ(wide->xScale, 0.96);
    play("release");
    EXPECT_EQ(heard, "press release press out ");
}

}  // namespace

}  // namespace ruxi
