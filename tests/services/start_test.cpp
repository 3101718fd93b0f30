/*
 * Checks what a start sends home: the install report, queued usage reports and error reports, each
 * only once the agreement is accepted. Each test calls start, often several times over, to play
 * successive launches that share saved data and one server, whose list of received requests goes
 * on growing. That is why later checks wait for a running total and look at a fixed index. Usage
 * reports wait in report.cache until the server accepts them, and install_response is saved when
 * the install report is answered. The last test leaves reports aside and takes screenshots.
 */
#include <filesystem>
#include <regex>

#include "engine/files/file.h"
#include "lib/config/app.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "lib/storage/data_manager.h"
#include "server/served_app.h"
#include "services/reports/error_reports.h"
#include "services/reports/install_id.h"
#include "services/reports/usage_reports.h"
#include "test_run.h"

namespace ruxi::services {

namespace {

struct ServicesStartTest : ServedApp {
    // A missing cache file counts as an empty queue.
    static std::size_t cachedReports() {
        return Data.loadJson("report.cache").value_or(Json::array()).size();
    }
    // The saved answer is the sign that the server accepted the install report; that the request
    // arrived would not show this.
    bool awaitsInstallAnswer() {
        return tickUntil(*engine, [] { return Data.existsCompatibly("install_response"); });
    }
};

TEST_F(ServicesStartTest, NothingIsSentBeforeTheAgreement) {
    start({.settings = ""});
    for (const std::string link : {"user_agreement", "privacy_policy", "privacy_policy_kids"})
        play("tap \"" + link + "\"\nwait 300ms\nexpect \"" + link + ".html\"\nexpect no \"" + link +
             "\"\ntap \"close\"");
    linger();
    play("tap \"not-now\"");
    EXPECT_TRUE(engine->isEnding());

    start({.settings = ""});
    expectUnhandledErrors();
    // Raised before consent: it has to be held back, not dropped, and goes out after the tap on
    // "accept" below.
    reportError("under the agreement");
    linger();
    // The server's record runs on across starts, so this also covers the launch that ended with
    // "not-now".
    EXPECT_TRUE(server.received().empty());
    play("tap \"accept\"\nwait 200ms\nexpect scene blank");
    EXPECT_TRUE(awaits("stat_report"));
    EXPECT_TRUE(awaits("v1/report"));

    // A further launch remembers the consent and goes straight to the scene.
    start({.settings = ""});
    play("expect scene blank\nexpect no \"agreement\"");
}

TEST_F(ServicesStartTest, WithoutAServerNothingIsQueuedAndALaterOneAsksAndHearsOfTheInstall) {
    start({.hasServer = false});
    play("expect scene blank");
    EXPECT_FALSE(Data.existsCompatibly("report.cache"));
    start({.settings = ""});
    play("expect \"agreement\"\ntap \"accept\"");
    ASSERT_TRUE(awaitsInstallAnswer());
    // Once answered, the install is not reported again: after another launch and a pause the total
    // is still one.
    start({.settings = ""});
    linger();
    EXPECT_EQ(server.received("stat_report").size(), 1u);
}

TEST_F(ServicesStartTest, TheInstallReportIsKeptUntilItIsAccepted) {
    // The request arrives but gets no answer, so the report has to stay in the cache.
    server.misbehave("stat_report", {.kind = stand_in::Fault::Kind::silent});
    start({});
    // Creating the id again gives the same one, as the header of the report sent later is compared
    // with it.
    const std::string id = InstallId::create().uuid;
    EXPECT_TRUE(std::regex_match(id, std::regex("V2[0-9]{8}[0-9a-f]{32}_UV1"))) << id;
    ASSERT_TRUE(awaits("stat_report"));

    // Ended while it was on its way; then refused.
    server.misbehave("stat_report", {.status = 500});
    start({});
    ASSERT_TRUE(awaits("stat_report", 2));
    linger();
    // Two attempts were made for one report, and the refused one is still queued, without a
    // duplicate.
    EXPECT_EQ(cachedReports(), 1u);

    server.behave();
    // Moves the engine's time on so that the next attempt falls due within the same launch.
    engine->advance(120'000);
    ASSERT_TRUE(awaitsInstallAnswer());
    EXPECT_EQ(cachedReports(), 0u);
    const stand_in::Received sent = server.received("stat_report").at(2);
    // The content is an empty JSON object, "{}", in form encoding.
    EXPECT_EQ(sent.body, "type=install&content=%7B%7D");
    EXPECT_EQ(sent.headers.at("x-ruxi-devzkdkjfkd"), id);
    // The install report itself carries no install date; the report after it does.
    EXPECT_FALSE(sent.headers.contains("x-ruxi-install_date"));

    // One that was only queued goes with the next start, once.
    Report::start().add(Report::R_TEST, {{"a", 1}});
    start({});
    ASSERT_TRUE(awaits("stat_report", 4));
    EXPECT_EQ(server.received("stat_report").at(3).fields.at("type"), "rtest");
    EXPECT_EQ(server.received("stat_report").at(3).headers.at("x-ruxi-install_date"), "20260101");
    EXPECT_EQ(cachedReports(), 0u);

    // A saved id that cannot be understood is replaced by a new one, which counts as a first
    // install and takes its version from uuid_flag, here 3 instead of the 1 seen above.
    Data.save("install_id", "an older kind");
    // The settings are a piece of JSON without braces, to be put into a larger object.
    start({.settings = R"("store":"steam","uuid_flag":3)"});
    EXPECT_TRUE(InstallId::create().isFirstInstall);
    EXPECT_EQ(InstallId::create().uuidVersion, 3);
}

TEST_F(ServicesStartTest, AForgottenReportHoldsUpNoOther) {
    server.misbehave("stat_report", {.kind = stand_in::Fault::Kind::silent});
    start({});
    ASSERT_TRUE(awaits("stat_report"));
    Report::start().add(Report::R_TEST);
    linger();
    // Reports go one at a time: while the first has no answer, the second stays in the queue.
    EXPECT_EQ(server.received("stat_report").size(), 1u);
    // Forgetting the report that is under way frees the queue, and a second request follows
    // although the first was never answered.
    Report::start().clearLocalCache();
    ASSERT_TRUE(awaits("stat_report", 2));
    Report::start().clearCache();
    EXPECT_EQ(cachedReports(), 0u);
    server.behave();
    EXPECT_TRUE(awaitsInstallAnswer());
}

TEST_F(ServicesStartTest, ErrorsAreReportedTwentyTimesAtMost) {
    start({});
    expectUnhandledErrors();
    // The number makes each text different, so it is the limit that stops the last five and not
    // their likeness.
    for (int i = 0; i < 25; ++i) reportError("fault\n" + std::to_string(i));
    ASSERT_TRUE(awaits("v1/report", 20));
    // A twenty-first report would need time to turn up, hence the pause before counting.
    linger();
    EXPECT_EQ(server.received("v1/report").size(), 20u);
    const std::string body = server.received("v1/report")[0].body;
    // Line feeds are sent as CR LF in form encoding, so "fault\n0" begins with fault%0D%0A.
    EXPECT_TRUE(body.starts_with("type=error&content=fault%0D%0A")) << body;
    EXPECT_NE(body.find("%0D%0Aat+0x"), body.npos) << body;
    EXPECT_NE(body.find("%0D%0Abuild+"), body.npos) << body;
    EXPECT_NE(body.find("&detail=SceneName%3A+blank"), body.npos) << body;

    // A new launch begins a new count, so the twenty-first report gets through. With the crash
    // reporter registered, the scene name stands at the head of the content, before the error.
    start({});
    registerCrashReporter();
    reportError("fault");
    ASSERT_TRUE(awaits("v1/report", 21));
    const std::string brief = server.received("v1/report")[20].body;
    EXPECT_TRUE(brief.starts_with("type=error&content=SceneName%3A+blank%0D%0Afault%0D%0A")) << brief;
}

TEST_F(ServicesStartTest, CtrlQTakesTwoPicturesInTheSimulator) {
    start({.scene = "", .hasServer = false, .isSimulator = true});
    scenes().enter("shown", [] { return Ref<Scene>(new MyScene); });
    gotoScene({"shown"});
    // The change of scene takes effect in a tick; without it current() would not yet be the new
    // scene.
    engine->tick();
    std::string story;
    const Ref<MyScene> shown = scenes().current().as<MyScene>();
    shown->captureScreenStart.add([&story] { story += '('; });
    shown->captureScreenEnd.add([&story] { story += ')'; });
    // A plain q must do nothing. Ctrl+Q must finish the first picture before it begins the second,
    // which would otherwise read "(())".
    play("key q\nkey ctrl+q");
    EXPECT_EQ(story, "()()");
    // The search goes down into subfolders, and the folders themselves are not counted.
    const std::filesystem::recursive_directory_iterator photos(testing::TempDir() + "first/Pictures");
    EXPECT_EQ(
        std::count_if(begin(photos), end(photos), [](const auto& entry) { return entry.is_regular_file(); }),
        2);
}

}  // namespace

}  // namespace ruxi::services
