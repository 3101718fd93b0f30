/*
 * Plays a drawing device and the partners and TVs around it over a link in memory, and checks what
 * each side sees, sends and keeps. A far end asks or is invited, a yes or no is tapped or
 * signalled, and strokes then travel as touches or as a packed stream. The tests tell strokes
 * apart by their height, so a list such as 500, 600 says which strokes arrived and in what order.
 * What a far end went through is read with story(), which hands out the events since the last
 * read; bare calls to it throw away what came before the step under test. Waits matter too,
 * because requests, changes of scene and time limits need time to run.
 */
#include <list>

#include "app/car/document/screen_params.h"
#include "app/connect/base_step_controller.h"
#include "app/drawings/saved_drawings.h"
#include "app/link_fixture.h"
#include "app/ui/scene_monitor/mirror_canvas.h"
#include "app/ui/scene_tutorial_draw/custom_page.h"
#include "damaged.h"
#include "engine/files/file.h"
#include "engine/files/json.h"
#include "engine/link/wire.h"
#include "lib/config/app.h"
#include "lib/link/reach_choice.h"
#include "lib/scenes/loading.h"
#include "lib/system/screen.h"
#include "strokes/sharing/data_packer.h"

namespace ruxi {
namespace {

using connect::Mode;

// Each event in a story ends with a space, and so do these, so they can be joined as asking +
// refusal.
const std::string asking = "dual_draw_on_slave_continue ", refusal = "dual_draw_answer_no lost ";

// The red has no green in it, which is what isInked looks for. The giant brush is fifty times as
// large as the pen, so that few movements cover a great deal of paper.
const BrushLook redPen{"brush_test04", 40, {1, 0, 0, 1}}, giantBrush{"brush_3lines", 2000};

// Packs one whole stroke of a single finger: brush, nine points at equal distances, then the lift.
// A line from x 400 to x 800 gets its points 50 apart: 400, 450 and so on up to 800.
std::string streamOfLine(Vec2 from, Vec2 to, const BrushLook& brush = redPen) {
    const Ref<DrawDataPacker> packer = packStream();
    packer->packBrush(brush, 1, 1);
    // The divisor must be a floating one: with i / 8 in whole numbers the first eight points would
    // all lie on the start.
    for (int i = 0; i <= 8; ++i) packer->packPointWithId(from + (to - from) * (i / 8.0), 1);
    packer->packFingerEnd(1);
    return packer->stream();
}

// A single stroke, but 31600 units long with a brush of 255. The readers of requests refuse it for
// the work it takes to paint and not for its number of points, which is nine.
const std::string tooLongStream = streamOfLine({400, 600}, {32000, 600}, {"brushEraser", 255});

// Whether there is crayon, which lets some paper show.
bool isInked(const Pixels& picture, Vec2 place) {
    // Looks at the 5 by 5 pixels around the place, one index for both directions: i = 7 gives
    // column offset 0 and row offset -1. One hit is enough.
    for (int i = 0; i < 25; ++i) {
        const int x = static_cast<int>(place.x) + i % 5 - 2, y = static_cast<int>(place.y) + i / 5 - 2;
        // Four bytes a pixel, row after row. at() throws when the place lies above or below the
        // picture, so a wrong place fails the test instead of reading foreign memory.
        const unsigned char* const rgba = &picture.rgba.at(4 * (y * picture.width + x));
        // Opaque enough, and with little green: red pen passes, light paper does not.
        if (rgba[3] > 128 && rgba[1] < 128) return true;
    }
    return false;
}

// The heights of the strokes that begin in a stream or in batches of touches.
std::vector<int> strokeIdsIn(const std::string& stream) {
    std::vector<int> heights;
    DrawDataReader reader(stream);
    // The end record stops the loop and is not looked at. Only brush records count, one for each
    // stroke, so points and lifts add nothing to the list.
    for (DrawRecord record; (record = reader.read()).kind != DrawRecord::Kind::end;)
        if (record.kind == DrawRecord::Kind::brush) heights.push_back(static_cast<int>(record.place.y));
    return heights;
}
// The same for live touches. Other messages may be in the list: a record that can't be read as a
// touch is passed over. With another phase it lists the heights of moves or lifts instead.
std::vector<int> strokeIdsIn(const std::vector<LinkMessage>& messages, TouchPhase phase = TouchPhase::began) {
    std::vector<int> heights;
    // A record may carry a leading M. The comparison yields 1 or 0, which is just the number of
    // characters to cut off before reading.
    for (const LinkMessage& message : messages)
        for (const std::string_view record : recordsOf(message.data))
            if (const auto touch = readRemoteTouch(record.substr(record.starts_with('M')));
                touch && touch->phase == phase)
                heights.push_back(static_cast<int>(touch->place.y));
    return heights;
}

// The least that a game has to do.
struct Game : MyScene {
    // Lives from onCreate to onHide, so a hidden game holds no connection page, and game().base
    // may only be used while the game is shown.
    std::optional<connect::BaseCustomPage> base;
    std::string heard;

    void onCreate() override {
        heard.clear();
        // Has to exist before the step controller below, which is given a reference to it.
        base.emplace(*this, connect::BaseCustomPageOptions{
                                .mode = Mode::cooperation,
                                .partnerId = info<RemoteDrawParams>().originalDeviceId,
                                .tvPicture = {[] { return MonitorParams(); }, [] { return "snapshot"; }},
                                .onPartnerSignal = [this](const std::string& event, const std::string&) {
                                    // Appended, not assigned, so a signal that came twice would
                                    // show up as a doubled text.
                                    heard += event;
                                }});
        createIn<connect::BaseStepController>(view(), *this, connect::BaseStepController::gameOptions({}, {}),
                                              *base);
        // The loading screen stays up until the page takes it away. A scene that leaves this out
        // is sent home after a while, as the endless page further down shows.
        loading::destroy();
    }
    void onHide(ScenePhase) override { base.reset(); }
};

struct Connect : LinkFixture {
    void openPage() {
        gotoScene(scene_info::tutorial_draw({.isDualDraw = true}));
        wait(1000);
    }
    // Searches anew on each call, since a hand-over replaces the page. Keep no reference across a
    // change of scene.
    tutorial_draw::CustomPage& page() {
        for (const Ref<DisplayObject>& child : currentView()->children())
            if (const auto found = child.as<tutorial_draw::CustomPage>()) return *found;
        throw std::runtime_error("no drawing page");
    }
    std::vector<int> strokes() { return strokeIdsIn(page().saver().packer()->stream()); }
    // The height serves as the name of the stroke. The wait after it lets the stroke be finished
    // and packed before strokes() is read.
    void draw(int y) {
        play("drag 400," + std::to_string(y) + " 800," + std::to_string(y) + " over 100ms\nwait 900ms");
    }
    // Opens the list of devices and picks one. The far end gets a request, but nothing is shared
    // until it signals a yes.
    void invite(const std::string& deviceId) {
        tap("link-on");
        tap("device-" + deviceId);
    }
    // A device becomes a TV by being picked from this list, whatever its name: "far" can be one as
    // well.
    void connectTv(const std::string& deviceId = "tv") {
        tap("tv");
        tap("device-" + deviceId);
    }
    // Only valid while a Game is the current scene, so call enterGames() before the game is
    // entered and wait for the change of scenes.
    Game& game() { return *scenes().current().as<Game>(); }
    static RemoteDrawParams someGame() {
        return {
            .partnerScreen = {1536, 2048}, .courseInfo = wholeCharacters("animal").at(0), .configIndex = 1};
    }
    // Puts the small Game in the place of four game pages, so that the tests see the connection
    // alone and not the rules of a game.
    static void enterGames() {
        for (const Mode mode : {Mode::tutorial, Mode::pingpong, Mode::cooperation, Mode::vs})
            scenes().enter(screenOf(mode), [] { return Ref<Scene>(new Game); });
    }
};

TEST_F(Connect, ThePlatformIsToldWhatIsNearbyAndWhereFilesLie) {
    bridge().link()->search(true);
    // Two devices may bear the same name. The id tells them apart, with the address after the @.
    EXPECT_EQ(bridge().getRemoteDevices(),
              (std::vector<RemoteDevice>{{"far", "far"}, {"far", "far@10.0.0.2"}, {"tv", "tv"}}));
    app().pf.isSimulator = true;
    EXPECT_EQ(bridge().getRemoteDevices(), (std::vector<RemoteDevice>{{"test", "none"}}));

    // A path is resolved only below a folder that is known by name. Going up with .. or naming
    // another folder yields no path at all.
    EXPECT_TRUE(pathForFile("data/1.png", "documents").value_or("").ends_with("documents/data/1.png"));
    EXPECT_FALSE(pathForFile("../1.png", "documents"));
    EXPECT_FALSE(pathForFile("1.png", "elsewhere"));

    bridge().sendRemoteBytesDataAsync("far", "tag", "bytes");
    EXPECT_EQ(far->story(), "tag ");
    EXPECT_EQ(far->messages.back(), (LinkMessage{Command::bytesAsync, "tag", "bytes"}));
}

// --- Being invited

TEST_F(Connect, AYesKeepsTheOwnDrawingAndNothingThatComesOnTheWayIsLost) {
    openPage();
    draw(900);
    // The sheet that comes with the question holds a stroke at 500. After the yes it replaces the
    // own one at 900, which has to be saved first.
    far->ask({.bytesData = streamOfLine({400, 500}, {800, 500})});
    play("wait 100ms\nexpect text \"保存到画廊\"");
    tap("alert-2");
    EXPECT_EQ(far->story(), asking + "dual_draw_answer_yes,1536,2048 ");
    // These two are sent while the page is still changing, and then the sender vanishes. They must
    // wait for the new page and be painted there after the stroke at 500.
    far->stroke(600);
    far->stroke(700, "", false);
    far.reset();
    wait(3000);
    EXPECT_EQ(strokes(), (std::vector{500, 600, 700}));
    // The stroke at 700 was never lifted by its sender. The loss of the link has to lift it, or
    // the finger would stay down for good.
    EXPECT_EQ(page().canvasLayer().outlineCanvas().getFingerCount(), 0);
    play("expect \"link-on\"\nexpect \"finish\"\nexpect no \"loading\"");
    EXPECT_TRUE(app().config.canConnect);
    EXPECT_EQ(SavedDrawings().all().size(), 2u);
}

TEST_F(Connect, ASharedSheetIsSeenAndKeptWholeOnADisplayOfAnotherShape) {
    const struct {
        int width, height;  // of this display
        Vec2 sheet;
    } cases[] = {{768, 1024, {3642, 2048}}, {1366, 768, {1536, 3413}}, {1024, 768, {3642, 2048}}};
    // The sheet is centred on (768, 1024). For 3642 by 2048 its corner is at (768 - 1821, 1024 -
    // 1024) = (-1053, 0), which puts the house at (-903, 500) and the sun at (2439, 1448): both
    // far outside a page of 1536 units.
    for (const auto& [width, height, sheet] : cases) {
        SCOPED_TRACE(width);
        start({.width = width, .height = height, .link = Reach::machine});
        // A house in one corner of the drawing area, a sun in the other.
        const Vec2 corner = Vec2{768, 1024} - sheet * 0.5, house = corner + Vec2{150, 500},
                   sun = corner + sheet - Vec2{150, 600}, half{100, 0};
        // The house comes from the partner with the question, while the sun is drawn below by the
        // own finger. So both ways of getting onto the sheet are tried at its edges.
        far->ask({.sheet = sheet, .bytesData = streamOfLine(house - half, house + half)});
        tap("alert-2");
        EXPECT_EQ(far->story(), asking + "dual_draw_answer_yes," + std::to_string(int(sheet.x)) + "," +
                                    std::to_string(int(sheet.y)) + " ");
        wait(3000);
        const auto at = [](Vec2 place) { return std::to_string(place.x) + "," + std::to_string(place.y); };
        play("drag " + at(sun - half) + " " + at(sun + half) + " over 200ms\nwait 1500ms");
        const Transform toWindow = viewport().toWindow(width, height);
        const Pixels shown = engine->picture();
        // The places are in units of the page and the picture is in pixels of the window, so each
        // goes through the transform first.
        for (const Vec2 place : {house, sun}) EXPECT_TRUE(isInked(shown, toWindow.apply(place))) << place.x;

        play("tap \"finish\"\nwait 800ms\ntap \"draw_complete/back\"\nwait 3000ms");
        const SavedDrawing kept = SavedDrawings().all().at(0);
        const auto paper = decodePicture(readFile(kept.dataDir + "1.png").value());
        ASSERT_TRUE(paper);
        // The kept picture starts at the corner of the sheet, so the corner is subtracted: the
        // house at (-903, 500) is looked for at pixel (150, 500).
        for (const Vec2 place : {house, sun}) EXPECT_TRUE(isInked(*paper, place - corner)) << place.x;
    }
}

TEST_F(Connect, AYesIsTakenBackWhenTheOwnDrawingCannotBeKept) {
    openPage();
    // A file that bears the name of the folder makes every save fail, as the folder can't be
    // created beside it.
    ASSERT_TRUE(writeFile("data", "in the way of the folder"));
    draw(900);
    tap("alert-1");  // the quick save failed
    far->ask({});
    tap("alert-2");
    play("wait 1000ms\nexpect \"alert\"\nexpect no \"loading\"");
    tap("alert-1");
    // The yes has already gone out when saving fails, so the link is dropped after it. The own
    // drawing stays on the page, and the stroke at 1000 joins the one at 900.
    EXPECT_EQ(far->story(), asking + "dual_draw_answer_yes,1536,2048 lost ");
    EXPECT_TRUE(app().config.canConnect);
    draw(1000);
    EXPECT_EQ(strokes(), (std::vector{900, 1000}));
}

// A car is kept only once it is finished.
TEST_F(Connect, NobodyIsCalledAwayFromAHalfPaintedCar) {
    gotoScene(scene_info::draw());
    wait(1000);
    far->ask({});
    tap("alert-1");
    EXPECT_EQ(far->story(), asking + refusal);
    // From the first stroke on the request is refused without a question. The story shows it: the
    // refusal comes without the signal that a child is being asked.
    draw(900);
    far->ask({});
    play("wait 100ms\nexpect no \"alert\"");
    EXPECT_EQ(far->story(), refusal);
    gotoScene(scene_info::home());
    wait(100);
    far->ask({});
    play("wait 100ms\nexpect \"alert\"");
}

TEST_F(Connect, AHandOverWaitsForAChangeOfScreensThatIsUnderWay) {
    // The loading screen starts 600 ms after the question, and the yes is tapped at different
    // moments of that change. Whichever moment it is, the shared page must win over the gallery
    // and the loading screen must go.
    for (const double delay : {0, 400, 650, 850}) {
        start();
        far->ask({});
        wait(600);
        gotoSceneBehindLoading(scene_info::gallery());
        wait(delay);
        play("tap \"alert-2\"\nwait 3000ms\nexpect scene tutorial_draw\nexpect no \"loading\"");
        far->stroke(600);
        wait(50);
        EXPECT_EQ(strokes(), std::vector{600}) << delay;
    }
}

TEST_F(Connect, EveryEndOfAQuestionFreesTheDeviceAndThreeBarTheAddressForAMinute) {
    Dialog another;
    // Three ways for a question to end without a tap on it: another dialog takes its place, which
    // counts as a no; the link breaks; or the one who asked takes it back.
    const std::pair<std::function<void()>, std::string> ends[] = {
        {[&] { another = showQuitDialog(), another.close(); }, refusal},
        {[&] { far->disconnect("near"); }, ""},
        {[&] { far->signal("dual_draw_master_cancel"); }, "lost "},
    };
    for (const auto& [end, story] : ends) {
        far->ask({});
        play("wait 100ms\nexpect \"alert\"");
        EXPECT_EQ(far->story(), asking);
        end();
        play("wait 100ms\nexpect no \"alert\"");
        EXPECT_EQ(far->story(), story);
        // Each end has to free the device again, or no later request could be shown.
        EXPECT_TRUE(app().config.canConnect);
    }
    // The fourth request after three ended questions. It gets a bare refusal, so nobody was asked.
    // The wait that follows is longer than the bar lasts.
    far->ask({});
    play("wait 149000ms\nexpect no \"alert\"");
    EXPECT_EQ(far->story(), refusal);
    other->ask({});
    wait(1000);
    // Another question is open, so this one is refused at once. It must not count against the one
    // who asked: the request at the end is shown again.
    far->ask({});  // busy
    wait(100);
    EXPECT_EQ(far->story(), refusal);
    tap("alert-1");
    EXPECT_EQ(other->story(), asking + refusal);
    far->ask({});
    play("wait 100ms\nexpect \"alert\"");
}

// A device can have as many addresses as it likes.
TEST_F(Connect, StrangersNeitherPesterAChildNorCrowdOutAFriend) {
    MemoryLink& near = static_cast<MemoryLink&>(*bridge().link());
    far->ask({});
    tap("alert-1");  // on this machine: it counts apart
    // This one gets a yes, which makes it a friend. It is expected to come through at the end,
    // however many strangers have asked in between.
    other->ask({});
    tap("alert-2");
    play("wait 3000ms\nexpect scene tutorial_draw");
    other->disconnect("near");
    gotoScene(scene_info::home());
    wait(1000);

    // Nobody sees these: they bar their own address, and no other.
    std::list<FarEnd> strangers;
    for (const char* id : {"b@10.0.2.1", "b@10.0.2.2"}) {
        FarEnd& stranger = strangers.emplace_back(id, near);
        for (int i = 0; i < 4; ++i) {
            // Three requests with a drawing that is too long, then one that would be fine by
            // itself. The fourth isn't shown either, because its address is barred by then.
            const bool isTooLong = i < 3;
            stranger.ask({.bytesData = isTooLong ? tooLongStream : ""});
            play("wait 100ms\nexpect no \"alert\"");
        }
    }

    int questions = 0;
    for (int i = 0; i < 20; ++i) {
        strangers.emplace_back("a" + std::to_string(i) + "@10.0.1." + std::to_string(i), near).ask({});
        wait(100);
        // Not every stranger gets as far as a question. Those turned away unseen must not be
        // counted or tapped.
        if (!findShown("alert")) continue;
        ++questions;
        tap("alert-1");
    }
    // Each of the twenty has an address of its own, so a bar for one address can't stop them.
    // There is also a limit for strangers together, which lets six questions through.
    EXPECT_EQ(questions, 6);
    for (FarEnd* known : {&*far, &*other}) {
        known->ask({});
        play("wait 100ms\nexpect \"alert\"");
        tap("alert-1");
    }

    other.reset();
    service->onPinpongDraw();
    wait(500);
    // A new name at the address of the friend that has just left. It must still find room in the
    // list among the many strangers.
    other.emplace("later@10.0.0.2", near);
    play("wait 100ms\nexpect \"device-far\"\nexpect \"device-later@10.0.0.2\"");
}

TEST_F(Connect, TheEndOfAnOldLinkNeverClosesTheNewOne) {
    for (const bool saysCancel : {false, true}) {
        start();
        far->ask({});
        wait(100);
        // Throws away the first question, so that the story below holds only what the second link
        // brought.
        far->story();
        if (saysCancel) far->signal("dual_draw_master_cancel");
        far->disconnect("near");
        // Asked at once, before the end of the first link has been worked off. That end must close
        // the first question only and leave this one open.
        far->ask({});
        play("wait 100ms\nexpect \"alert\"");
        EXPECT_EQ(far->story(), asking) << saysCancel;
    }
}

TEST_F(Connect, ABadRequestIsAnsweredNoAndNeverShown) {
    enterGames();
    const std::tuple<Mode, const char*, Json> cases[] = {
        {Mode::drawTogether, "/originalDeviceId", "other"},
        {Mode::drawTogether, "/name", "app.ui.scene_gallery"},
        {Mode::drawTogether, "/params", 7},
        {Mode::drawTogether, "/params/sceneData/screen/w", 99},
        {Mode::drawTogether, "/params/sceneData/screen/h", 10001},
        {Mode::pingpong, "/params/sceneData/screen/w", 99},
        {Mode::pingpong, "/params/sceneData/screen/h", 10001},
        {Mode::vs, "/params/sceneData/courseInfo/typeName", "../animal"},
        {Mode::vs, "/params/sceneData/courseInfo/spineJsonPath", "assets/image_info.json"},
        {Mode::vs, "/params/sceneData/courseInfo/spineJsonPath", ""},
        {Mode::cooperation, "/params/sceneData/courseInfo/configIndex", 3},
        {Mode::monitor, "/params/sceneData/screenWH/1", 1e9},
        {Mode::monitor, "/params/sceneData/canvasPos/2", 0},
        {Mode::monitor, "/params/sceneData/sceneName", "monitor"},
    };
    // Each case spoils one value of a request that is otherwise in order, such as a width of 99
    // instead of 1536.
    for (const auto& [mode, key, value] : cases) {
        Json request = *decodeJson(connect::encodeRequest({.mode = mode,
                                                           .originalDeviceId = "far",
                                                           .game = someGame(),
                                                           .sheet = Vec2{1536, 2048}}))
                            .value;
        // Proves that the request is accepted before the change, so the refusal below can only
        // come from the changed value.
        ASSERT_TRUE(connect::readRequest(encodeJson(request), "").request) << key;
        request[Json::json_pointer(key)] = value;
        far->send("near", {Command::gotoScene, encodeJson(request)});
        play("wait 100ms\nexpect no \"alert\"\nexpect scene home");
        EXPECT_EQ(far->story(), signalOf(mode, "answer_no lost ")) << key;
    }
}

TEST_F(Connect, NoRequestWritesIntoTheLog) {
    RemoteDrawParams game = someGame();
    // A line break followed by something that looks like a log entry, and the terminal sequence
    // that clears the screen. Printed as it is, it could forge a line or wipe the log.
    game.courseInfo->spineJsonPath = "\n[ERROR]\x1b[2J";
    testing::internal::CaptureStderr();
    for (int i = 0; i < 100; ++i) {
        far->ask({.mode = Mode::vs, .game = game});
        wait(60);
    }
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    // Only the end is compared, as the story holds the answers to a hundred requests.
    EXPECT_TRUE(far->story().ends_with("vs_draw_answer_no lost "));
}

TEST_F(Connect, AStrangerCanNeitherAnswerNorDrawNorNameAFile) {
    openPage();
    invite("far");
    for (const char* text :
         {"dual_draw_answer_yes,1536,2048", "dual_draw_answer_no", "on_soft_disconnect,far"}) {
        // The invitation went to far, so neither an answer nor a disconnect from the other device
        // may touch it. Each attempt costs the sender its link.
        other->signal(text);
        wait(50);
        EXPECT_EQ(other->story(), "lost ");
    }
    far->signal("dual_draw_answer_yes");
    other->stroke(500);
    // Even the invited partner can't trigger this signal from outside: its stroke at 600 still
    // arrives afterwards.
    far->signal("on_soft_disconnect,far");
    far->stroke(600);
    wait(50);
    EXPECT_EQ(strokes(), std::vector{600});

    Json request = *decodeJson(connect::encodeRequest({.originalDeviceId = "far"})).value;
    // These names exist in the parameters of the page but are no part of a request. They are put
    // in by hand and must be ignored when it is read.
    for (const char* key : {"dataDir", "type", "objectFile"}) request["params"]["sceneData"][key] = "data/x/";
    const auto params = std::any_cast<TutorialDrawParams>(
        connect::readRequest(encodeJson(request), "").request->screen().params);
    // The joined text is empty only if all three are.
    EXPECT_EQ(params.dataDir + params.type + params.objectFile, "");
}

TEST_F(Connect, APartnerCannotTakeAllFingers) {
    openPage();
    invite("far");
    far->signal("dual_draw_answer_yes");
    // A hundred strokes that are never lifted. However many of them are taken, a finger must be
    // left for the child, whose stroke comes last.
    for (int i = 0; i < 100; ++i) far->stroke(400 + i, "", false);
    wait(200);
    draw(900);
    EXPECT_EQ(strokes().back(), 900);
}

// Fingers go up and down by 100 units a tick.
std::string scribble(int fingers, int tick, const BrushLook& brush) {
    std::string batch;
    // The first tick puts all fingers down and later ones move them. Finger 3 stays at x 420 and
    // goes from y 500 at tick 0 to 600 at tick 1 and back. None is ever lifted.
    for (int finger = 0; finger < fingers; ++finger)
        batch += encodeTouch({tick == 0 ? TouchPhase::began : TouchPhase::moved,
                              {.text = std::to_string(finger)},
                              {300.0 + finger * 40, 500.0 + tick % 2 * 100},
                              brush}) +
                 ";";
    return batch;
}

TEST_F(Connect, APartnerThatPaintsMoreThanAChildCanIsLost) {
    // All arrives at once, as it does when a minimised window comes back.
    const std::tuple<int, BrushLook, bool> cases[] = {
        {10, {"brushEraser", 80}, true}, {1, giantBrush, false}, {30, {"brush_3lines", 10}, false}};
    openPage();
    // Ten fingers with a brush of 80 are within what a child can do. One finger with a brush of
    // 2000 is not, nor are thirty fingers with a small one, so both the painted area and the
    // number of fingers matter.
    for (const auto& [fingers, brush, stays] : cases) {
        invite("far");
        far->signal("dual_draw_answer_yes");
        // Without a wait in between, 300 batches move each finger 299 times by 100 units, which is
        // 29900 units to paint at once.
        for (int i = 0; i < 300; ++i) far->send("near", {Command::touches, scribble(fingers, i, brush)});
        wait(3000);
        EXPECT_EQ(far->story().find("lost") == std::string::npos, stays) << brush.name;
        far->disconnect("near");
        wait(1000);
        // The fingers were never lifted by the sender, so the end of the link must do it in all
        // three cases.
        EXPECT_EQ(page().canvasLayer().outlineCanvas().getFingerCount(), 0);
    }
}

// As many strokes as there is room for messages. None of them takes long to paint.
std::string dots(int count) {
    const Ref<DrawDataPacker> packer = packStream();
    // One point for each stroke, with a brush of 1. The remainder keeps x between 100 and 1399, so
    // the dots stay on the page.
    for (int i = 0; i < count; ++i) {
        packer->packBrush({"brush_test04", 1}, 1, 1);
        packer->packPointWithId({100.0 + i % 1300, 500}, 1);
        packer->packFingerEnd(1);
    }
    return packer->stream();
}

// A game keeps all strokes for undo.
TEST_F(Connect, WhoeverFillsTheMemoryIsLost) {
    start({.monitor = true, .link = Reach::machine});
    far->ask({.mode = Mode::monitor, .monitor = {.sceneName = Mode::pingpong}});
    wait(1500);
    // The check comes before each load: it passes with 0, 80,000 and 160,000 strokes kept. The
    // third load would make 240,000, and that ends the link.
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(far->story().find("lost"), std::string::npos) << i;
        far->send("near", {Command::bytes, "monitor_pingpong_draw_bytes_data", dots(80'000)});
        wait(2000);
    }
    EXPECT_EQ(far->story(), "lost ");
    // The memory is freed with the link, so the same device can be shown again.
    far->ask({.mode = Mode::monitor});
    wait(1500);
    EXPECT_TRUE(far->story().starts_with("monitor_answer_yes"));
}

// To look through a long drawing takes a moment, so a device can't ask for that without end.
TEST_F(Connect, WhoeverSendsTooMuchIsSoonNotHeard) {
    const std::string line = streamOfLine({400, 600}, {32000, 600}, {"brushEraser", 255});
    for (int i = 0; i < 3; ++i) {
        far->ask({.bytesData = line});
        wait(500);
        EXPECT_EQ(far->story(), "dual_draw_answer_no lost ") << i;
    }
    // This drawing is small enough. It is refused because of the three before it, which used up
    // what one device may have looked through.
    far->ask({.bytesData = streamOfLine({400, 500}, {800, 500})});
    play("wait 600ms\nexpect no \"alert\"");
    EXPECT_EQ(far->story(), "dual_draw_answer_no lost ");
}

// Half of it would be worse than none: the child who sent it is told.
TEST_F(Connect, ADrawingThatWouldTakeMinutesToPaintIsRefusedWhole) {
    // A stream begins with one character that may stand only at its head, so it is cut off what
    // gets appended. The same is done wherever streams are joined here.
    const std::string fine = streamOfLine({400, 500}, {800, 500}), stream = fine + tooLongStream.substr(1);
    far->ask({.bytesData = stream});
    wait(500);
    play("expect no \"alert\"");
    EXPECT_EQ(far->story(), "dual_draw_answer_no lost ");

    start({.monitor = true, .link = Reach::machine});
    far->ask({.mode = Mode::monitor, .bytesData = stream});
    wait(500);
    EXPECT_EQ(far->story(), "monitor_answer_no lost ");
    far->ask({.mode = Mode::monitor, .bytesData = fine});
    wait(1500);
    // 800 - 400: the bound goes by the points of the stroke, without the thickness of the brush.
    EXPECT_EQ(findShown("canvas-1").as<monitor::MirrorCanvas>()->getRecordBound().value().width(), 400);
    far->story();
    // The limit holds for live touches too, not only for the drawing that comes with the request.
    for (int i = 0; i < 300; ++i) far->send("near", {Command::touches, scribble(1, i, giantBrush)});
    wait(3000);
    EXPECT_EQ(far->story(), "lost ");
}

TEST_F(Connect, AChildIsToldThatItsDrawingIsTooMuchToShare) {
    openPage();
    const Ref<DrawDataPacker>& packer = page().saver().packer();
    // 300 lines of 32000 units each, 9.6 million units in all, put straight into the packer
    // because drawing them by hand would take too long.
    for (int i = 0; i < 300; ++i) packer->load(streamOfLine({0, 600}, {32000, 600}, {"brushEraser", 80}));
    invite("far");
    play("wait 600ms\nexpect text \"这幅画的笔画太多了\"");
    // The size is checked before anything is sent, so the other device never learns of the
    // attempt.
    EXPECT_EQ(far->story(), "");
    tap("alert-1");
    play("wait 600ms\nexpect no \"alert\"\nexpect \"link-on\"");
    EXPECT_TRUE(app().config.canConnect);
}

TEST_F(Connect, AFriendCanAskWhileTheChildReadsThatItsOwnDrawingIsTooMuch) {
    openPage();
    const Ref<DrawDataPacker>& packer = page().saver().packer();
    for (int i = 0; i < 300; ++i) packer->load(streamOfLine({0, 600}, {32000, 600}, {"brushEraser", 80}));
    invite("far");
    // The notice about the own drawing is still open. It must not make the device count as busy,
    // and the tap on yes has to reach the question and not the notice.
    far->ask({});
    tap("alert-2");
    EXPECT_EQ(far->story(), asking + "dual_draw_answer_yes,1536,2048 ");
}

// An hour of colouring is shown whole, and meanwhile nothing gets lost.
TEST_F(Connect, ALongDrawingIsPaintedBeforeItsStrokesAreFollowed) {
    std::string stream = streamOfLine({300, 400}, {1200, 400}, {"brush_test06", 80});
    const std::string line = stream.substr(1);
    // Together with the first one this makes 301 lines at height 400, enough to keep the painter
    // busy for more than the 600 ms below.
    for (int i = 0; i < 300; ++i) stream += line;
    stream += streamOfLine({300, 900}, {1200, 900}).substr(1);  // the last one is what the child sees
    start({.monitor = true, .link = Reach::machine});
    far->ask({.mode = Mode::monitor, .bytesData = stream});
    wait(600);
    // Arrives while the long drawing is still being painted. It has to wait until that is done, or
    // the older lines would come to lie on top of it.
    far->stroke(800);
    const auto bound = [] {
        return findShown("canvas-1").as<monitor::MirrorCanvas>()->getRecordBound().value_or(Bounds{});
    };
    // Neither the stroke at 800 nor the last line at 900 may be there yet.
    EXPECT_LT(bound().yMax, 800);
    wait(20'000);
    EXPECT_EQ(bound().yMin, 400);
    EXPECT_GE(bound().yMax, 900);
    EXPECT_EQ(far->story().find("lost"), std::string::npos);
}

TEST_F(Connect, APageThatTakesTooLongToLoadLeadsHome) {
    // Never takes the loading screen away, unlike Game.
    struct Endless : MyScene {};
    scenes().enter(screenOf(Mode::pingpong), [] { return Ref<Scene>(new Endless); });
    far->ask({.mode = Mode::pingpong, .game = someGame()});
    tap("alert-2");
    // Still loading after 149 seconds, at home three seconds later. The partner is told by the
    // loss of the link.
    play("wait 149000ms\nexpect scene pingpong_draw\nwait 3000ms\nexpect scene home\nexpect no \"loading\"");
    EXPECT_TRUE(far->story().ends_with("lost "));
    EXPECT_TRUE(app().config.canConnect);
}

TEST_F(Connect, ANewWindowEndsWithItsInvitation) {
    for (const bool isWithdrawn : {false, true}) {
        start();
        // Given straight to the reception, with the last argument true. A no or a withdrawn
        // question then ends the whole engine and not just the dialog.
        service->reception().receive("far", connect::encodeRequest({.originalDeviceId = "far"}), "", true);
        if (isWithdrawn) far->signal("dual_draw_master_cancel");
        play("wait 700ms");
        if (!isWithdrawn) tap("alert-1");
        EXPECT_TRUE(engine->isEnding());
        EXPECT_EQ(far->story(), asking + (isWithdrawn ? "lost " : refusal));
    }
}

// --- Inviting

TEST_F(Connect, TwoInvitationsThatCrossAreBothRefused) {
    openPage();
    invite("far");
    // Sent while the own request to the same device is still open. It gets a no without a
    // question, so neither side waits for the other.
    far->ask({});
    far->signal("dual_draw_answer_no");
    play("wait 100ms\nexpect no \"alert\"\nexpect text \"对方拒绝了\"");
    EXPECT_EQ(far->story(), "request " + refusal);
}

TEST_F(Connect, AnInvitationThatFailsLeavesThePageAsItWasAndItsTvHeard) {
    openPage();
    connectTv();
    tv->signal("monitor_answer_yes,2304,2048");
    // A no, a change of mind by the child, a link that breaks, and silence. Once the partner has
    // signalled that its child is being asked, 20 seconds are no reason to give up, whereas 9
    // seconds without a sign are.
    const std::tuple<std::function<void()>, const char*, const char*> ends[] = {
        {[&] { far->signal("dual_draw_answer_no"); }, "对方拒绝了", "request lost "},
        {[&] { far->signal("dual_draw_on_slave_continue"), tap("alert-1"); }, "",
         "request dual_draw_master_cancel lost "},
        {[&] { far->signal("dual_draw_on_slave_continue"), wait(20000), far->disconnect("near"); },
         "连接失败", ""},
        {[&] { wait(9000); }, "连接失败", "request "},
    };
    for (const auto& [end, toast, story] : ends) {
        invite("far");
        EXPECT_FALSE(app().config.canConnect);
        end();
        play("wait 100ms\nexpect no \"alert\"\nexpect no \"loading_sprite\"");
        // An empty text means that no toast is expected to be named, as when the child itself
        // cancels.
        EXPECT_TRUE(!*toast || isTextShown(toast)) << toast;
        EXPECT_EQ(far->story(), story);
        EXPECT_TRUE(app().config.canConnect);
    }
    // The TV was connected before the four failures. That its loss is noticed only now shows that
    // it was still being listened to.
    tv.reset();
    play("wait 100ms\nexpect no \"tv-on\"\nexpect text \"观看设备断开了\"");
    EXPECT_EQ(app().config.tvConnected, "");
}

TEST_F(Connect, ALateYesCountsOnlyWhileTheChildIsStillThere) {
    openPage();
    draw(500);
    invite("far");
    // Long enough for the invitation to be reported as failed. The link is kept, though, so a yes
    // can still come.
    wait(9000);
    draw(600);
    EXPECT_EQ(far->story(), "request ");
    far->signal("dual_draw_answer_yes,1536,2048");
    wait(100);
    draw(700);
    far->story();
    EXPECT_EQ(strokeIdsIn(far->messages[0].bytes), std::vector{500});
    // The request carried the stroke at 500. The one at 600 was drawn before the yes and is sent
    // after it, so the partner misses nothing.
    EXPECT_EQ(strokeIdsIn(far->messages), (std::vector{600, 700}));
    play("expect no \"link-on\"\ntap \"drop\"\nwait 500ms");
    tap("back");
    // Going back asks first. The partner must not be dropped before the child confirms it.
    EXPECT_EQ(far->story(), "");
    tap("alert-1");
    EXPECT_EQ(far->story(), "lost ");

    enterGames();
    wait(3000);
    service->onPinpongDraw("far");
    wait(9100);
    // Here the child has left the page it invited from. The late yes must not pull it out of the
    // gallery, so the link is closed instead.
    gotoScene(scene_info::gallery());
    far->signal("pingpong_draw_answer_yes,1536,2048");
    play("wait 2000ms\nexpect scene gallery");
    EXPECT_TRUE(far->story().ends_with("lost "));
}

TEST_F(Connect, AnEmptySheetIsLaidOutForTheHalfThatANewWindowLeaves) {
    const Viewport whole = Viewport::forWindow(1366, 720), half = Viewport::forWindow(683, 720);
    // An empty sheet can still take any shape and is laid out for the half window. One with a
    // stroke on it has to keep the shape of the whole window.
    for (const bool isEmpty : {true, false}) {
        start();
        detail::setWindowViewport(whole);
        openPage();
        if (!isEmpty) draw(500);
        detail::setWindowViewport(half);
        invite("far");
        far->story();
        const auto told = connect::readRequest(far->messages.back().data, "").request.value().sheet;
        detail::setWindowViewport(whole);  // somebody maximises it before the yes
        far->signal("dual_draw_answer_yes,1998,2048");
        wait(3000);
        // The size told in the request counts for both sides, not the one in the yes and not that
        // of the window as it is now.
        EXPECT_EQ(screen().size(), told);
        EXPECT_EQ(screen().RW, (isEmpty ? half : whole).visibleWidth);
        far->stroke(800);
        draw(600);
        far->story();
        // Only the own stroke goes out. The partner's stroke at 800 isn't sent back to it.
        EXPECT_EQ(strokeIdsIn(far->messages), std::vector{600});
        EXPECT_EQ(strokes(), isEmpty ? (std::vector{600, 800}) : (std::vector{500, 600, 800}));
    }
}

TEST_F(Connect, ADeviceThatIsGoneLeavesTheOthersInTheirPlaces) {
    const std::string tile = "device-" + other->id();
    service->onPinpongDraw();
    wait(500);
    const Vec2 place = findShown(tile)->worldPlace();
    EXPECT_LT(findShown("device-far")->worldPlace().x, place.x);
    far.reset();
    play("wait 100ms\nexpect no \"device-far\"");
    // The gap is left open, so a finger already on its way to a tile doesn't hit its neighbour.
    EXPECT_EQ(findShown(tile)->worldPlace(), place);
}

TEST_F(Connect, EachSideOfAGameGetsTheOtherRole) {
    enterGames();
    service->onTutorialDraw(std::nullopt);
    tap("alert-1");  // the student
    // Display devices are left out of the list when a partner for a game is wanted.
    play("wait 100ms\nexpect no \"device-tv\"");
    tap("device-far");
    far->signal("tutorial_draw_answer_yes,2304,1900");
    play("wait 1500ms\nexpect scene dual_draw");
    far->story();
    EXPECT_TRUE(game().info<RemoteDrawParams>().isStudent);
    EXPECT_EQ(game().info<RemoteDrawParams>().partnerScreen, (Vec2{2304, 1900}));
    // The request holds the role from the partner's point of view, so one side is told true and
    // the other false.
    EXPECT_FALSE(connect::readRequest(far->messages.back().data, "").request.value().game.isStudent);

    // Again and again with the same partner, over the same link.
    for (const int own : {1, 2}) {
        service->onCooperationDraw(*someGame().courseInfo, own, "far");
        far->signal("cooperation_draw_answer_yes,1536,2048");
        // Sent right after the yes, before the game exists. It has to be held back and then handed
        // over exactly once.
        far->signal("cooperation_draw_early");
        play("wait 1500ms\nexpect scene cooperation_draw");
        // No loss in between: the second round reuses the link of the first.
        EXPECT_EQ(far->story(), "request ");
        const RemoteDrawParams theirs =
            connect::readRequest(far->messages.back().data, "").request.value().game;
        // The two parts are numbered 1 and 2, so 3 - own gives the other one: 1 becomes 2, and 2
        // becomes 1.
        EXPECT_EQ(theirs.configIndex, 3 - own);
        EXPECT_EQ(theirs.courseInfo, game().info<RemoteDrawParams>().courseInfo);
        EXPECT_EQ(game().heard, "early");
        EXPECT_FALSE(app().config.canConnect);
    }
}

// Its finger lay on the arrow when the question came.
TEST_F(Connect, WhoLeavesTheCardStillAnswersThePartnerWhoWantsToPlayAgain) {
    for (const bool saysYes : {true, false}) {
        start();
        enterGames();
        const connect::SceneRequest again{.mode = Mode::cooperation, .game = someGame()};
        far->ask(again);
        tap("alert-2");
        wait(1500);
        app().config.canConnect = true;  // as on the card
        far->ask(again);
        wait(100);
        far->story();
        // Leaving the game would normally part the two. With a question from the same partner
        // still open, the link has to stay until it is answered.
        game().base->disconnectRemoteDevice();
        gotoScene(scene_info::home());
        wait(100);
        EXPECT_EQ(far->story(), "") << "it still waits";
        tap(saysYes ? "alert-2" : "alert-1");
        wait(1500);
        EXPECT_EQ(far->story(),
                  saysYes ? "cooperation_draw_answer_yes,1536,2048 " : "cooperation_draw_answer_no lost ");
        EXPECT_EQ(scenes().currentName(), saysYes ? "cooperation_draw" : "home");
    }
}

// --- A page and its TV

TEST_F(Connect, ATvGetsTheSnapshotAndEveryLaterStrokeOnce) {
    openPage();
    invite("far");
    far->signal("dual_draw_answer_yes");
    wait(50);
    draw(400);
    // Begun by the partner but not lifted. At the moment the TV is asked this stroke is only half
    // there, so it can't be part of the snapshot.
    far->stroke(500, "", false);
    tap("tv");
    play("expect no \"device-far\"");
    tap("device-tv");
    // These are drawn while the TV has not answered yet. They are kept and sent once it says yes.
    draw(600);
    far->stroke(700);
    wait(100);
    EXPECT_EQ(tv->story(), "request ");
    tv->signal("monitor_answer_yes,2304,2048");
    draw(800);
    far.reset();
    wait(100);
    tv->story();
    EXPECT_EQ(strokeIdsIn(tv->messages[0].bytes), std::vector{400});
    EXPECT_EQ(strokeIdsIn(tv->messages), (std::vector{500, 600, 700, 800}));
    // That one was under way, and comes whole.
    EXPECT_EQ(std::ranges::count(strokeIdsIn(tv->messages, TouchPhase::moved), 500), 8);
    // The stroke at 500 is the first to begin and the last to end: it is lifted only when the
    // partner is gone.
    EXPECT_EQ(strokeIdsIn(tv->messages, TouchPhase::ended), (std::vector{600, 700, 800, 500}));

    gotoScene(scene_info::home());
    wait(500);
    openPage();
    // The page asks the TV again by itself after coming back, with no tap on the list.
    EXPECT_EQ(tv->story(), "request ");
    tv->signal("monitor_answer_yes,2304,2048");
    tap("tv-on");
    EXPECT_EQ(tv->story(), "lost ");
}

TEST_F(Connect, ATvThatStaysSilentFreesItsButtonAndOneThatAsksItsChildIsWaitedFor) {
    openPage();
    connectTv();
    play("wait 9000ms\nexpect text \"连接失败\"");
    connectTv("far");
    // This signal says that somebody is being asked over there. It lifts the short limit that
    // ended the first attempt after 9 seconds.
    far->signal("monitor_on_slave_continue");
    play("wait 20000ms\nexpect \"alert\"");
    far->signal("monitor_answer_yes,1536,2048");
    play("wait 500ms\nexpect no \"alert\"\nexpect \"tv-on\"");
}

TEST_F(Connect, InAGameNoSignalOvertakesAStrokeAndTheTvAsksForItsSnapshot) {
    enterGames();
    far->ask({.mode = Mode::cooperation, .game = someGame()});
    tap("alert-2");
    wait(1500);
    connectTv();
    tv->signal("monitor_answer_yes,2304,2048");
    far->story();
    // Stroke and undo are sent in the same breath. If touches were gathered and sent later than
    // the signal, the undo would hit the stroke before this one.
    const auto drawAndUndo = [&](long finger) {
        for (const TouchPhase phase : {TouchPhase::began, TouchPhase::ended})
            game().base->sendTouch({.phase = phase, .id = {finger}}, {.place = {0, 1.0 * finger}});
        game().base->sendSignal("remote_undo");
        game().base->tv().send("canvas_undo");
        wait(100);
    };
    wait(100);
    drawAndUndo(1);
    EXPECT_EQ(far->story(), "touches cooperation_draw_remote_undo ");
    // The TV has said yes but hasn't asked for the snapshot, so neither the stroke nor the undo is
    // sent to it.
    EXPECT_EQ(tv->story(), "request ");
    tv->signal("cooperation_draw_monitor_sync");
    wait(50);
    far->stroke(500);
    wait(100);
    drawAndUndo(2);
    EXPECT_EQ(tv->story(),
              "monitor_cooperation_draw_bytes_data touches monitor_cooperation_draw_canvas_undo ");
    // The stroke at 1 is missing, as it was made before the TV asked. Everything after the
    // snapshot comes as touches.
    EXPECT_EQ(strokeIdsIn(tv->messages), (std::vector{500, 2}));
    // Entry 0 is the request and entry 1 the snapshot. The touches begin with the partner's
    // stroke, which the M sets apart from the own ones.
    EXPECT_TRUE(tv->messages.at(2).data.starts_with('M'));
}

// --- Being the TV

monitor::MirrorCanvas& mirrorCanvas(int number) {
    // The canvas must be on show, which takes a wait after the request.
    return *findShown("canvas-" + std::to_string(number)).as<monitor::MirrorCanvas>();
}

TEST_F(Connect, APadIsAskedBeforeItBecomesATvAndHasAWayHome) {
    far->ask({.mode = Mode::monitor});
    tap("alert-2");
    play("wait 1500ms\nexpect scene monitor");
    // The screen already belongs to this device, so asking again needs no second permission.
    // Another device, as below, does need it.
    far->ask({.mode = Mode::monitor});
    play("wait 100ms\nexpect no \"alert\"\nwait 1500ms\nexpect scene monitor");
    other->ask({.mode = Mode::monitor});
    tap("alert-1");
    far->story();
    play("key back\nexpect text \"确定要退出应用吗\"");
    tap("alert-1");
    tap("drop");
    wait(500);
    tap("back");
    play("wait 1500ms\nexpect scene home");
    EXPECT_EQ(far->story(), "lost ");
}

TEST_F(Connect, ABigScreenPlaysNoGamesAndStaysFreeForDrawings) {
    start({.monitor = true, .link = Reach::machine});
    for (const Mode mode : {Mode::drawTogether, Mode::pingpong}) {
        other->ask({.mode = mode, .game = someGame()});
        play("wait 100ms\nexpect no \"alert\"");
        // Refused without asking, as there is nobody at a big screen to answer. A request to be
        // its TV is taken without a question too.
        EXPECT_EQ(other->story(), signalOf(mode, "answer_no lost "));
    }
    far->ask({.mode = Mode::monitor});
    play("wait 1500ms\nexpect scene monitor");
}

TEST_F(Connect, ABigScreenFitsEachDrawingIntoItsHalfAndGoesToWhoAsksLast) {
    for (const bool isLandscape : {true, false}) {
        start({.width = isLandscape ? 1920 : 1080,
               .height = isLandscape ? 1080 : 1920,
               .monitor = true,
               .link = Reach::machine});
        other->ask({.mode = Mode::monitor});
        wait(1500);
        far->ask({.mode = Mode::monitor, .monitor = {.sceneName = Mode::vs, .screenWH = {3640, 2048}}});
        play("wait 2500ms\nexpect no \"drop\"");
        // The newest request wins, and the device shown before loses its link.
        EXPECT_TRUE(other->story().ends_with("lost "));
        EXPECT_TRUE(far->story().ends_with("vs_draw_monitor_sync "));
        const Bounds first = mirrorCanvas(1).contentBounds(), second = mirrorCanvas(2).contentBounds();
        // In landscape the canvases lie side by side and in portrait one above the other. They may
        // touch but not overlap, apart from rounding.
        EXPECT_LE(isLandscape ? first.xMax - second.xMin : first.yMax - second.yMin, 0.01);
        EXPECT_NEAR(first.width(), isLandscape ? screen().RW / 2 : 1536, 1);
        // The shape of the sender's screen is kept: 3640 / 2048 is about 1.78, so a width of 1536
        // goes with a height of 864.
        EXPECT_NEAR(first.width() / first.height(), 3640 / 2048.0, 0.001);

        far->send("near", {Command::bytes, "monitor_vs_draw_bytes_data",
                           *packMonitorBytesData({"", streamOfLine({-300, 500}, {100, 500})})});
        far->stroke(100);
        far->stroke(200, "M");
        far->signal("monitor_vs_draw_other_canvas_undo");
        wait(50);
        // A live height of 100 is found at 1124, as half of the 2048 units is added. The heights
        // of a snapshot are taken as they are: the line at 500 stays at 500.
        EXPECT_EQ(mirrorCanvas(1).getRecordBound().value().yMin, 1024 + 100);
        // The stroke with the M went to the second canvas and was undone there, so only the line
        // from the snapshot is left.
        EXPECT_EQ(mirrorCanvas(2).getRecordBound(), (Bounds{-300, 500, 100, 500}));
        mirrorCanvas(2).record();
        // The line was packed with the red pen, yet the partner's side shows it in black.
        EXPECT_EQ(mirrorCanvas(2).getRecordData().at(0).at(0).brush.color, (Colour{0, 0, 0, 1}));
    }
}

// --- The reach

TEST_F(Connect, TheCommandLineGoesBeforeTheSettingsAndThoseBeforeTheSwitch) {
    const struct {
        Options options;
        const char* setting;
        Reach reach;
        bool offersDualDraw;
    } cases[] = {
        {{.headless = true}, "", Reach::off, false},   {{}, "", Reach::machine, false},
        {{.monitor = true}, "", Reach::network, true}, {{.monitor = true}, "machine", Reach::machine, true},
        {{.monitor = true}, "of", Reach::off, false},  {{.link = Reach::off}, "network", Reach::off, false},
    };
    // A text that can't be read, such as "of", turns the link off instead of falling back to the
    // wider default. Whether drawing together is offered doesn't follow from the reach alone:
    // "machine" stands in the table with both answers.
    for (const auto& each : cases) {
        app().settings.link = each.setting;
        chooseReach(each.options);
        EXPECT_EQ(reachChoice().reach, each.reach) << each.setting;
        EXPECT_EQ(reachChoice().offersDualDraw(), each.offersDualDraw) << each.setting;
    }
}

TEST_F(Connect, OnlyAGrownUpTurnsTheNetworkOnAndItIsRemembered) {
    chooseReach({});
    service->onPinpongDraw();
    tap("network");
    // The tap only brings up the sum. The reach changes after it has been solved.
    EXPECT_EQ(reachChoice().reach, Reach::machine);
    const auto number = [](const char* name) { return std::stoi(findShown(name).as<Text>()->text()); };
    // The product is typed digit by digit: 7 times 8 would be a tap on 5 and one on 6.
    for (const char digit : std::to_string(number("num1") * number("num2")))
        tap(std::string("calculater/") + digit);
    wait(500);
    EXPECT_EQ(static_cast<MemoryLink*>(bridge().link())->reach(), Reach::network);
    start({});
    EXPECT_EQ(reachChoice().reach, Reach::network);
    EXPECT_TRUE(app().pf.isHarmonyOS);
    service->onPinpongDraw();
    // Turning it off needs no sum.
    tap("network");
    EXPECT_EQ(reachChoice().reach, Reach::machine);
    tap("close");
    play("expect no \"devices\"");
    chooseReach({});
    EXPECT_EQ(reachChoice().reach, Reach::machine) << "off is remembered too";
}

TEST_F(Connect, NoListHasASwitchThatWouldCutOffWhoIsPlayedWith) {
    chooseReach({});
    openPage();
    // Closes the list again after looking, so that the next button can be tapped.
    const auto hasSwitch = [this](const char* button) {
        tap(button);
        const bool isShown = findShown("network") != nullptr;
        tap("close");
        return isShown;
    };
    EXPECT_TRUE(hasSwitch("link-on"));
    EXPECT_TRUE(hasSwitch("tv"));
    connectTv();
    tv->signal("monitor_answer_yes,2304,2048");
    wait(100);
    // The switch changes the reach of the whole link, so it is left out of both lists as soon as
    // either a TV or a partner is connected.
    EXPECT_FALSE(hasSwitch("link-on")) << "beside a big screen";
    tap("tv-on");
    invite("far");
    far->signal("dual_draw_answer_yes");
    wait(100);
    EXPECT_FALSE(hasSwitch("tv")) << "beside a partner";
}

// --- Damaged messages. Others come with --gtest_shuffle --gtest_repeat=100.

TEST_F(Connect, NoDamagedMessageBreaksAReader) {
    // The seed comes from the test framework, so a failing round can be repeated with the same
    // seed.
    Random random(testing::UnitTest::GetInstance()->random_seed());
    const std::string hello = encodeGreeting({Greeting::Kind::hello, "all", {"far"}, 4000});
    const std::string touch =
        encodeTouch({TouchPhase::began, {.text = "1-a"}, {300, 300}, BrushLook{"brush04", 20}, 2});
    const std::string stream = streamOfLine({400, 500}, {500, 500});
    const RemoteDrawParams game = someGame();
    start({.monitor = true, .link = Reach::machine});
    far->ask({.mode = Mode::monitor, .monitor = {.sceneName = Mode::vs, .screenWH = {400, 400}}});
    wait(1500);
    // The remainder goes through six modes in turn, so each gets damaged more than 160 times.
    for (int round = 0; round < 1000; ++round) {
        const std::string request =
            connect::encodeRequest({static_cast<Mode>(round % 6), "far", false, game});
        if (const auto read = connect::readRequest(damaged(request, random), "").request) read->screen();
        // Damage may leave a greeting that can still be read. Then it must survive being written
        // and read again unchanged.
        if (const auto greeting = readGreeting(damaged(hello, random))) {
            EXPECT_EQ(readGreeting(encodeGreeting(*greeting)), greeting);
        }
        connect::readYes(damaged(connect::yesEvent({1536, 2048}), random));

        FrameReader frames;
        const std::string bytes = damaged(encodeFrame({Command::greeting, hello}) +
                                              encodeFrame({Command::touches, "M" + touch + ";" + touch}) +
                                              encodeFrame({Command::bytes, "monitor_vs_draw_bytes_data",
                                                           *packMonitorBytesData({stream, stream})}),
                                          random);
        // Fed in pieces of 37 bytes, so frames get cut at odd places: 100 bytes arrive as 37, 37
        // and 26. What can still be read goes on to the TV page.
        for (std::size_t at = 0; at < bytes.size(); at += 37) {
            frames.feed(std::string_view(bytes).substr(at, 37));
            while (const std::optional<LinkMessage> message = frames.next()) far->send("near", *message);
        }
        engine->tick();
    }
    play("expect scene monitor");
}

}  // namespace
}  // namespace ruxi
