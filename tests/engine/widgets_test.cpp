/*
 * Drives a headless engine with scripted taps, keys and drags, and checks what a text box, a page
 * parser and a page view make of them. The fixture turns a one-line script into lines for Play,
 * and some tests add direct calls such as sendText. The page view loads from a server made by its
 * test, so results arrive over several ticks and must be waited for.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/display/capture.h"
#include "engine/widgets/page_view.h"
#include "engine/widgets/text_box.h"
#include "server/stand_in.h"

namespace ruxi {

namespace {

struct WidgetsTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "home"}};

    // Lines are parted by ";".
    void play(std::string text) {
        std::ranges::replace(text, ';', '\n');
        std::istringstream lines(text);
        // A failed ASSERT leaves only this function: the calling test goes on after a script that
        // broke off.
        ASSERT_EQ(Play(engine).run(lines), 0);
    }
};

TEST_F(WidgetsTest, ATextBoxEditsAsPeopleExpect) {
    // In the second case one backspace takes é and the next the whole joined emoji, several code
    // points in one step. In the sixth, undo takes back b and c together and stops at the space.
    // In the seventh, the first undo restores b, the second empties the box and the redo brings
    // back ab.
    const std::pair<const char*, const char*> cases[] = {
        {R"(type "ac"; key left; type "b"; key end; key enter; type "d")", "abc\nd"},
        {R"(type "画👨‍🏫é"; key backspace; key backspace)", "画"},
        {R"(type "abc"; key home; key delete; key backspace)", "bc"},
        {R"(type "abc"; key shift+left; key shift+left; key ctrl+x; key home; key ctrl+v)", "bca"},
        {R"(type "abc"; key ctrl+a; type "x")", "x"},
        {R"(type "a"; type " "; type "b"; type "c"; key ctrl+z)", "a "},
        {R"(type "ab"; key backspace; key ctrl+z; key ctrl+z; key ctrl+y)", "ab"},
        {R"(type "a"; key enter; type "b"; key up; type "x"; key down; type "y")", "ax\nby"},
        {R"(type "select"; drag 205,380 790,380 over 100ms; key delete)", ""},
    };
    for (const auto& [lines, text] : cases) {
        const Ref<TextBox> box = create<TextBox>({.x = 500, .y = 500});
        std::string told;
        box->editing.add([&](const std::string& each) { told = each; });
        play("tap 500,500;" + std::string(lines));
        EXPECT_EQ(box->text(), text) << lines;
        EXPECT_EQ(told, text) << lines;
        box->removeSelf();
        // With the box gone nobody takes typed text, so the next case starts without a leftover
        // focus.
        EXPECT_FALSE(sendText("nobody"));
    }
}

TEST_F(WidgetsTest, ATextBoxComposesScrollsAndKeepsItsKeys) {
    const Ref<TextBox> box = create<TextBox>({.x = 500, .y = 500});
    int ends = 0, otherKeys = 0;
    box->ended.add([&] { ++ends; });
    keyListeners().add([&](const KeyEvent&) { return ++otherKeys > 0; });
    play("tap 500,500");
    sendComposition("hua");
    EXPECT_TRUE(isTextShown("hua"));
    EXPECT_EQ(box->text(), "");
    // The control character is dropped and the invalid byte becomes U+FFFD. After fifty line
    // breaks the box must have scrolled to show the end.
    sendText("画" + std::string(50, '\n') + "last\x01\xff");
    EXPECT_TRUE(isTextShown("last\xEF\xBF\xBD"));
    play("expect text \"last\"; wheel 500,500 -100; expect text \"画\"");
    EXPECT_FALSE(isTextShown("last"));
    play("key q; key back");
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(otherKeys, 0);
}

TEST(PageTest, ReadsBlocksAndIgnoresTheRest) {
    const std::vector<PageBlock> blocks = parsePage(
        "<title>t</title><style>p{}</style><h1>Big</h1><script>run()</script>"
        "<p>one\n  <b>two</b> &amp; <a href=there>three</a><ul><li>item <img src=a.png>");
    std::string all;
    for (const PageBlock& block : blocks)
        all += std::to_string(static_cast<int>(block.kind)) + block.text + "|";
    ASSERT_EQ(all, "0Big|2one two & three|3item|4a.png|");
    const PageLink link = blocks[1].links.at(0);
    // The range is half open and counts within the block's finished text, not within the page's
    // source.
    EXPECT_EQ(blocks[1].text.substr(link.range.start, link.range.end - link.range.start), "three");
    EXPECT_EQ(link.url, "there");
    EXPECT_TRUE(parsePage("").empty());
}

TEST_F(WidgetsTest, APageViewLoadsScrollsAndReportsLinksAndFailures) {
    stand_in::Server server(testing::TempDir() + "server");
    const std::string picture = *encodePng({8, 1500, std::vector<unsigned char>(4 * 8 * 1500)});
    server.share({{"page", "<p>top<img src='tall.png'><p><a href='next'>link</a>"}, {"tall.png", picture}});
    const Ref<PageView> view = create<PageView>({.x = 768, .y = 1024});
    std::vector<std::string> events;
    view->onEvent = [&](const PageEvent& event) {
        events.push_back(event.url + " " + event.error);
        return true;
    };
    view->request(server.address() + "app/1/page");
    // The picture is 1500 high: once loaded, it pushes the link to where no finger reaches it.
    ASSERT_TRUE(tickUntil(engine, [] { return findShown("next") && !findTouchable("next"); }))
        << "pushed out of view";
    play("drag 700,1400 700,600 over 300ms; wait 700ms; tap \"next\"");
    view->request(server.address() + "missing");
    ASSERT_TRUE(tickUntil(engine, [&] { return events.size() == 2; }));
    EXPECT_EQ(events, (std::vector{server.address() + "app/1/next ", server.address() + "missing 404"}));
}

}  // namespace

}  // namespace ruxi
