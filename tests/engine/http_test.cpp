#include "engine/net/http.h"

#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/app/play.h"
#include "engine/device/pollers.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "engine/net/address.h"
#include "server/stand_in.h"

namespace ruxi {

namespace {

using stand_in::Fault;

struct HttpTest : testing::Test {
    stand_in::Server server{testing::TempDir() + "server"};
    Engine engine{{.headless = true, .home = testing::TempDir() + "home"}};

    // Sends a request and ticks the engine until its answer is there. If none comes, the result is
    // an empty HttpAnswer and the check in here has already failed the test.
    HttpAnswer fetch(HttpRequest request) {
        std::optional<HttpAnswer> answer;
        const HttpHandle handle =
            sendHttp(std::move(request), [&](const HttpAnswer& each) { answer = each; });
        EXPECT_FALSE(answer) << "never inside the call";
        EXPECT_TRUE(tickUntil(engine, [&] { return answer.has_value(); }));
        // The callback writes to a local variable, so it must not run after this function has
        // returned, as it could when the wait ran out.
        handle.cancel();
        return answer.value_or(HttpAnswer());
    }
};

TEST_F(HttpTest, CarriesHeadersAndBodiesBothWays) {
    // The length has to be given, because the zero byte would otherwise end the string after the
    // "a".
    const std::string bytes("a\0b", 3);
    writeFile("sent", bytes);
    server.misbehave("", {.status = 500, .headers = {{"X-Mixed-Case", "yes"}}, .body = bytes});
    const HttpAnswer answer = fetch({.url = server.address() + "here",
                                     .method = HttpMethod::post,
                                     .headers = {{"x-Own_name", "1"}},
                                     .bodyFile = FileName{"sent"},
                                     .contentType = "application/octet-stream"});
    // A status of 500 is still an answer; failed() is about requests that got none.
    EXPECT_FALSE(answer.failed());
    EXPECT_EQ(answer.status, 500);
    EXPECT_EQ(answer.header("x-mixed-CASE"), "yes");
    EXPECT_EQ(answer.body, bytes);
    const stand_in::Received request = server.received().at(0);
    EXPECT_EQ(request.body, bytes);
    EXPECT_EQ(request.headers.at("x-Own_name"), "1");
    EXPECT_EQ(request.headers.at("Content-Type"), "application/octet-stream");
    EXPECT_TRUE(pollers().isEmpty()) << "an idle client costs nothing";
}

TEST_F(HttpTest, ALongBodyThatComesInStepsLosesNothing) {
    for (const std::size_t size : {128 << 10, (128 << 10) + 1, 150'000, 3'000'000}) {
        std::string bytes;
        // Running numbers make nearly every stretch of the body different, so a piece that is
        // lost, doubled or swapped shows up, which it might not in a row of equal letters.
        for (int i = 0; bytes.size() < size; ++i) bytes += std::to_string(i);
        bytes.resize(size);
        server.misbehave("", {.body = bytes});
        // Compared inside EXPECT_TRUE, so that a failure does not print megabytes of digits.
        EXPECT_TRUE(fetch({.url = server.address()}).body == bytes) << size;
        EXPECT_EQ(fetch({.url = server.address(), .mostBytes = size - 1}).error, "answer too long") << size;
    }
}

TEST_F(HttpTest, SaysWhyNoAnswerCame) {
    server.misbehave("broken", {.kind = Fault::Kind::brokenOff});
    server.misbehave("endless", {.kind = Fault::Kind::endless});
    server.misbehave("circle", {.status = 302, .headers = {{"Location", "/circle"}}});
    server.misbehave("away", {.status = 302, .headers = {{"Location", "http://192.0.2.1/"}}});
    server.misbehave("disk", {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}});
    const std::string base = server.address();
    // The case "disk" shows that the target of a redirect has its scheme checked like a first
    // address. "endless" needs a limit of its own, 1 MiB, as its body would never stop. In the
    // last case the line break would let a header's value begin a second header.
    const std::pair<HttpRequest, const char*> cases[] = {
        {{}, "no address"},
        {{.url = "file:///etc/hostname"}, "wrong address"},
        {{.url = base + "disk"}, "wrong address"},
        {{.url = "http://127.0.0.1:1/"}, "no connection"},
        {{.url = base + "broken"}, "broken off"},
        {{.url = base + "endless", .mostBytes = 1 << 20}, "answer too long"},
        {{.url = base + "circle"}, "too many redirects"},
        {{.url = "http://192.0.2.1/", .isSecureOnly = true}, "unsafe address"},
        {{.url = "http://127.0.0.1.example/", .isSecureOnly = true}, "unsafe address"},
        {{.url = base + "away", .isSecureOnly = true}, "unsafe address"},
        {{.url = base, .headers = {{"a", "1\r\nb: 2"}}}, "wrong header"},
    };
    for (const auto& [request, error] : cases) EXPECT_EQ(fetch(request).error, error) << request.url;
}

TEST_F(HttpTest, AByteNowAndThenIsNoProgress) {
    server.misbehave("", {.kind = Fault::Kind::dripping});
    std::string error;
    // The handle is dropped at once and the request is still expected to run: only cancel() gives
    // it up.
    sendHttp({.url = server.address()}, [&](const HttpAnswer& answer) { error = answer.error; });
    ASSERT_TRUE(tickUntil(engine, [&] { return !server.received().empty(); }));
    // The engine's clock moves on by 40,000 in steps of 1000, while the real pauses add up to
    // about 0.4 seconds and let the server drip its bytes in between.
    for (int i = 0; i < 40; ++i, usleep(10'000)) engine.advance(1000);
    EXPECT_EQ(error, "no answer in time");
}

// The body is for one server, and no other can say that it has arrived.
TEST_F(HttpTest, APostStaysOnItsServer) {
    stand_in::Server other(testing::TempDir() + "other");
    other.misbehave("", {.body = "thanks"});
    server.misbehave("within", {.status = 303, .headers = {{"Location", "/taken"}}});
    server.misbehave("taken", {.body = "thanks"});
    // Two steps: a 303 to a path on the same server, which may be followed, and from there a 302
    // to the other one. The refusal has to outlast the first step, even though a 303 turns a POST
    // into a GET.
    server.misbehave("around", {.status = 303, .headers = {{"Location", "/away"}}});
    server.misbehave("away", {.status = 302, .headers = {{"Location", other.address()}}});
    const auto post = [&](const char* path) {
        return fetch({.url = server.address() + path, .method = HttpMethod::post, .body = "a drawing"});
    };
    EXPECT_EQ(post("within").body, "thanks");
    EXPECT_EQ(post("away").error, "unsafe address");
    EXPECT_EQ(post("around").error, "unsafe address");
    EXPECT_TRUE(other.received().empty());
}

// The answer's url is the last one reached, which proves that both redirects were followed. The
// header has to arrive at the second stop, on the same server, and be gone at the third.
TEST_F(HttpTest, HeadersFollowARedirectOnTheirOwnServerOnly) {
    stand_in::Server other(testing::TempDir() + "other");
    server.misbehave("first", {.status = 302, .headers = {{"Location", "/second"}}});
    server.misbehave("second", {.status = 302, .headers = {{"Location", other.address() + "third"}}});
    EXPECT_EQ(fetch({.url = server.address() + "first", .headers = {{"key", "secret"}}}).url,
              other.address() + "third");
    EXPECT_TRUE(server.received("second").at(0).headers.contains("key"));
    EXPECT_FALSE(other.received().at(0).headers.contains("key"));
}

TEST_F(HttpTest, ATargetFileIsWholeOrNotThere) {
    server.share({{"big", std::string(3 << 20, 'x')}});
    server.misbehave("broken", {.kind = Fault::Kind::brokenOff});
    makeFolder("in");
    for (const char* path : {"broken", "missing", "app/1/big"})
        fetch({.url = server.address() + path, .target = FileName{"in/" + std::string(1, path[0])}});
    EXPECT_EQ(listFolder("in"), std::vector<std::string>{"a"});
    EXPECT_EQ(readFile("in/a").value_or("").size(), 3u << 20);
}

// Of eight requests one is cancelled, six run and the seventh waits for a free place. After 31,000
// on the engine's clock the six have timed out. The seventh has waited just as long, but its time
// begins only when it starts, so it still gets its answer once the server behaves.
TEST_F(HttpTest, SixRunAtOnceAndTheTimeOfWaitingDoesNotCount) {
    server.misbehave("", {.kind = Fault::Kind::silent});
    std::vector<std::string> errors;
    std::vector<HttpHandle> handles;
    for (int i = 0; i < 8; ++i)
        handles.push_back(sendHttp({.url = server.address()},
                                   [&](const HttpAnswer& answer) { errors.push_back(answer.error); }));
    handles.back().cancel();
    ASSERT_TRUE(tickUntil(engine, [&] { return server.received().size() == 6; }));
    engine.advance(15'000);
    EXPECT_EQ(server.received().size(), 6u);
    engine.advance(16'000);
    EXPECT_EQ(errors, std::vector<std::string>(6, "no answer in time"));
    server.behave();
    ASSERT_TRUE(tickUntil(engine, [] { return pollers().isEmpty(); }));
    // Seven and not eight: the cancelled request never calls back.
    EXPECT_EQ(errors.size(), 7u);
    EXPECT_EQ(errors.back(), "");
}

TEST_F(HttpTest, WhileMinimisedTransfersGoOnAndAnswersWait) {
    bool isAnswered = false;
    sendHttp({.url = server.address()}, [&](const HttpAnswer&) { isAnswered = true; });
    // Runs the pollers directly, as a tick would also deliver the answer. The request has to reach
    // the server like this, and 20 more polls give an answer time to arrive without being handed
    // over.
    for (int polls = 0; polls < 2000 && server.received().empty(); ++polls, usleep(1000))
        runPollers(Poll::minimised);
    EXPECT_EQ(server.received().size(), 1u);
    for (int polls = 0; polls < 20; ++polls, usleep(1000)) runPollers(Poll::minimised);
    EXPECT_FALSE(isAnswered);
    EXPECT_TRUE(tickUntil(engine, [&] { return isAnswered; }));
}

TEST(AddressTest, EncodesFormValues) {
    // A line feed becomes the pair of carriage return and line feed that forms use. The full stop
    // and the hyphen are escaped too, although an address could carry them as they are.
    EXPECT_EQ(encodeFormValue("a b&c\n"), "a+b%26c%0D%0A");
    EXPECT_EQ(encodeFormValue("é.-"), "%C3%A9%2E%2D");
}

}  // namespace

}  // namespace ruxi
