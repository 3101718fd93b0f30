/*
 * Runs the role exporter and the template thumbnail maker, then compares their files with the
 * pictures and sizes kept as resources. GeneratorTest starts an export directly and ticks a
 * headless engine until it reports, so the tests read its result as a plain return value.
 * BuildServerTest takes the longer way through the gen_record_images scene, with a test server
 * that gives the role and hears of the outcome. Exports land in the documents folder under
 * "_export/", in a subfolder numbered by mode and then named by role.
 */
#include <gtest/gtest.h>

#include "devtools/generators/gen_record_images.h"
#include "devtools/generators/gen_thumb.h"
#include "devtools/scenes.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/scenes/scene_helper.h"
#include "server/served_app.h"

namespace ruxi::devtools {

namespace {

using Names = std::vector<std::string>;

Pixels pictureIn(const std::string& file, Folder folder = Folder::documents) {
    return decodePicture(readFile(file, folder).value()).value();
}

// Mean opacity from 0 to 1. Byte 3 is the first alpha value and the others follow four bytes
// apart, so a picture of two pixels with alphas 255 and 0 gives 255 / 255 / 2 = 0.5. The picture
// needs at least one pixel.
double coverage(const Pixels& picture) {
    double sum = 0;
    for (std::size_t i = 3; i < picture.rgba.size(); i += 4) sum += picture.rgba[i];
    return sum / 255 / (picture.width * picture.height);
}

// Names and sizes are the same. The grain of the crayon is not, and a replay lays it a little closer.
void expectLikeTheBuild(const std::string& exported, const std::string& built, int pixelsOff) {
    const Names files = listFolder(built, Folder::resource).value();
    // The lists must agree in names and order, because the loop opens each name in both folders. A
    // failed ASSERT leaves this helper but not the test that called it.
    ASSERT_EQ(listFolder(exported, Folder::documents, ".png"), files);
    for (const std::string& file : files) {
        const Pixels made = pictureIn(exported + file), wanted = pictureIn(built + file, Folder::resource);
        EXPECT_NEAR(made.width, wanted.width, pixelsOff) << file;
        EXPECT_NEAR(made.height, wanted.height, pixelsOff) << file;
        EXPECT_NEAR(coverage(made), coverage(wanted), 0.08) << file;
    }
}

struct GeneratorTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "generators"}};

    // The export works across frames, so it gets up to 5000 ticks to finish. If it does not, the
    // expectation fails and the caller receives an empty report.
    ExportReport run(const std::string& role, const ExportSettings& settings) {
        ExportReport report;
        const Ref<RoleExport> work = RoleExport::start(stage(), role, settings);
        // The listener writes into a local variable by reference, so it must not be called after
        // this method has returned.
        work->finished.add([&](const ExportReport& result) { report = result; });
        for (int tick = 0; tick < 5000 && !work->isFinished(); ++tick) engine.tick();
        EXPECT_TRUE(work->isFinished());
        work->removeSelf();
        return report;
    }
};

TEST_F(GeneratorTest, RecordImagesAreThoseOfTheBuildAndOnlyChangedOnesAreMadeAgain) {
    const std::string folder = "_export/1/animal/", cache = folder + ".files.cache";
    // A folder with the name of a picture makes the writing of that one file fail. The export goes
    // on with the others, and the failed one gets no digest in the cache, so the next run tries it
    // again.
    makeFolder(folder + "mouth.png");  // in the way
    EXPECT_EQ(run("animal", {}).failed, Names{folder + "mouth.png"});
    deleteTree(folder + "mouth.png");
    Json digests = *decodeJson(*readFile(cache)).value;
    EXPECT_FALSE(digests.contains("mouth.json"));

    // A digest that differs from the recording's forces a new picture. Together with the mouth,
    // which has no digest yet, exactly two files are due.
    digests["eye-left@1.json"] = "of an older recording";
    digests["gone.json"] = "of a removed one";
    writeFile(cache, encodeJson(digests));
    Names again = run("animal", {}).written;
    std::ranges::sort(again);
    EXPECT_EQ(again, (Names{folder + "eye-left@1.png", folder + "mouth.png"}));
    // The cache is written anew without entries whose recording no longer exists.
    EXPECT_EQ(readFile(cache)->find("gone"), std::string::npos);
    expectLikeTheBuild(folder, "assets/spine/shape/animal/record_images/", 0);
    EXPECT_EQ(run("animal", {}).written, Names{});

    // An unreadable cache is reported as a failure and not taken for an empty one.
    writeFile(cache, "{broken");
    EXPECT_TRUE(run("animal", {}).failed.at(0).starts_with("Decode failed at "));
}

TEST_F(GeneratorTest, ThumbnailsAndSizesAreThoseOfTheBuild) {
    EXPECT_EQ(run("animal", {ExportMode::thumbnails}).failed, Names{});
    expectLikeTheBuild("_export/2/animal/", "assets/spine/shape/animal/record_thumbs/", 1);

    const auto sizes = [&](const std::string& excludeKeys) {
        run("animal", {ExportMode::sizes, excludeKeys});
        return decodeJson(readFile("_export/3/animal/wh.json").value()).value->get<std::vector<double>>();
    };
    // Both exports write the same wh.json, so the first result is read into memory before the
    // second run replaces it. With the two keys excluded, the first pair of numbers equals the
    // second pair.
    const std::vector<double> mixed = sizes(""), pinned = sizes("tail,vie");
    const Json built = *decodeJson(*readFile("assets/spine/shape/animal/wh.json", Folder::resource)).value;
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(mixed.at(i), built[i].get<double>(), 20) << i;
    EXPECT_EQ(pinned[0], pinned[2]);
    EXPECT_EQ(pinned[1], pinned[3]);
}

TEST_F(GeneratorTest, TemplatesAreFittedInto320AndAMissingOneIsNamed) {
    const std::vector<ObjectTemplate> all = objectsList();
    // The missing source stands between two good ones, which shows that a failure does not stop
    // the templates after it.
    const ExportReport report = genThumbs({all.front(), {"assets/none.png", "none.png"}, all.back()});
    EXPECT_EQ(report.failed, Names{"_export/none.png"});
    EXPECT_EQ(report.written, (Names{"_export/assets/psd/objects_thumb/1-body.png",
                                     "_export/assets/psd/objects_thumb/body@15.png"}));
    for (const std::string& file : report.written) {
        const Pixels thumbnail = pictureIn(file);
        EXPECT_EQ(std::max(thumbnail.width, thumbnail.height), 320) << file;
        EXPECT_GT(coverage(thumbnail), 0.3) << file;
    }
}

struct BuildServerTest : ServedApp {
    void enterOwnScenes() override { enterDeveloperScenes(); }
    void open(bool isSimulator = false) {
        // The raw string ends inside an open quotation: the address follows and the last character
        // closes it. The leading comma joins the entry to the settings in unasked.
        start({.settings = std::string(unasked) + R"(,"buildServer":")" + server.address() + '"',
               .isSimulator = isSimulator});
        gotoScene({"gen_record_images", ExportSettings{ExportMode::sizes}}, transition::forward());
    }
    // Turns the error of a wait that ran out into false, so that the caller can go on and name the
    // text that was missing.
    bool shows(const std::string& text) {
        try {
            Play(*engine).line("wait for text \"" + text + '"');
            return true;
        } catch (const PlayError&) {
            return false;
        }
    }
};

TEST_F(BuildServerTest, NamesTheRoleHearsOfSuccessAndTheProgramEnds) {
    open();
    ASSERT_TRUE(tickUntil(*engine, [&] { return engine->isEnding(); }));
    EXPECT_TRUE(fileExists("_export/3/photo/wh.json"));
    EXPECT_EQ(server.received("gen_ok").at(0).fields,
              (stand_in::Fields{{"dir", *fullPath("")}, {"platform", "lin"}}));
    // Outside the simulator the engine itself ends and no "exit" request is sent. In the simulator
    // it is the other way round: the server is asked to exit and the engine keeps running.
    EXPECT_TRUE(server.received("exit").empty());

    open(true);
    EXPECT_TRUE(awaits("exit"));
    EXPECT_FALSE(engine->isEnding());
}

TEST_F(BuildServerTest, APinnedPartIsNotMixed) {
    start({});
    gotoScene({"gen_record_images"});
    play(
        "wait 1000ms\ntap \"pin view\"\ntap \"mode 3\"\ntap \"animal\"\nwait 2000ms\nexpect text \"Gen "
        "completed\"");
    const Json sizes = *decodeJson(readFile("_export/3/animal/wh.json").value()).value;
    EXPECT_EQ(sizes[0], sizes[2]);
}

TEST_F(BuildServerTest, AFailureEndsTheRunWithoutAFurtherRequest) {
    const std::pair<stand_in::Fault, std::string> cases[] = {
        {{.status = 400, .body = "photo"}, "Network fail"},
        {{.kind = stand_in::Fault::Kind::brokenOff}, "Network error"},
        {{.body = "../shape/photo"}, "no known role"},
        {{.body = "animal"}, "Failed: "},
    };
    for (const auto& [fault, message] : cases) {
        server.misbehave("copy_res", fault);
        open();
        makeFolder("_export/3");
        // A file where the role's folder should go makes the export of "animal" fail. In the other
        // cases it serves as a check that nothing else was written beside it.
        writeFile("_export/3/animal", "in the way");
        EXPECT_TRUE(shows(message)) << message;
        // Time passes before the checks for absence, since a late request would otherwise go
        // unnoticed.
        linger();
        EXPECT_EQ(listFolder("_export/3"), Names{"animal"});
        EXPECT_TRUE(server.received("gen_ok").empty());
        EXPECT_FALSE(engine->isEnding());
    }
}

}  // namespace

}  // namespace ruxi::devtools
