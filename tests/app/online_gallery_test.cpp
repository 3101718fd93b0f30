#include <filesystem>
#include <fstream>

#include "app/drawings/document_writer.h"
#include "app/scenes.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "lib/scenes/scene_helper.h"
#include "server/served_app.h"
#include "strokes/records/draw_data_pack.h"
#include "strokes/records/drawing_info.h"
#include "test_run.h"

namespace ruxi {

namespace {

using stand_in::Fault;

struct OnlineGalleryTest : ServedApp {
    void enterOwnScenes() override { enterScenes(); }

    void playFile(const char* name) {
        std::ifstream lines(sourceFile("tests/app") / name);
        ASSERT_EQ(Play(*engine).run(lines), 0);
    }

    static std::string picture(int width) {
        return *encodePng({width, 8, std::vector<unsigned char>(32 * width, 255)});
    }
    static stand_in::Files drawing() {
        return {{"data.json", encodeJson(toJson(DrawingDocument{.fromTpl = "cat"}))},
                {"draw.pack", "\x02"},
                {"check.sign", "as served"},
                {"1.png", picture(8)},
                {"thumb.png", picture(8)}};
    }

    // One drawing is shared and one is the child's own; the gallery shows the first.
    void openGallery() {
        if (server.received().empty()) server.share(drawing());
        start({.scene = "home"});
        Document own{.entry = SavedDrawing::makeNew("tutorial_draw")};
        for (const auto& [name, bytes] : drawing()) own.files.push_back({name, bytes});
        if (SavedDrawings().all().empty()) writeDocument(std::move(own), [](bool) {});
        play("tap \"share\"\nwait for \"drawing 1/video\"\nwait 500ms");
    }
    void act(const std::string& action) {
        if (action == "upload") play("tap \"mine\"\nwait 100ms");
        play("tap \"drawing 1\"\nwait 300ms\ntap \"" + action + "\"");
    }
    static bool isUnchanged() {
        const SavedDrawings drawings;
        return drawings.all().size() == 1 && !drawings.all()[0].uploaded && listFolder("data")->size() == 1;
    }
    // One popup says it; below it all is as before.
    void expectFailure(const std::string& words, bool isSilent = false) {
        if (isSilent) {
            linger();
            engine->advance(31'000);
        }
        play("wait for \"network_fail_tips\"");
        EXPECT_TRUE(isTextShown(words)) << treeText(*findShown("network_fail_tips").as<Group>());
        linger();
        play("wait 500ms\ntap \"ui7-icon-x\"");
        play("wait for no \"spinner\"\nexpect no \"network_fail_tips\"\nexpect no \"card\"");
        EXPECT_TRUE(findTouchable(scenes().currentName() == "home" ? "share" : "back"));
        EXPECT_TRUE(isUnchanged());
    }
};

TEST_F(OnlineGalleryTest, ADrawingGoesFromOneHomeToAnother) {
    start({.scene = "", .settings = ""});
    playFile("online_gallery_upload_test.play");
    ASSERT_EQ(SavedDrawings().all().size(), 1u);
    const SavedDrawing sent = SavedDrawings().all()[0];
    const std::string strokes = readFile(sent.dataDir + "draw.pack").value();
    const stand_in::Fields headers = server.received("upload_data").at(0).headers;
    EXPECT_EQ(headers.at("filename"), sent.name() + ".zip");
    EXPECT_FALSE(headers.contains("x-ruxi-from_tpl"));
    EXPECT_FALSE(fileExists(sent.name() + ".zip", Folder::temporary));

    start({.scene = "", .settings = "", .home = "second"});
    playFile("online_gallery_download_test.play");
    const std::string drawnOn = readFile(SavedDrawings().all().at(0).dataDir + "draw.pack").value();
    EXPECT_TRUE(drawnOn.starts_with(strokes) && drawnOn.size() > strokes.size());
}

TEST_F(OnlineGalleryTest, ADownloadHoldsWhatWasServedAndIsListedOnce) {
    openGallery();
    act("download");
    play("wait for \"ticked\"");
    const SavedDrawing taken = SavedDrawings().findById("1").value();
    EXPECT_TRUE(taken.uploaded);
    EXPECT_EQ(taken.type, "tutorial_draw");
    EXPECT_EQ(listFolder(taken.folder()),
              (std::vector<std::string>{"1.png", "check.sign", "data.json", "draw.pack", "thumb.png"}));
    EXPECT_EQ(readFile(taken.dataDir + "check.sign"), "as served");
    EXPECT_EQ(loadDrawing(taken.dataDir + "data.json")->fromTpl, "dw_1");

    // The server lists one drawing twice.
    const std::string item = R"({"id":"a&b","tb":"1/thumb.png"})";
    server.misbehave("best", {.body = R"({"thumb_url":")" + server.address() + R"(app/","items":[)" + item +
                                      "," + item + "]}"});
    server.misbehave("json_file", {.body = drawing()["data.json"]});
    play("wait 500ms\ntap \"best\"\nwait for \"drawing 2/video\"");
    for (const std::string cell : {"drawing 1", "drawing 2"})
        play("tap \"" + cell + "\"\nwait 300ms\ntap \"download\"\nwait for \"" + cell +
             "/ticked\"\nwait 500ms");
    EXPECT_EQ(server.received("json_file").back().fields.at("id"), "a&b");
    EXPECT_EQ(SavedDrawings().all().size(), 3u);
    EXPECT_EQ(listFolder("data")->size(), 3u);
}

TEST_F(OnlineGalleryTest, AMorphIsNotOfferedForUpload) {
    openGallery();
    writeDocument({SavedDrawing::makeNew(),
                   {{"data.json", R"({"name": "animal", "combination": "view,eye,mouth"})"},
                    {"thumb.png", picture(8)}}},
                  [](bool isSafe) { EXPECT_TRUE(isSafe); });
    finishFileWork();
    play("tap \"mine\"\nwait 500ms\nexpect \"drawing 1\"\nexpect no \"drawing 2\"");
}

TEST_F(OnlineGalleryTest, EveryBadServerEndsInOneMessageAndAScreenThatWorks) {
    stand_in::Server other(testing::TempDir() + "other");
    const struct {
        Fault fault;
        const char *atShare, *inGallery, *atChallenge;
    } servers[] = {
        {{.kind = Fault::Kind::silent}, "no answer in time"},
        {{.kind = Fault::Kind::brokenOff}, "broken off"},
        {{.kind = Fault::Kind::endless}, "answer too long"},
        {{.status = 404, .body = "Not found"}, "Error: Not found"},
        {{.headers = {{"x-ruxi-code", "-7"}}}, "Error: -7"},
        {{.contentType = "text/html", .body = "<h1>Log in</h1>"}, "Error: 999", "not valid", "Error: 999"},
        {{.contentType = "text/plain"}, "Error: 999", "not valid", "Error: 999"},
        {{.status = 302, .headers = {{"Location", other.address() + "api/ruxi_kantor_v1/test"}}},
         "Error: -1",
         "Error: -1",
         "unsafe address"},
    };
    for (const auto& [fault, atShare, inGallery, atChallenge] : servers) {
        SCOPED_TRACE(atShare);
        const bool isSilent = fault.kind == Fault::Kind::silent;
        server.behave();
        openGallery();
        for (const auto& [path, action] :
             {std::pair("draw.pack", "download"), {"json_file", "download"}, {"rcode", "upload"}}) {
            SCOPED_TRACE(path);
            server.misbehave(path, fault);
            act(action);
            const char* const words = action == std::string("upload") ? atChallenge : inGallery;
            expectFailure(words ? words : atShare, isSilent);
        }
        EXPECT_FALSE(fileExists("1/draw.pack", Folder::temporary)) << "nonsense leaves the cache";
        server.misbehave("api", fault);
        play("tap \"best\"");
        expectFailure(inGallery ? inGallery : atShare, isSilent);
        play("tap \"back\"\nwait 2000ms\ntap \"share\"");
        expectFailure(atShare, isSilent);
    }
    EXPECT_TRUE(server.received("upload_data").empty());
    for (const stand_in::Received& request : other.received())
        EXPECT_FALSE(request.headers.contains("x-ruxi-key"));
}

TEST_F(OnlineGalleryTest, WhatAListOrAFileSaysIsChecked) {
    openGallery();
    server.misbehave("/1.png", {.body = picture(4097)});
    act("download");
    expectFailure("not valid");

    server.behave();
    server.misbehave("json_file", {.body = R"({"error":"no such drawing"})"});
    act("download");
    expectFailure("not valid");

    server.behave();
    server.misbehave("/course.json", {.body = "[" + std::string(1 << 20, ' ') + "]"});
    act("download");
    expectFailure("too long");

    server.misbehave("best", {.body = R"({"thumb_url":")" + server.address() +
                                      R"(app/","items":[{"id":1,"tb":"../x/thumb.png"}]})"});
    play("tap \"best\"");
    expectFailure("not valid");
    EXPECT_TRUE(server.received("x/").empty());

    server.stop();
    play("tap \"newest\"");
    expectFailure("no connection");
}

TEST_F(OnlineGalleryTest, AnUploadThatTheServerDidNotTakeIsNotTicked) {
    stand_in::Server other(testing::TempDir() + "other");
    other.misbehave("", {.body = "{}"});
    openGallery();
    const std::pair<Fault, const char*> faults[] = {
        {{.status = 304}, "Error: 304"},
        {{.status = 302}, "Error: 302"},
        {{.status = 302, .headers = {{"Location", other.address()}}}, "unsafe address"},
    };
    for (const auto& [fault, words] : faults) {
        server.behave();
        server.misbehave("upload_data", fault);
        act("upload");
        expectFailure(words);
    }
    server.misbehave("upload_data", {.status = 303, .headers = {{"Location", "/taken"}}});
    server.misbehave("taken", {.body = "{}"});
    act("upload");
    play("wait for \"drawing 1/ticked\"");
    EXPECT_TRUE(SavedDrawings().all()[0].uploaded);
}

// Opened, each of these would keep a child from its tablet for minutes.
TEST_F(OnlineGalleryTest, ADrawingThatNobodyCouldHaveMadeIsRefused) {
    const Ref<DrawDataPacker> packer = packStream();
    packer->packBrush({"brush_test01", 255}, 1, 1);
    for (int i = 0; i < 20'000; ++i) packer->packPointWithId({i % 2 * 1500.0, 1000}, 1);
    packer->packFingerEnd(1);
    const std::string giantStrokes = packer->stream();
    RecordList giantLesson{{{.points = std::vector<StrokePoint>(5000), .brush = {"brush_test04", 2000}}}};
    for (int i = 0; i < 5000; i += 2) giantLesson[0][0].points[i].x = 1500;
    DrawingInfo many, large, elsewhere{.drawFile = "check.sign"};
    many.attachments.assign(1000, {.filename = "assets/images/scene/draw/export/pasters/sun.png"});
    large.photos = {
        {.filename = "assets/images/scene/draw/export/pasters/sun.png", .transform = {.scale = {-100, 100}}}};
    const auto document = [](const DrawingInfo& info) { return encodeJson(toJson(DrawingDocument{info})); };
    const std::pair<const char*, std::string> files[] = {
        {"draw.pack", giantStrokes},
        {"json_file", document(many)},
        {"json_file", document(large)},
        {"json_file", document(elsewhere)},
        {"/course.json",
         encodeJson({{"info", {{"data", {toJson(giantLesson), Json::array()}}, {"photoList", {}}}}})},
    };
    openGallery();
    for (const auto& [path, body] : files) {
        SCOPED_TRACE(body.substr(0, 300));
        server.behave();
        server.misbehave(path, {.body = body});
        act("download");
        expectFailure("not valid");
    }
    server.behave();
    server.misbehave("draw.pack", {.body = giantStrokes});
    play("tap \"drawing 1/video\"");
    linger();
    play("wait 1000ms\nexpect no \"ui7-icon-x\"");
}

TEST_F(OnlineGalleryTest, ADownloadThatCannotBeListedLeavesNoFolder) {
    openGallery();
    const std::string list = fullPath("saved.data_c").value();
    std::filesystem::create_directories(list + "@tmp/in the way");
    act("download");
    play(
        "wait for \"alert\"\nwait 600ms\ntap \"alert-1\"\nwait 500ms\nexpect no \"card\"\nexpect no "
        "\"ticked\"");
    EXPECT_TRUE(isUnchanged());
}

TEST_F(OnlineGalleryTest, AnAnswerAfterLeavingShowsNothingButAnUploadIsStillMarked) {
    const std::pair<const char*, const char*> moments[] = {{"v1/best", ""},
                                                           {"json_file", "download"},
                                                           {"check.sign", "download"},
                                                           {"rcode", "upload"},
                                                           {"upload_data", "upload"}};
    for (const auto& [path, action] : moments) {
        SCOPED_TRACE(path);
        openGallery();
        const std::size_t before = server.received(path).size();
        server.misbehave(path, {.kind = Fault::Kind::silent});
        *action ? act(action) : play("tap \"best\"");
        ASSERT_TRUE(awaits(path, before + 1));
        // A card covers the tabs and the way back; a finger that held one before still counts.
        *action ? void(gotoScene(scene_info::home())) : play("tap \"downloaded\"");
        server.behave();
        const bool isTaken = path == std::string("upload_data");
        EXPECT_TRUE(tickUntil(*engine, [&] { return SavedDrawings().all()[0].uploaded == isTaken; }));
        linger();
        play("expect no \"spinner\"\nexpect no \"network_fail_tips\"\nexpect no \"drawing 1\"");
        EXPECT_EQ(isUnchanged(), !isTaken);
    }
}

TEST_F(OnlineGalleryTest, WithoutAServerTheShareButtonSaysSo) {
    start({.scene = "home", .hasServer = false});
    play(
        "expect no \"complaint\"\ntap \"share\"\nexpect text \"not set up here\"\ntap \"ui7-icon-x\"\ntap "
        "\"share\"");
}

TEST_F(OnlineGalleryTest, AComplaintIsKeptUntilTheServerHasIt) {
    const Run run{.scene = "home", .settings = R"("store":"huawei")"};
    const std::string open = "tap \"complaint\"\nwait 300ms\n",
                      submit = "tap \"submit\"\nwait for \"alert\"\nwait 600ms\n";
    start(run);
    play("tap \"accept\"\nwait 1000ms\n" + open + submit + "expect text \"can not be blank\"\nkey back");
    play("tap \"field1\"\ntype \"More snails & 蜗牛\"\ntap \"close\"\nwait 300ms\nexpect no \"feedback\"");
    server.misbehave("v1/rate", {.kind = Fault::Kind::brokenOff});
    play(open + submit + "expect text \"Submit failed\"\ntap \"alert-1\"");

    server.behave();
    start(run);
    play(open + "expect text \"More snails\"\n" + submit +
         "expect text \"We have received\"\ntap \"alert-1\"\nwait 300ms");
    EXPECT_EQ(server.received("v1/rate").back().fields.at("content"), "More snails & 蜗牛");
    play("expect no \"feedback\"\n" + open);
    EXPECT_FALSE(isTextShown("More snails"));
}

}  // namespace

}  // namespace ruxi
