/*
 * Builds pages from small layout files and checks where their layers land, what the settings in
 * layer names do, and how errors are reported. The fixture points the resource folder at a
 * temporary home, and build() rewrites the one layout.json there before it creates a node on the
 * stage. Later tests reach the same file through PsdUiManager or copy it for two popups.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/app/engine.h"
#include "engine/app/play.h"
#include "engine/device/viewport.h"
#include "engine/display/shape.h"
#include "lib/layout/psd_ui_manager.h"
#include "lib/popups/draw_complete.h"
#include "lib/popups/items_entry_select.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

struct LayoutTest : testing::Test {
    // These paths must stand before the engine, because members are initialised in the order of
    // declaration and the engine takes home.
    const std::string home = testing::TempDir() + "ruxi-layout", resources = home + "/own";
    Engine engine{{.headless = true, .width = 1024, .height = 768, .home = home}};  // wider than the design

    LayoutTest() {
        std::filesystem::create_directories(resources + "/assets/psd/page");
        setBaseFolders(home, resources);
    }

    Ref<LayoutNode> build(const std::string& layers) {
        // The stream is a temporary, so the file is flushed and closed at the end of this
        // statement, before the node below reads it.
        std::ofstream(resources + "/assets/psd/page/layout.json")
            << R"({"contentWidth": 1536, "contentHeight": 2048, "layout": [)" + layers + "]}";
        return createIn<LayoutNode>(stage(), "page");
    }
    // A layer of 100 by 50 in the middle of the design.
    static std::string layer(const std::string& name, const std::string& key, int order = 1) {
        return R"({"name": ")" + name + R"(", "key": ")" + key +
               R"(", "x": 768, "y": 1024, "width": 100, "height": 50, "order": )" + std::to_string(order) +
               "}";
    }
};

TEST_F(LayoutTest, LayersKeepToTheEdgesOfTheScreen) {
    // Anchors shift a layer by the gap between the design and the screen's edge. With l,r the
    // second anchor starts from the x that the first one left: L + 768 lies 1536 - (L + 768) from
    // the design's right edge, and that distance is kept from R. Spellings such as "lr" or "anchor
    // " with a space change nothing.
    const Screen area = screen();
    const struct {
        const char* anchor;
        double x, y;
    } cases[] = {
        {"", 768, 1024},
        {"anchor=l", area.L + 768, 1024},
        {"anchor=R,t", area.R - 768, area.T + 1024},
        {"anchor=b", 768, area.B - 1024},
        {"anchor=l,r", area.R - (1536 - (area.L + 768)), 1024},
        {"anchor=lr", 768, 1024},
        {"anchor =l", 768, 1024},
    };
    for (const auto& test : cases) {
        const Ref<LayoutNode> page = build(layer(std::string("a;rect=ff0000;") + test.anchor, "a"));
        EXPECT_EQ(page->getChild("a")->x, test.x) << test.anchor;
        EXPECT_EQ(page->getChild("a")->y, test.y) << test.anchor;
        page->removeSelf();
    }
    // The next screen may have another shape, while the last one still holds the layout.
    const Ref<LayoutNode> page = build(layer("a;rect=ff0000;anchor=r", "a"));
    // The new node has to take its edge from this viewport; a position remembered from the 1024 by
    // 768 window would differ.
    detail::setViewport(Viewport::forWindow(1366, 768));
    EXPECT_EQ(create<LayoutNode>("page")->getChild("a")->x, screen().R - 768);
}

TEST_F(LayoutTest, NamesSayWhatBecomesOfALayer) {
    // A higher order lies further back: b 5, d 4, a 3, e 2. Layer c is left out by load=0, and
    // twin loses to a because both have the key "a".
    const Ref<LayoutNode> page =
        build(layer("a;rect=0000ff;hide=1;hit=1", "a", 3) + "," + layer("b;placeholder=1;ext=jpg", "b", 5) +
              "," + layer("c;load=0;rect=0", "c") + "," + layer("d;rect=00ff00;bkg=1", "d", 4) + "," +
              layer("twin;rect=ffffff", "a", 1) + "," + layer("e;rect=0;extra=x=y;plain", "e", 2));
    // Back to front; of two with one key the one further back stays.
    std::string order;
    for (const Ref<DisplayObject>& child : page->children()) order += child->name;
    EXPECT_EQ(order, "bdae");

    const Ref<Rect> a = page->getChild("a").as<Rect>();
    EXPECT_EQ(a->tint, (Colour{0, 0, 1}));
    EXPECT_TRUE(!a->isVisible && a->isHitTestable);
    EXPECT_TRUE(page->getChild("b").as<Group>());
    EXPECT_EQ(page->info("b").filePath, "assets/psd/page/images/.jpg");
    EXPECT_FALSE(page->getChild("c"));
    EXPECT_EQ(page->getChild("d")->width(), screen().RW);
    // The value ends at the second equals sign, and the word "plain" without one does no harm to
    // the other settings.
    EXPECT_EQ(page->info("e").setting.get("extra"), "x");
    EXPECT_EQ(page->clone("e", *page)->width(), 100);
    // A missing last part of a path gives an empty result, as for "c" above, but a missing parent
    // on the way throws.
    EXPECT_THROW(page->getChild("nobody/e"), ProgramError);
    EXPECT_THROW(page->info("nobody"), ProgramError);
}

TEST_F(LayoutTest, AGroupIsAButtonAboutItsMiddle) {
    // This page is removed at once; it is built for the file it writes, which the manager then
    // loads into a page of its own.
    build(R"({"name": "go;button=1", "isGroup": true, "order": 1, "children": [)" +
          layer("face;rect=ff0000", "face") + "," + layer("spare;placeholder=1", "spare") + "]}")
        ->removeSelf();
    // The group has no key, so its whole name, settings included, serves as the key in the lookups
    // below.
    EXPECT_EQ(create<LayoutNode>(createLayoutJson("page"))->count(), 1);  // read before
    Context owner;
    PsdUiManager uiMgr(owner, stage(), "page");
    int releases = 0;
    uiMgr.registerButton("go;button=1", [&] { ++releases; });  // stays when another comes
    const Ref<DisplayObject> go = uiMgr.registerButton(
        "go;button=1", [&] { ++releases; }, 0.5);
    // The group sits at the middle of its content, so a child at the same design point has x = 0
    // within it.
    EXPECT_EQ(go->x, 768);
    EXPECT_EQ(uiMgr.getChild("go;button=1/spare")->x, 0);
    Play(engine).line("press 760,1020");
    // While pressed, the button shrinks to the 0.5 given above: the 100 wide face measures 50.
    EXPECT_EQ(go->contentWidth(), 50);
    Play(engine).line("release");
    // One release runs both handlers, since the second registration adds to the first.
    EXPECT_EQ(releases, 2);
    EXPECT_THROW(uiMgr.registerButton("go;button=1/face", {}), ProgramError);
}

TEST_F(LayoutTest, AnEmptyNodeTakesOneChildForEachKey) {
    const Ref<LayoutNode> node = create<LayoutNode>();
    EXPECT_TRUE(node->addChild("page", build(layer("a;rect=ff0000", "a"))));
    // The second child under a taken key is refused with a false result, and the first one stays.
    EXPECT_FALSE(node->addChild("page", create<Group>()));
    EXPECT_EQ(node->count(), 1);
    EXPECT_EQ(node->require<Rect>("page/a")->width(), 100);
    EXPECT_THROW(node->require<Group>("page/a"), ProgramError);
}

TEST_F(LayoutTest, APopupNamesTheLayerThatItMisses) {
    build(R"({"name": "root", "isGroup": true, "children": [)" + layer("close;rect=0;button=1", "close") +
          "]}");
    // A popup reads the folder that bears its name, so the deficient layout is copied under both.
    // Without options the copy takes the files directly in the folder, which is enough for
    // layout.json.
    for (const char* name : {"draw_complete", "items_entry_select"})
        std::filesystem::copy(resources + "/assets/psd/page", resources + "/assets/psd/" + name);
    const auto errorOf = [](const auto& open) -> std::string {
        try {
            open();
        } catch (const ProgramError& error) {
            return error.what();
        }
        // Without an exception the text is empty, the search finds nothing, and the expectation
        // fails.
        return "";
    };
    Context owner;
    EXPECT_NE(errorOf([&] {
                  createIn<DrawComplete>(stage(), owner, DrawCompleteOptions{});
              }).find("root/selectGroup"),
              std::string::npos);
    EXPECT_NE(errorOf([&] { createIn<ItemsEntrySelect>(stage(), owner, nullptr); }).find("root/test1"),
              std::string::npos);
}

TEST_F(LayoutTest, ABrokenLayoutIsNamed) {
    // The three texts fail at different depths: an element that is no object, an object without
    // its measures, and a bracket that breaks the JSON itself.
    for (const char* layers : {"3", R"({"name": "a"})", "]"})
        EXPECT_THROW(build(layers), ProgramError) << layers;
    EXPECT_THROW(createIn<LayoutNode>(stage(), "nothing"), ProgramError);
}

}  // namespace

}  // namespace ruxi
