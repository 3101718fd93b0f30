#include <gtest/gtest.h>

#include <sstream>

#include "app/car/painting/wheel_picker.h"
#include "app/tools/brush_preview.h"
#include "app/tools/brush_size.h"
#include "app/tools/outline_group.h"
#include "app/tools/worktable.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/base/start_failure.h"
#include "engine/display/touches.h"
#include "lib/system/screen.h"
#include "strokes/drawing/wheel.h"

namespace ruxi {

namespace {

struct Page : Group, ToolPage {
    Context scene;
    DrawingSound sounds;
    Ref<CanvasManager> canvas;
    Ref<Worktable> tray;
    Ref<Group> carried;
    int saves = 0;

    Context& context() override { return scene; }
    DrawingSound& sound() override { return sounds; }
    Group& top() override { return *carried; }
    void quickSave() override { ++saves; }

    void build() override {
        canvas = createIn<CanvasManager>(*this, {.drawingBounds = Worktable::drawingBounds()}, *this);
        canvas->translate(screen().CX, screen().CY);
        tray = createIn<Worktable>(*this, *this, *canvas);
        carried = createIn<Group>(*this);
    }
    void prepareToDraw() {
        tray->prepareToDraw();
        canvas->prepareToDraw();
    }
    void prepareToAttach() {
        tray->prepareToAttach();
        canvas->prepareToAttach();
    }
};

struct ToolsTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-tools"}};
    Ref<Page> page = create<Page>();

    ToolsTest() {
        page->prepareToDraw();
        engine.advance(1600);  // the rows roll in
    }
    void attach() {
        page->prepareToAttach();
        engine.advance(400);  // the drawing makes room
    }
    void play(const std::string& text) {
        std::istringstream lines(text);
        ASSERT_EQ(Play(engine).run(lines), 0);
    }
    std::vector<Ref<Sticker>> stickers() const { return page->canvas->attachments(); }
    // What the next stroke of a finger is drawn with, and on which canvas.
    struct Drawn {
        int layer = 0;
        std::string brush;
        Colour color;
        double size = 0;  // as a share of the brush's own
    };
    Drawn drawn() {
        Drawn result;
        const ListenerId id = page->canvas->signals().onDrawRelease.add([&](CanvasStroke& stroke) {
            const BrushLook& look = stroke.step.brush;
            result = {stroke.layer, look.name, look.color, look.size / findBrushPreset(look.name).size};
        });
        play("drag 300,600 900,700 over 200ms");
        page->canvas->signals().onDrawRelease.remove(id);
        return result;
    }
};

TEST(BrushSizeTest, OutlinesStayThinWhileColoursGetThick) {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-tools"}};
    struct Case {
        double slider, outline, color;
    };
    for (const auto& [slider, outline, color] :
         {Case{0, 0.2, 0.4}, {0.35, 0.2, 0.8}, {0.5, 0.2, 0.8}, {0.6, 0.32, 1}, {1, 0.48, 1.36}}) {
        EXPECT_NEAR(brushSizeScale(slider, true), outline, 1e-9) << slider;
        EXPECT_NEAR(brushSizeScale(slider, false), color, 1e-9) << slider;
    }
}

TEST(CrayonTest, OneThatDrawingsWouldNotKeepStopsTheStart) {
    EXPECT_TRUE(checkCrayons());
    EXPECT_FALSE(checkCrayons({"brush_test04", "brush_stars1"}));
    EXPECT_NE(startFailure().find("the crayon brush_stars1: give it a number in"), std::string::npos);
}

TEST_F(ToolsTest, EachCrayonKeepsItsColourWhileTheOtherOneDraws) {
    play("tap \"#8f5b2f\"");
    const Drawn line = drawn();
    EXPECT_EQ(line.layer, 1);
    EXPECT_EQ(line.brush, "brush_test04");
    EXPECT_EQ(line.color, Colour::fromHex("8f5b2f"));
    EXPECT_NEAR(line.size, 0.2, 0.01);

    play("tap \"icon-2\"");
    const Drawn patch = drawn();
    EXPECT_EQ(patch.layer, 2);
    EXPECT_EQ(patch.brush, "brush_test06");
    EXPECT_EQ(patch.color, Colour::fromHex("8b8680"));
    EXPECT_NEAR(patch.size, 1, 0.01);

    play("tap \"eraser2\"");
    EXPECT_EQ(drawn().brush, "brushEraser");
    EXPECT_LT(page->canvas->outlineCanvas().alpha, 1) << "the other canvas is safe, and looks so";

    play("tap \"icon-1\"");
    EXPECT_EQ(drawn().color, line.color);
    play("tap \"icon-2\"");
    EXPECT_EQ(drawn().brush, "brushEraser") << "it was still in the hand";
    play("tap \"#181519\"");
    EXPECT_EQ(drawn().brush, "brush_test06");
}

// While one crayon is rubbed out the lines of the other one are pale.
TEST_F(ToolsTest, BesideStickersAllLinesHaveTheirFullColour) {
    play("tap \"eraser1\"");
    EXPECT_LT(page->canvas->colorCanvas().alpha, 1);
    attach();
    EXPECT_EQ(page->canvas->colorCanvas().alpha, 1);
    page->prepareToDraw();
    EXPECT_LT(page->canvas->colorCanvas().alpha, 1);
}

TEST_F(ToolsTest, TheCrayonsCanBeLentToAWheel) {
    const Ref<CanvasManager> wheel = createIn<CanvasManager>(*page, {.width = 800, .height = 800}, *page);
    wheel->translate(600, 650);
    page->tray->prepareToDrawWheel(*wheel);
    play("tap \"#8f5b2f\"");
    EXPECT_EQ(drawn().layer, 0);
    EXPECT_FALSE(wheel->hasNoRecord());

    page->tray->onCloseDrawWheel(*page->canvas);
    wheel->removeSelf();
    EXPECT_EQ(drawn().color, Colour::fromHex("8f5b2f"));
    EXPECT_EQ(page->indexOf(page->tray.get()), 1);
}

TEST_F(ToolsTest, AWheelIsResizedInStepsAndStaysOnTheGround) {
    const Ref<Wheel> wheel = create<Wheel>({"07", "assets/images/scene/draw/wheels/07.png", 0, true});
    wheel->translate(700, 1200);
    WheelRack rack = page->canvas->wheels();
    rack.addAttachment(wheel);
    EXPECT_EQ(rack.getAllWheels().size(), 1u);
    const double ground = wheel->contentBounds().yMax;
    int changes = 0;
    const Ref<car::WheelManager> manager =
        createIn<car::WheelManager>(*page, page->scene, rack, [&changes] { ++changes; });
    page->tray->prepareToWheel(*manager);
    engine.advance(200);
    EXPECT_FALSE(page->slider->isVisible);
    play("expect no \"eraser1\"\ndrag \"scale\" 1536,2048 over 200ms");
    EXPECT_NEAR(wheel->xScale, 1 + 0.9375 * 0.95, 1e-9);
    EXPECT_NEAR(wheel->contentBounds().yMax, ground, 1e-6);
    EXPECT_EQ(changes, 1);

    wheel->setScaleValue(-1);
    page->tray->prepareToWheel(*manager);
    const double leftEnd = findShown("scale")->worldPlace().x;
    play("drag \"scale\" 0,2048 over 200ms");
    EXPECT_NEAR(findShown("scale")->worldPlace().x, leftEnd, 1e-6) << "the knob follows the wheel's range";
}

TEST_F(ToolsTest, ForFramesTheTrayIsEmptyAndAfterwardsHasItsTabsAsTheyWere) {
    std::vector<std::pair<Worktable::Mode, int>> chosen;
    page->tray->onSelectTab.add(
        [&chosen](Worktable::Mode mode, int index) { chosen.emplace_back(mode, index); });
    play("tap \"icon-2\"\ntap \"icon-2\"");
    attach();
    play("drag \"bow\" 700,800 over 300ms\ntap \"paster-4\"\nwait 400ms");
    EXPECT_EQ(chosen, (decltype(chosen){{Worktable::Mode::draw, 1}, {Worktable::Mode::attach, 3}}));

    page->tray->prepareToFrame();
    engine.advance(400);
    for (const char* control :
         {"icon-1", "paster-1", "size", "scale", "eraser2", "abc_heart", "color-red", "flipx"})
        EXPECT_FALSE(findTouchable(control)) << control;

    page->tray->selectByIndex(Worktable::Mode::attach, 2);
    engine.advance(400);
    EXPECT_TRUE(findTouchable("cat"));
    EXPECT_THROW(page->tray->selectByIndex(Worktable::Mode::draw, 2), ProgramError);
    page->prepareToDraw();
    EXPECT_EQ(drawn().layer, 2);
}

TEST_F(ToolsTest, EachGroupOfColoursRemembersItsOwn) {
    page->tray->isVisible = false;
    const std::vector<Palette> groups{{"1.png", {{"#110000"}, {"#220000"}}},
                                      {"1.png", {{"#000011"}, {.color = "#000022", .selected = true}}}};
    const Ref<ColorPicker> picker = createIn<ColorPicker>(*page, *page->canvas, Crayon::outline, groups);
    picker->translate(screen().CX, screen().B - 128);
    play("expect no \"#000022\"\ntap \"#220000\"\ntap \"eraser1\"");
    picker->selectColorGroup(7);
    EXPECT_FALSE(findShown("#220000"));
    EXPECT_EQ(drawn().color, Colour::fromHex("000022"));
    picker->selectColorGroup(0);
    EXPECT_EQ(drawn().color, Colour::fromHex("220000"));
}

TEST_F(ToolsTest, AStickerWithoutOutlineScalesAndTakesItsGroundLineAlong) {
    const Ref<OutlineGroup> cat =
        createIn<OutlineGroup>(*page, "cat", "assets/images/scene/draw/export/pasters/cat.png",
                               OutlineGroupOptions{.noOutline = true});
    const double height = cat->contentHeight();
    cat->setOutlineVisible(true);
    cat->setScaleValue(1);
    EXPECT_EQ(cat->count(), 1);
    cat->updateCalibrateLine(true, *page->carried);
    EXPECT_NEAR(page->carried->contentBounds().yMin, 1.6 * height / 2, 1e-6);
    cat->removeSelf();
    EXPECT_EQ(page->carried->count(), 0);
}

TEST_F(ToolsTest, AStickerThatIsHeldWhileThePageTurnsBringsNoButtonsToTheCrayons) {
    attach();
    play("press \"bow\"\nmove 200,1700\nmove 300,900");
    page->prepareToDraw();
    play("move 400,900\nrelease\nwait 500ms");
    EXPECT_EQ(page->carried->count(), 0);
    EXPECT_FALSE(findTouchable("flipx"));
    EXPECT_FALSE(findShown("bow"));
}

TEST_F(ToolsTest, TheSliderSetsTheSizeAndShowsIt) {
    play("press \"size\"");
    engine.advance(300);
    EXPECT_TRUE(findShown("bubble"));
    play("move 1050,1724\nmove 1400,1724\nrelease");
    engine.advance(300);
    EXPECT_NEAR(drawn().size, 0.48, 0.01);
}

TEST_F(ToolsTest, AStickerStaysOnTheDrawingAndVanishesElsewhere) {
    attach();
    play("tap \"paster-3\"\ndrag \"cat\" 700,800 over 300ms");
    ASSERT_EQ(stickers().size(), 1u);
    const Ref<Sticker> cat = stickers()[0];
    EXPECT_EQ(cat->toRecord().filename, "assets/images/scene/draw/export/pasters/cat.png");
    EXPECT_NEAR(cat->worldPlace().x, 700, 20);
    EXPECT_NEAR(cat->worldPlace().y, 800, 20);
    EXPECT_EQ(page->saves, 1) << "it is kept at once";

    // Half over the edge it slides back in.
    play("drag 700,800 1530,800 over 300ms\nwait 300ms");
    EXPECT_LE(cat->contentBounds().xMax, screen().R + 0.01);
    EXPECT_EQ(page->saves, 3) << "and once more where it came to rest";

    play("drag 1400,800 700,1950 over 300ms");
    EXPECT_TRUE(cat->isRemoved());
    EXPECT_TRUE(stickers().empty());
    EXPECT_EQ(page->saves, 4);
}

// As when it slides back into the drawing.
TEST_F(ToolsTest, AStickerStaysUnderTheFingerThatHoldsIt) {
    attach();
    play("drag \"bow\" 1530,800 over 300ms\npress 1500,800\nmove 1400,800\nwait 300ms\nmove 900,700");
    const Vec2 held = stickers().at(0)->worldPlace();
    EXPECT_NEAR(held.x, 930, 20);
    play("move 1530,800\npress \"flipx\" finger 2\nrelease finger 2\nwait 300ms\nmove 900,700");
    EXPECT_NEAR(stickers().at(0)->worldPlace().x, held.x, 1);
    play("release");
}

TEST_F(ToolsTest, OneStickerIsPulledOutAtATimeAndNoLostFingerBlocksTheNext) {
    attach();
    play("press \"bow\"\nmove 200,1700\nmove 300,900");
    EXPECT_EQ(page->carried->count(), 1);
    play("press \"star\" finger 2\nmove 700,1700 finger 2\nmove 700,900 finger 2\nrelease finger 2");
    EXPECT_EQ(page->carried->count(), 1);

    touches().silence();  // as when something covers the screen for good
    play("release\ndrag \"star\" 700,900 over 300ms");
    EXPECT_EQ(stickers().size(), 1u);
}

TEST_F(ToolsTest, StickersAreTurnedMirroredAndResized) {
    attach();
    play("drag \"bow\" 700,800 over 300ms\nwait 400ms");
    const Ref<Sticker> bow = stickers().at(0);

    play("press \"rota-right\"");
    engine.advance(500);
    EXPECT_NEAR(bow->rotation, 24, 2);
    const double turned = bow->rotation;
    play("press \"rota\" finger 2");
    engine.advance(250);
    EXPECT_NEAR(bow->rotation, turned - 12, 2) << "the later button turns";
    play("release finger 2");
    const double left = bow->rotation;
    engine.advance(250);
    EXPECT_EQ(bow->rotation, left) << "although the other one is still held";
    play("release\ntap \"flipx\"");
    EXPECT_EQ(bow->xScale, -1);
    EXPECT_EQ(bow->rotation, -left);

    play("drag \"scale\" 1125,1724 1500,1724 over 200ms");
    EXPECT_NEAR(bow->xScale, -1.6, 1e-9);
    EXPECT_NEAR(bow->yScale, 1.6, 1e-9);
    play("drag \"scale\" 1000,1724 500,1724 over 200ms");
    EXPECT_NEAR(bow->xScale, -0.5, 1e-9);
}

TEST_F(ToolsTest, OfTooManyStickersTheOneBeforeGoes) {
    const auto add = [&](const char* typeName) {
        const Ref<Sticker> sticker =
            page->newSticker(*page->carried, "bow", "assets/images/scene/draw/export/pasters/bow.png");
        sticker->typeName = typeName;
        sticker->translate(700, 700);
        page->canvas->addAttachment(sticker);
        page->prepareToAttach();
        return sticker;
    };
    const Ref<Sticker> spine = add("spine");
    for (int i = 0; i < 7; ++i) add("spine");
    const Ref<Sticker> plain = add("all");
    const Ref<Sticker> eighth = stickers()[7];
    add("spine");
    EXPECT_TRUE(eighth->isRemoved()) << "the nearest of its type";
    EXPECT_FALSE(spine->isRemoved());
    EXPECT_FALSE(plain->isRemoved());

    for (std::size_t count = stickers().size(); count < 30; ++count) add("all");
    ASSERT_EQ(stickers().size(), 30u);
    const Ref<Sticker> last = stickers().back(), next = add("all");
    EXPECT_EQ(stickers().size(), 30u);
    EXPECT_TRUE(last->isRemoved());
    EXPECT_FALSE(next->isRemoved());
}

TEST_F(ToolsTest, TheSampleOfAThickHeartIsAHeart) {
    BaseBrush thick;
    thick.loadPreset(findBrushPreset("brush_hearts"));
    thick.setSizeScale(1.5);
    thick.setColor("#e00031");
    const Ref<BrushPreview> sample = create<BrushPreview>(thick, 100, 100);
    const auto colourAt = [this](Vec2 place) {
        const Pixels picture = engine.picture();
        const auto pixel = picture.rgba.begin() + 4 * (int(place.y / 2) * picture.width + int(place.x / 2));
        return std::vector(pixel, pixel + 4);
    };
    const Vec2 middle{768, 700}, corner{723, 655};
    sample->translate(middle.x, middle.y);
    const auto paper = colourAt(corner);
    sample->refresh();
    EXPECT_NE(colourAt(middle), paper);
    EXPECT_EQ(colourAt(corner), paper);
}

TEST_F(ToolsTest, LettersComeInTheColourOfTheChosenCard) {
    attach();
    play("tap \"paster-4\"\nwait 400ms\ntap \"color-red\"\ntap \"color-blue\"\nwait 100ms");
    play("drag \"abc_blue_b\" 700,800 over 300ms");
    EXPECT_EQ(stickers().at(0)->name, "abc_blue_b");
    play("tap \"color-white\"");
    EXPECT_EQ(stickers().at(0)->name, "abc_blue_b") << "what lies on the drawing stays";
    EXPECT_TRUE(findShown("abc_white_b"));
    EXPECT_TRUE(findShown("abc_heart")) << "it has one colour only";

    page->prepareToDraw();
    engine.advance(400);
    EXPECT_FALSE(findTouchable("color-red"));
}

TEST_F(ToolsTest, StickersOfAReopenedDrawingCanBeDragged) {
    const Ref<Sticker> old =
        page->newSticker(*page->carried, "bow", "assets/images/scene/draw/export/pasters/bow.png");
    old->translate(400, 500);
    page->canvas->addAttachment(old);
    page->tray->adoptAttachments();
    attach();
    const Vec2 place = old->worldPlace();
    play("drag " + std::to_string(place.x) + "," + std::to_string(place.y) + " 900,700 over 300ms");
    EXPECT_NEAR(old->worldPlace().x, 900, 20);
    EXPECT_TRUE(findTouchable("flipx"));
}

TEST_F(ToolsTest, APageThatGoesTakesItsToolsAlong) {
    int left = 0;
    // The first one makes what lasts for the whole run.
    for (const bool isFirst : {true, false}) {
        attach();
        play("drag \"bow\" 700,800 over 300ms\nwait 400ms\npress \"rota\"");
        play("press \"star\" finger 2\nmove 700,1700 finger 2\nmove 700,900 finger 2");
        const int saves = page->saves;
        page->removeSelf();
        EXPECT_EQ(page->saves, saves) << "it is too late to keep anything";
        page = nullptr;
        engine.advance(500);
        touches().cancelAll();
        if (isFirst) {
            left = RefCounted::liveObjects();
            page = create<Page>();
            engine.advance(1600);
        }
    }
    EXPECT_EQ(RefCounted::liveObjects(), left);
}

}  // namespace

}  // namespace ruxi
