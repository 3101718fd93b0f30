#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/display/capture.h"
#include "engine/display/touches.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/system/screen.h"
#include "strokes/drawing/canvas_manager.h"
#include "strokes/sharing/touch_event_sender.h"

namespace ruxi {

namespace {

constexpr const char* ribbon = "assets/images/scene/game/win/ribbon1.png";

struct DrawingTest : testing::Test, DrawingPage {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-drawing"}};
    Ref<CanvasManager> drawing = newManager();
    std::string heard;
    bool mayGoOn = true, isTrayMasked = false;

    Ref<CanvasManager> newManager(bool isFreeMode = false) {
        const auto manager =
            create<CanvasManager>({.drawingBounds = {0, 0, 1536, 1700}, .isFreeMode = isFreeMode},
                                  static_cast<DrawingPage&>(*this));
        manager->translate(768, 1024);
        return manager;
    }
    void hide() override { heard += 'h'; }
    void show(double delay) override { heard += delay > 0 ? 'S' : 's'; }
    void quickSave() override { heard += 'k'; }
    void activateColorPannelMask() override { isTrayMasked = true; }
    void deactivateColorPannelMask() override { isTrayMasked = false; }
    bool showNextStep() override { return mayGoOn; }

    void draw(Vec2 from, Vec2 to, long finger = 1) {
        touches().press(finger, from, 0);
        for (int i = 1; i <= 10; ++i) touches().move(finger, from + (to - from) * (i / 10.0), 0);
        touches().release(finger, to, 0);
    }
    Ref<Sticker> stick(Vec2 place, const char* typeName = "all") {
        const auto sticker = create<Sticker>("a ribbon", ribbon);
        sticker->translate(place.x, place.y);
        sticker->typeName = typeName;
        drawing->addAttachment(sticker);
        return sticker;
    }
};

TEST_F(DrawingTest, AFinishedDrawingIsRestoredWithAllThatLiesOnIt) {
    const Ref<DrawDataPacker> packer = packStream();
    drawing->outlineCanvas().setPacker(packer);
    drawing->brush() = BaseBrush({"brush_test04", 60, {1, 0, 0, 1}});
    draw({600, 600}, {900, 600});
    const Ref<Sticker> sticker = stick({1000, 700});
    sticker->xScale = -2;
    sticker->rotation = 30;
    drawing->setPaintReady(true);
    drawing->prepareToDraw();
    const DrawingInfo info = drawing->toData();
    EXPECT_EQ(info.paintBounds, (Bounds{600, 600, 900, 600}));

    makeFolder("data/a");
    saveFile("data/a/data.json", encodeJson({{"info", toJson(info)}, {"fromTpl", "cat"}, {"editTimes", 2}}));
    for (const int layer : {1, 2})
        EXPECT_TRUE(saveCanvas(*(layer == 1 ? drawing->outlineCanvas() : drawing->colorCanvas()).texture(),
                               "data/a/" + std::to_string(layer) + ".png"));
    const std::optional<Pixels> before = capturePixels(*drawing->outlineCanvas().texture());
    drawing->removeSelf();

    drawing = newManager();
    ASSERT_TRUE(drawing->edit("data/a/", Folder::documents, false));
    EXPECT_EQ(drawing->fromTpl, "cat");
    DrawDataReader reader(packer->stream());
    drawing->drawRecordDataLocally(reader, true);
    EXPECT_EQ(capturePixels(*drawing->outlineCanvas().texture())->rgba, before->rgba);
    EXPECT_EQ(encodeJson(toJson(drawing->toData())["layout"]), encodeJson(toJson(info)["layout"]));
    EXPECT_FALSE(drawing->hasNoRecord());

    // A drawing under way has strokes only.
    const Ref<CanvasManager> other = newManager();
    EXPECT_FALSE(other->edit("data/a/", Folder::documents, true));
    EXPECT_EQ(other->getAttachmentCount(), 1);
    EXPECT_EQ(other->outlineCanvas().texture()->count(), 0);
    deleteFile("data/a/2.png");
    EXPECT_FALSE(newManager()->edit("data/a/", Folder::documents, false));
    EXPECT_FALSE(newManager()->edit("data/none/", Folder::documents, false));
}

TEST_F(DrawingTest, OtherDevicesDrawWithTheirOwnBrushes) {
    const auto tell = [this](TouchPhase phase, const char* id, Vec2 place, const char* brush, int layer) {
        return drawing->drawRemoteData(
            encodeTouch({phase, {.text = id}, place, BrushLook{brush, 40, {0, 0, 1, 1}}, layer}));
    };
    EXPECT_FALSE(tell(TouchPhase::moved, "1-a", {100, 100}, "brush_test04", 1));  // before it began
    for (int i = 0; i < 20; ++i) {
        const TouchPhase phase = i == 0 ? TouchPhase::began : TouchPhase::moved;
        EXPECT_TRUE(tell(phase, "1-a", {100.0 + i * 10, 100}, "brush_test04", 1));
        EXPECT_TRUE(tell(phase, "2-a", {100.0 + i * 10, 200}, "brush_test06", 2));
    }
    EXPECT_TRUE(tell(TouchPhase::ended, "1-a", {300, 100}, "brush_test04", 1));
    EXPECT_TRUE(drawing->colorCanvas().isEmpty());
    drawing->endRemoteFingers();
    const NewRecords records = drawing->recordAll();
    ASSERT_TRUE(records.outline && records.color);
    EXPECT_EQ(records.outline->at(0)->step.brush.name, "brush_test04");
    EXPECT_EQ(records.color->at(0)->step.brush.name, "brush_test06");
    EXPECT_FALSE(drawing->drawRemoteData("{\"phase\":\"began\"}"));
}

TEST_F(DrawingTest, APartnersFingerDoesNotKeepTheTrayMasked) {
    drawing->removeSelf();
    drawing = newManager(true);
    drawing->drawRemoteData(encodeTouch({TouchPhase::began, {.text = "1-a"}, {100, 100}}));
    touches().press(2, {900, 900}, 0);
    draw({300, 300}, {600, 300});
    EXPECT_TRUE(isTrayMasked);
    touches().release(2, {900, 900}, 0);
    EXPECT_FALSE(isTrayMasked);
}

TEST_F(DrawingTest, OneListenerHearsBothCanvases) {
    drawing->colorCanvas().signals().onTouch.add([this](const TouchEvent& event, int layer) {
        if (event.phase == TouchPhase::began) heard += std::to_string(layer);
    });
    drawing->signals().onDrawRelease.add([this](CanvasStroke&) { heard += 'r'; });
    for (const int layer : {1, 2}) {
        drawing->setCurrentCanvas(layer);
        drawing->setDrawable(true);
        draw({300, 300}, {600, 300});
    }
    touches().press(1, {300, 300}, 0);
    touches().move(1, {400, 300}, 0);
    touches().move(1, {500, 300}, 0);
    drawing->removeSelf();
    EXPECT_EQ(heard, "1r2r2");
}

TEST_F(DrawingTest, RecordsAreDrawnOnTheirCanvasesAndFramed) {
    const StrokeStep outline{{{500, 500}, {700, 500}}, {"brush_test02", 10}};
    const StrokeStep colour{{{-300, 900}}, {"brush_test06", 40}};
    drawing->drawRecordData({RecordList{{outline}}, RecordList{{colour}}});
    EXPECT_EQ(drawing->outlineCanvas().getRecordData().at(0).at(0).brush, outline.brush);
    EXPECT_EQ(drawing->colorCanvas().getRecordData().at(0).at(0).points, colour.points);
    drawing->scale(0.5, 0.5);
    EXPECT_EQ(drawing->getRecordBoundWithTransform({.ignoreScale = true}), (Bounds{-300, 500, 700, 900}));
    const Ref<Container> frame = drawing->prepareToSave();
    EXPECT_EQ((Vec2{frame->x, frame->y}), (Vec2{768 - 284, 1024 - 162}));
    EXPECT_EQ((Vec2{frame->width(), frame->height()}), (Vec2{500 + 64, 200 + 64}));
}

TEST_F(DrawingTest, ADemonstrationPlaysBetweenTheTwoCanvases) {
    const Ref<Group> player = create<Group>(900, 900);
    drawing->scale(0.5, 0.5);
    drawing->addPlayerToMiddleLayer(player);
    const Group& body = *player->parent();
    EXPECT_EQ(player->localToContent({}), Vec2(900, 900));
    EXPECT_GT(body.indexOf(player.get()), body.indexOf(&drawing->colorCanvas()));
    EXPECT_LT(body.indexOf(player.get()), body.indexOf(&drawing->outlineCanvas()));
    draw({500, 700}, {700, 700});
    const NewRecords records = drawing->record();
    EXPECT_EQ(records.outline ? records.outline->size() : records.color->size(), 1u);
}

TEST_F(DrawingTest, StickersAndStrokesTakeTurns) {
    draw({700, 100}, {800, 1650});
    drawing->prepareToColor();
    const Ref<Sticker> first = stick({300, 300}, "spine"), second = stick({400, 300}),
                       third = stick({500, 300}, "spine");
    EXPECT_EQ(drawing->getLatestAttachment(), third);
    EXPECT_EQ(drawing->getPrevAttachment(third.get()), first);
    EXPECT_EQ(drawing->getPrevAttachment(), second);
    EXPECT_EQ(drawing->getAttachmentsCountByType("spine"), 2);
    EXPECT_EQ(drawing->getRecordBound({.noStickers = true}), (Bounds{700, 100, 800, 1650}));

    int drags = 0;
    drawing->replaceAttachmentsTouchListener(
        [&](Sticker&) { return [&](TouchEvent&) { return ++drags > 0; }; });
    drawing->prepareToDraw();
    engine.advance(400);
    draw({300, 300}, {300, 500});
    EXPECT_EQ(drags, 0);
    drawing->prepareToAttach();
    engine.advance(400);
    // It shrank onto its lower edge, up to 300 above the tray.
    const Bounds smaller = drawing->getRecordBoundWithTransform({.noStickers = true});
    EXPECT_NEAR(smaller.yMax, 1650, 1);
    EXPECT_NEAR(smaller.height(), 1400, 1);
    const StrokeRecord before = *drawing->recordAll().outline;
    const Vec2 place = first->localToContent({});
    draw(place, place);
    EXPECT_EQ(drags, 2);
    EXPECT_FALSE(drawing->recordAll().outline);
    drawing->prepareToDraw();
    engine.advance(400);
    EXPECT_EQ(drawing->xScale, 1);
}

TEST_F(DrawingTest, ToolsMakeRoomForStrokes) {
    drawing->cleanTheWorkspaceWhenDrawing();
    draw({300, 300}, {600, 300});
    EXPECT_EQ(heard, "hsk");
    touches().press(1, {300, 300}, 0);
    for (int i = 0; i < 30; ++i) {
        touches().move(1, {300.0 + i * 10, 400}, 0);
        engine.tick();
    }
    touches().release(1, {600, 400}, 0);
    EXPECT_EQ(heard, "hskhSk");
    touches().press(1, {300, 300}, 0);
    drawing->removeSelf();  // in the middle of a stroke
    EXPECT_EQ(heard, "hskhSk");
}

TEST_F(DrawingTest, TheWayOnIsOfferedFiveSecondsAfterTheFirstStroke) {
    drawing->removeSelf();
    drawing = newManager(true);
    engine.advance(6000);
    mayGoOn = false;
    draw({300, 300}, {600, 300});
    engine.advance(4000);
    drawing->prepareToAttach();  // does not count
    engine.advance(4000);
    drawing->prepareToDraw();
    engine.advance(900);
    EXPECT_FALSE(drawing->toData().bounds);
    mayGoOn = true;
    engine.advance(200);
    drawing->prepareToDraw();
    EXPECT_TRUE(drawing->toData().bounds);
}

TEST_F(DrawingTest, ThePictureHoldsTheWholeDrawingWhateverIsShown) {
    EXPECT_FALSE(drawing->createPicture());
    drawing->brush() = BaseBrush({"default", 60, {1, 0, 0, 1}});
    draw({600, 600}, {900, 600});
    stick({900, 800});
    const std::optional<Pixels> before = capturePixels(*drawing->createPicture());
    drawing->prepareToDraw();  // hides stickers
    drawing->setBrushMode(BrushMode::erase);
    drawing->scale(0.3, 0.3);
    const std::optional<Pixels> after = capturePixels(*drawing->createPicture());
    EXPECT_EQ(before->rgba, after->rgba);
    const PictureSize size = *recordedSize(ribbon);
    EXPECT_EQ(before->width, std::ceil(300 + size.width / 2 + 64));
    const auto at = [&](int x, int y) { return before->rgba[(y * before->width + x) * 4 + 3]; };
    EXPECT_EQ(at(32 + 100, 32), 255);
    EXPECT_EQ(at(32 + 100, 32 + 100), 0);
    EXPECT_GT(at(32 + 300, 32 + 200), 0);
}

// They get there where the sheet was made smaller, to leave room for them.
TEST_F(DrawingTest, ThePictureHasTheStickersBesideTheWidestSheetToo) {
    const double left = -1800, right = 3300, y = 800;
    stick({left, y});
    stick({right, y});
    const std::optional<Pixels> picture = capturePixels(*drawing->createPicture());
    const double start = left - recordedSize(ribbon)->width / 2.0 - 32;
    const double pixelsPerUnit = picture->width / (left + right - 2 * start);
    for (const double x : {left, right}) {
        const int column = static_cast<int>((x - start) * pixelsPerUnit);
        const int row = static_cast<int>((y + 32) * pixelsPerUnit);
        EXPECT_GT(picture->rgba[(row * picture->width + column) * 4 + 3], 0) << x;
    }
}

// Children's drawings hold these words for as long as they are kept.
TEST(DrawingInfo, WhatAnOldDocumentSaysMeansTheSameForEver) {
    const DrawingInfo info = readDrawingInfo(*decodeJson(R"({
        "layout": {"canvas": [{"wh": [3643, 2048]}],
                   "attachments": [{"name": "cat", "filename": "cat.png",
                                    "transform": {"position": [9, 56], "scale": [-0.8, 0.8], "rotation": 30}}]},
        "picturedBytes": 77})")
                                                  .value);
    EXPECT_EQ(info.canvasSize, (Vec2{3643, 2048}));
    ASSERT_EQ(info.attachments.size(), 1u);
    EXPECT_EQ(info.attachments[0].name, "cat");
    EXPECT_EQ(info.attachments[0].filename, "cat.png");
    const Placement& cat = info.attachments[0].transform;
    EXPECT_EQ(cat.position, (Vec2{9, 56}));
    EXPECT_EQ(cat.scale, (Vec2{-0.8, 0.8}));
    EXPECT_EQ(cat.rotation, 30);
    EXPECT_EQ(info.picturedBytes, 77u);
}

TEST(DrawingInfo, TakesNothingOddFromOutside) {
    const DrawingInfo info = readDrawingInfo(*decodeJson(R"({
        "drawFile": "../../saved.data_c", "courseFile": "/etc/passwd", "version": 7, "type": null,
        "bounds": {"xMin": 5, "xMax": -5, "yMin": 0, "yMax": 1e300},
        "layout": {"canvas": [{"wh": [1e9, -4]}], "photos": 5, "attachments": [3, null, {
            "name": [], "filename": "a.png", "isAlarm": true,
            "transform": {"position": [1e300], "scale": [0, -1e-30], "rotation": 1e300}}]}})")
                                                  .value);
    EXPECT_EQ(info.drawFile, "draw.pack");
    EXPECT_EQ(info.courseFile, "");
    EXPECT_EQ(info.version, "2.0");
    EXPECT_FALSE(info.bounds);
    EXPECT_EQ(info.canvasSize, (Vec2{4096, 1}));
    ASSERT_EQ(info.attachments.size(), 1u);
    const Placement& placement = info.attachments[0].transform;
    EXPECT_TRUE(info.attachments[0].isAlarm);
    EXPECT_EQ(placement.position, Vec2());
    EXPECT_EQ(placement.scale, (Vec2{0.01, -0.01}));
    EXPECT_LE(std::abs(placement.rotation), 180);
}

}  // namespace

}  // namespace ruxi
