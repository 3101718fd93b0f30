#include "engine/files/file.h"
#include "lib/config/app.h"
#include "lib/storage/data_manager.h"
#include "server/served_app.h"
#include "services/server/limits.h"
#include "services/server/network_module.h"

namespace ruxi::services {

namespace {

struct ServerTest : ServedApp {};

TEST(OutcomeTest, JudgesByCodeAndContentType) {
    const HttpHeaders json{{"content-type", "application/json; charset=utf-8"}},
        html{{"content-type", "text/html"}};
    // A 200 alone is no success: without a content type it becomes 999, and HTML passes only under
    // the lax rule. An x-ruxi-code header settles the matter by itself, 1 as success and -5 as
    // failure, while any other status fails even with JSON, and a body such as "gone" then
    // replaces the number in the message.
    const struct {
        HttpAnswer answer;
        const char *strict, *lax;  // empty: a success
    } cases[] = {
        {{.status = 200, .headers = json}, "", ""},
        {{.status = 200, .headers = html}, "Network Error: 999", ""},
        {{.status = 200}, "Network Error: 999", "Network Error: 999"},
        {{.status = 200, .headers = {{"x-ruxi-code", "1"}}}, "", ""},
        {{.status = 200, .headers = {{"x-ruxi-code", "-5"}}}, "Network Error: -5", "Network Error: -5"},
        {{.status = 304, .headers = json}, "Network Error: 304", "Network Error: 304"},
        {{.status = 404, .headers = json, .body = "gone"}, "Network Error: gone", "Network Error: gone"},
        {{.error = "no connection"},
         "Network Unavailable: no connection",
         "Network Unavailable: no connection"},
    };
    // Success becomes the empty string, so one comparison covers both the verdict and the wording.
    const auto said = [](const Outcome& outcome) { return outcome.isOk() ? "" : outcome.message(); };
    for (const auto& each : cases) {
        EXPECT_EQ(said(judge(each.answer, AnswerRule::strict)), each.strict);
        EXPECT_EQ(said(judge(each.answer, AnswerRule::lax)), each.lax);
    }
}

TEST(ListingTest, IsBoundedAndTrustsNoPath) {
    // The id is a number rather than a string, 1e300 fits no integer type, one entry lacks an id
    // and one is no object. None of them may make the listing as a whole fail.
    std::string items = R"({"id":7,"tb":"a/thumb.png","dn":1e300},{"tb":"no id"},3)";
    // Together with the three entries above this makes 1203, of which 1000 are kept.
    for (int i = 0; i < 1200; ++i) items += R"(,{"id":"x"})";
    const Listing listing = readListing("{\"items\":[" + items + "]}").value();
    EXPECT_EQ(listing.items.size(), 1000u);
    EXPECT_EQ(listing.items[0].id, "7");
    EXPECT_EQ(listing.items[0].pathOf("1.png"), "a/1.png");
    // The file name is swapped only in a relative path that ends in thumb.png; a step upwards, a
    // leading slash, another file name or a line break yields no path at all.
    for (const char* tb : {"../a/thumb.png", "/etc/thumb.png", "a/other.png", "a\n/thumb.png", ""})
        EXPECT_EQ(OnlineItem{.tb = tb}.pathOf("1.png"), "") << tb;
    EXPECT_FALSE(readListing("<html>"));
}

TEST_F(ServerTest, AServerMessageShowsAndOnlyOneComesBack) {
    start({});
    // The url is pasted into the JSON unescaped, so it must not contain quotes or backslashes.
    // Only the tap is captured, so that whatever was printed while the message came up does not
    // count.
    const auto refuse = [&](const char* code, const std::string& url) {
        server.misbehave("test", {.headers = {{"x-ruxi-code", code}},
                                  .body = R"({"message":"Update!","url":")" + url + "\"}"});
        link({.url = urlOf(Endpoint::test)});
        play("wait for text \"Update!\"\nwait 600ms");
        testing::internal::CaptureStderr();
        play("tap \"alert-1\"\nwait 100ms");
        return testing::internal::GetCapturedStderr();
    };
    EXPECT_EQ(refuse("-1", "mailto:someone@example.org"), "");
    EXPECT_FALSE(findShown("alert"));
    // An https link is opened and this message is still there after the back key, whereas the one
    // with code -1 was gone after its tap and its mailto link was not opened.
    EXPECT_EQ(refuse("-997", "https://example.org/new"), "open https://example.org/new\n");
    play("key back\nwait 100ms\nexpect text \"Update!\"");
}

TEST_F(ServerTest, OnePopupTellsOfFailuresAndCancellingLeavesNothing) {
    start({});
    NetworkModule network;
    int errors = 0;
    // That is 11 single bytes and five characters of three bytes in UTF-8, 26 bytes in all. The
    // popup shows four of the five, 23 bytes, so no character is torn apart.
    server.misbehave("test", {.status = 500, .body = "a" + std::string(10, 'b') + "画画画画画"});
    network.networkTest({}, [&] { ++errors; });
    network.networkTest({}, [&] { ++errors; });
    ASSERT_TRUE(tickUntil(*engine, [&] { return errors == 2; }));
    EXPECT_NE(treeText(stage()).find("'Network Error: abbbbbbbbbb画画画画'"), std::string::npos)
        << "cut between characters";
    // One tap has to clear the screen although two requests failed; a second popup would still be
    // found here.
    play("expect no \"spinner\"\ntap \"ui7-icon-x\"\nexpect no \"network_fail_tips\"");

    network.networkTest({}, [&] { ++errors; });
    play("expect \"spinner\"");
    network.cancelAll();
    // Gives a late answer the time to arrive, since a cancelled request must neither show a popup
    // nor call its failure callback.
    linger();
    play("expect no \"spinner\"\nexpect no \"network_fail_tips\"");
    EXPECT_EQ(errors, 2);
}

TEST_F(ServerTest, FilesAreCachedAndAnotherHostNeverSeesTheKey) {
    start({});
    stand_in::Server other(testing::TempDir() + "other");
    server.share({{"a.png", "own"}});
    other.share({{"b.png", "foreign"}});
    NetworkModule network;
    int arrived = 0;
    network.requestThumb(server.address() + "app/", "1/a.png", [&] { ++arrived; });
    // The first argument may be a complete address on another host; the second then names the file
    // in the temporary folder that receives the picture.
    network.requestThumb(other.address() + "app/1/b.png", "x/y.png", [&] { ++arrived; });
    ASSERT_TRUE(tickUntil(*engine, [&] { return arrived == 2; }));
    network.requestThumb(server.address() + "app/", "1/a.png", [&] { ++arrived; });
    // No tick lies between the request and this check, so a cached picture calls back before
    // requestThumb returns.
    EXPECT_EQ(arrived, 3);
    EXPECT_EQ(readFile("x/y.png", Folder::temporary), "foreign");
    EXPECT_EQ(server.received("a.png").at(0).headers.at("x-ruxi-key"), server.apiKey);
    const stand_in::Fields foreign = other.received().at(0).headers;
    for (const auto& [name, value] : foreign) EXPECT_FALSE(name.starts_with("x-ruxi")) << name;
}

TEST_F(ServerTest, EachUploadHasItsOwnCodeAndABadChallengeSendsNothing) {
    start({});
    writeFile("a &b", "bytes");
    NetworkModule network(AnswerRule::lax);
    const auto upload = [&] {
        std::optional<Outcome> outcome;
        // The line break in the extra value is taken out before it becomes a header, "x\r\ny"
        // arriving as "xy"; otherwise it could begin a header of its own.
        network.uploadBinaryFile(urlOf(Endpoint::upload), {"a &b"},
                                 [&](const Outcome& each) { outcome = each; }, {{"extra", "x\r\ny"}});
        tickUntil(*engine, [&] { return outcome.has_value(); });
        // value() throws if the wait ran out, so an upload that is never answered fails the test
        // here.
        return outcome.value().message();
    };
    // The stand-in gets as far as finding that it is no zip.
    EXPECT_EQ(upload(), "Network Error: -4");
    EXPECT_EQ(upload(), "Network Error: -4");
    EXPECT_EQ(server.received("upload").at(1).headers.at("filename"), "a &b");
    EXPECT_EQ(server.received("upload").at(1).headers.at("extra"), "xy");

    // From here on the challenge request goes wrong: first the code is a number instead of a
    // string, then the answer is an HTML page. The page is refused with 999 although this module
    // was made with the lax rule.
    server.misbehave("rcode", {.body = R"({"rcode":123})"});
    EXPECT_EQ(upload(), "Network Unavailable: Response is not valid");
    server.misbehave("rcode", {.contentType = "text/html", .body = "<h1>Log in</h1>"});
    EXPECT_EQ(upload(), "Network Error: 999");
    deleteFile("a &b");
    EXPECT_EQ(upload(), "Network Unavailable: cannot read file");
    // Still the two uploads from the beginning: none of the three failed attempts got as far as
    // sending the file.
    EXPECT_EQ(server.received("upload").size(), 2u);
}

TEST_F(ServerTest, AnUploadSendsTheBytesItSigned) {
    start({});
    writeFile("zip", "signed");
    NetworkModule network;
    // Leaving the challenge unanswered holds the upload between reading the file and sending it,
    // which is the gap in which the file is changed.
    server.misbehave("rcode", {.kind = stand_in::Fault::Kind::silent});
    network.uploadBinaryFile(urlOf(Endpoint::upload), {"zip"}, {});
    ASSERT_TRUE(awaits("rcode"));
    writeFile("zip", "packed again meanwhile");
    server.behave();
    ASSERT_TRUE(awaits("upload_data"));
    EXPECT_EQ(server.received("upload_data")[0].body, "signed");
}

TEST_F(ServerTest, AllowancesAreRenewedOnceAPeriodAndKeptWithTheGameData) {
    start({.hasServer = false});
    updateGameData("stars", 5);
    updateUploadAndDownloadLimit();
    EXPECT_EQ(getGameDataValue("downloadTimes", 0), 3);
    // Marks the uploads as used up. The second update falls into the same period, so it must leave
    // this 0 alone, while the 3 downloads are cut down to the new limit of 1.
    updateGameData("uploadTimes", 0);
    app().settings.downloadLimit = app().settings.editLimit = 1;
    updateUploadAndDownloadLimit();
    decreaseEditLimitData();
    // Starting again shows that the spent edit allowance was saved and is not refilled by a
    // restart.
    start({.hasServer = false});
    EXPECT_FALSE(checkEditLimit());
    Json data = app().config.game.data;
    // The time differs from run to run and has to go before the text is compared. The comparison
    // also depends on the order of the keys.
    data.erase("prevTime");
    EXPECT_EQ(encodeJson(data), R"({"stars":5,"downloadTimes":1,"uploadTimes":0,"editLimit":0})");
}

}  // namespace

}  // namespace ruxi::services
