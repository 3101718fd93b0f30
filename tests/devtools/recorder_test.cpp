#include <fstream>

#include "app/scenes.h"
#include "devtools/recorder/course_document.h"
#include "devtools/recorder/custom_page.h"
#include "devtools/recorder/saved_data_manager.h"
#include "devtools/scenes.h"
#include "engine/display/capture.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/assets/course_info.h"
#include "lib/config/app.h"
#include "lib/storage/data_manager.h"
#include "server/served_app.h"
#include "test_run.h"

namespace ruxi::recorder {

namespace {

Json parsed(const char* text) {
    // The value is taken without a check, so the text has to be valid JSON.
    return *decodeJson(text).value;
}

TEST(CourseDocument, PositionsFollowTheRecordsThatAreLeft) {
    Json document = parsed(R"({"more": 7, "info": {
        "data": [[[], [{"p": [1,1,2,2,3,3]}], [{"p": [1,1]}, {"p": [1,1,2,2,3,3,4,4], "x": 1}]],
                 [[{"p": [1,1,2,2,3,3,4,4]}]]],
        "partsData": [{"boneName": "a", "outline": [3, 9, 0, "x"]}, {"boneName": "b", "outline": [1, 2]}]}})");
    const Course course = *readCourse(document);
    // Positions in the JSON count from 1, those in a Course from 0, and reading leaves out empty
    // groups. Part a's 3 names the third group, which becomes index 1 once the empty first one is
    // gone; 9, 0 and "x" name no group and are dropped. Part b's 1 was the empty group, and its 2
    // becomes index 0.
    EXPECT_EQ(course.partsData[0].records[outlineLayer], std::vector{1});
    EXPECT_EQ(course.partsData[1].records[outlineLayer], std::vector{0});

    // Cleaning also drops records with too few points: six numbers go, eight stay. Of the first
    // layer only the third group is left, with one record, so a's 3 is written back as 1 and b's
    // outline ends up empty. Other members, such as "more" and "x", are kept.
    EXPECT_TRUE(cleanCourse(document));
    EXPECT_EQ(document, parsed(R"({"more": 7, "info": {
        "data": [[[{"p": [1,1,2,2,3,3,4,4], "x": 1}]], [[{"p": [1,1,2,2,3,3,4,4]}]]],
        "partsData": [{"boneName": "a", "outline": [1], "color": []},
                      {"boneName": "b", "outline": [], "color": []}]}})"));
    // The answer tells whether anything changed, so a second pass over the same document gives
    // false.
    EXPECT_FALSE(cleanCourse(document));
    for (const char* rubbish : {"3", "[]", R"({"info": {"data": [[]]}})", R"({"info": {"data": [1, 2]}})"})
        EXPECT_FALSE(readCourse(parsed(rubbish))) << rubbish;
}

struct RecorderTest : ServedApp {
    void enterOwnScenes() override {
        enterScenes();
        devtools::enterDeveloperScenes();
    }
    void open(const std::string& scene, const std::string& home) {
        // The settings are JSON members without the outer braces. `unasked` supplies the first of
        // them, hence the leading comma.
        start({.scene = scene,
               .settings =
                   std::string(unasked) + R"(,"testMode":true,"courseServer":")" + server.address() + '"',
               .home = home});
    }
    static std::string role() { return courseInfo(app().config.age_suffix).front().name; }
    // Empty while no course is saved for this picture; `savedInfo` and `savedFiles` may be called
    // only once there is one.
    static std::optional<SavedItem> saved() {
        return SavedDataManager(role()).getTargetItemInfo("origin.psd");
    }
    static Json savedInfo() { return (*Data.loadJson(saved()->dataPath()))["info"]; }
    static std::vector<std::string> savedFiles() {
        const SavedItem item = saved().value();
        return {readFile(item.dataPath()).value(), readFile(item.thumbPath()).value(),
                readFile(item.bodyPath()).value()};
    }
    // Saves a course without recording one. The shade colours both one-pixel pictures, so courses
    // of different shades differ in their bytes. The files are written before the item is entered
    // in the list.
    static void addCourse(unsigned char shade) {
        SavedDataManager manager(role());
        const SavedItem item = manager.createSavedItem();
        makeFolder(item.dir);
        writeFile(item.dataPath(), R"({"info": {"data": [[], []]}})");
        for (const std::string& path : {item.thumbPath(), item.bodyPath()})
            writeFile(path, *encodePng({1, 1, {shade, 0, 0, 255}}));
        ASSERT_TRUE(manager.add(item.id, "origin.psd"));
    }
    void finish() {
        play("tap \"next\"\nwait 1000ms\ntap \"finish\"\nwait 900ms\ntap \"alert-1\"\nwait 2000ms");
    }
    void download() { play("tap \"download\"\nwait 900ms\ntap \"alert-2\"\nwait for scene items"); }
    void shot(const std::string& name) {
        // Without RUXI_SHOTS this does nothing, so the tests can call it anywhere.
        if (const char* folder = std::getenv("RUXI_SHOTS"))
            play("shot " + std::string(folder) + "/" + name + ".png");
    }
};

TEST_F(RecorderTest, RecordsReplaysEditsAndCleansACourse) {
    open("home", "recording");
    std::ifstream lines(sourceFile("tests/devtools/recorder.play"));
    ASSERT_EQ(Play(*engine).run(lines), 0);
    const auto bones = findShown("bones").as<Group>()->children();
    // Bone 0 is left to the play file. Each further bone gets a stroke on a line of its own: bone
    // 1 at y 940, bone 2 at 980.
    for (std::size_t i = 1; i < bones.size(); ++i) {
        if (i == 2) shot("new");
        const std::string y = std::to_string(900 + 40 * i);
        play("tap \"bones/" + bones[i]->name + "\"\ndrag 500," + y + " 900," + y + " over 200ms");
    }
    // `next` may not show before the step is ended, and `finish` then begins by tapping it.
    play("expect no \"next\"\ntap \"step_end\"");
    finish();
    play("expect scene select\nexpect \"thumb\"");
    shot("select");
    const SavedItem first = *saved();
    const Json info = savedInfo();
    ASSERT_EQ(info["partsData"].size(), bones.size());
    EXPECT_EQ(info["partsData"][0]["outline"], Json::array({1}));
    EXPECT_EQ(info["partsData"][1]["color"], Json::array({2}));
    EXPECT_EQ(info["data"][0].size(), 1u);
    // Two records here; cleaning, further down, brings this group to one.
    EXPECT_EQ(info["data"][0][0].size(), 2u);
    EXPECT_EQ(decodePicture(*readFile(first.thumbPath()))->width, 896);

    play("tap \"video\"\nwait 2000ms\nexpect \"next_step\"\ntap \"ui7-icon-x\"\nwait 800ms");
    play("tap \"origin.psd\"\nwait for scene new\nwait 1000ms");
    finish();
    // Opening a saved course and finishing it unchanged must give back the same positions.
    EXPECT_EQ(savedInfo()["partsData"], info["partsData"]);
    // The count is taken after one full round of editing, so that what the first round makes for
    // good is not mistaken for a leak in the second.
    const int objects = RefCounted::liveObjects();
    play("tap \"origin.psd\"\nwait for scene new\nwait 1000ms");
    finish();
    EXPECT_LE(RefCounted::liveObjects(), objects);

    play("tap \"clean\"\nwait 900ms\ntap \"alert-2\"\nwait 1500ms");
    // A new start on the same home makes sure that the cleaned course was really stored. It lies
    // in another folder than the first one, which has to be gone.
    open("select", "recording");
    EXPECT_EQ(savedInfo()["data"][0][0].size(), 1u);
    EXPECT_FALSE(fileExists(first.dir));
}

TEST_F(RecorderTest, EachBrushGetsItsOwnSizeBack) {
    open("new", "sizes");
    // The reference is taken once and read after each switch, so it shows the size of whichever
    // brush is chosen at that moment.
    const BaseBrush& brush = *findShown("page").as<CustomPage>()->canvasLayer().brush();
    const auto change = [this](const std::string& from, const std::string& to) {
        play("tap \"" + from + "\"\nwait 800ms\ntap \"" + to + "\"\nwait 600ms");
    };
    const double thin = brush.getSize();
    change("brush2", "brush0");
    const double narrow = brush.getSize();
    play("drag 600,1796 1040,1796 over 200ms");
    const double broad = brush.getSize();
    EXPECT_GT(broad, narrow);
    change("brush0", "brush2");
    EXPECT_EQ(brush.getSize(), thin);
    change("brush2", "brush0");
    EXPECT_EQ(brush.getSize(), broad);
}

TEST_F(RecorderTest, TheToolsLeaveTheScreenAndComeBack) {
    open("new", "hiding");
    const Ref<CustomPage> page = findShown("page").as<CustomPage>();
    const Ref<DisplayObject> eraser = findShown("eraser");
    const double place = eraser->contentBounds().yMin;
    page->hide();
    play("wait 500ms");
    // y grows downwards, so the hidden tools have to begin at or below the lower edge of the
    // canvas.
    EXPECT_GE(eraser->contentBounds().yMin, page->canvasLayer().getBounds().yMax);
    page->show(200);
    play("wait 700ms");
    EXPECT_EQ(eraser->contentBounds().yMin, place);
}

TEST_F(RecorderTest, AFolderIsUploadedUnderItsOwnName) {
    open("blank", "folder");
    makeFolder("out/animal_7/deep");
    for (const char* file : {"out/animal_7/a.txt", "out/animal_7/deep/b.txt"}) writeFile(file, "x");
    // The type and the id come from the last folder of the path: out/animal_7 gives "animal" and
    // "animal_7". Files in deeper folders are sent too, and each keeps its whole path as its
    // filename.
    upload_helper::upload("out/animal_7", {});
    ASSERT_TRUE(awaits("upload_file", 2));
    // Proving that a request does not come takes some extra time after those that do.
    linger();
    for (const stand_in::Received& request : server.received("upload_file")) {
        EXPECT_EQ(request.headers.at("type"), "animal");
        EXPECT_EQ(request.headers.at("id"), "animal_7");
        EXPECT_TRUE(request.headers.at("filename").starts_with("out/animal_7/"));
    }
    EXPECT_TRUE(server.received("clear_pool").empty());
}

TEST_F(RecorderTest, AFailedSaveKeepsThePage) {
    open("new", "full");
    // A plain file where the folder should be makes the save fail. Once it is deleted, the same
    // page must be able to finish without recording anything again.
    writeFile(role() + "_data", "a file where the folder belongs");
    for (const Ref<DisplayObject>& bone : findShown("bones").as<Group>()->children())
        play("tap \"bones/" + bone->name + "\"\ntap 700,900\ntap \"step_end\"");
    finish();
    play("expect text \"Not enough storage.\"\nexpect scene new");
    deleteFile(role() + "_data");
    play("tap \"alert-1\"\nwait 500ms\ntap \"finish\"\nwait 900ms\ntap \"alert-1\"\nwait for scene select");
    EXPECT_TRUE(saved());
}

TEST_F(RecorderTest, AnUploadArrivesInAnotherHomeAndOutlivesAnEditThere) {
    open("select", "sender");
    addCourse(1);
    const std::vector<std::string> files = savedFiles();
    play("tap \"upload\"");
    // `clear_pool` is awaited first, so that all uploads have been received before their headers
    // are looked at.
    ASSERT_TRUE(awaits("clear_pool"));
    for (const stand_in::Received& request : server.received("upload_file")) {
        EXPECT_TRUE(request.headers.at("filename").starts_with("origin_psd/"));
        EXPECT_FALSE(request.headers.contains("x-ruxi-key"));
    }

    open("select", "receiver");
    download();
    // The receiver now has a course of its own for the same picture, with another shade. After the
    // second download all three files must again hold the sender's bytes.
    addCourse(2);
    play("wait 1000ms\ntap \"record\"\nwait for scene select\nwait 1000ms");
    download();
    open("select", "receiver");
    EXPECT_EQ(savedFiles(), files);
}

TEST_F(RecorderTest, ABadServerCostsNoCourseAndGetsNoPoolCleared) {
    open("select", "careful");
    addCourse(1);
    const std::vector<std::string> files = savedFiles();
    server.misbehave("upload_file", {.status = 500});
    play("tap \"upload\"\nwait for \"upload\"");
    // A course has three files: data, thumb and body. All three uploads are answered with an
    // error, and then the pool must not be cleared.
    ASSERT_TRUE(awaits("upload_file", 3));
    linger();
    EXPECT_TRUE(server.received("clear_pool").empty());

    // The faults are applied in turn to one server and one home. Stopping the server comes last,
    // as nothing can answer after it.
    const std::function<void()> faults[] = {[] {},  // it has nothing, and answers 404
                                            [this] { server.misbehave("download", {.body = "<html>"}); },
                                            [this] { server.stop(); }};
    for (const auto& fault : faults) {
        fault();
        download();
        open("select", "careful");
        EXPECT_EQ(savedFiles(), files);
    }
}

TEST_F(RecorderTest, NamesThatLeaveTheFolderAreRefused) {
    open("blank", "names");
    EXPECT_THROW(SavedDataManager("../animal"), ProgramError);
    // One entry has a name that climbs out of the folder, the other a target with a line break.
    // Bad entries in a stored list are passed over, while a bad role, which comes from code,
    // throws.
    Data.save("animal_saved.data",
              parsed(R"([{"name": "../x", "target": "1.psd"}, {"name": "a", "target": "2\n"}])"));
    EXPECT_TRUE(SavedDataManager("animal").getFiles().empty());
}

}  // namespace

}  // namespace ruxi::recorder
