#include <set>

#include "strokes/canvas/grid_canvas.h"
#include "strokes/records/stream_painter.h"
#include "strokes_fixture.h"

namespace ruxi {

namespace {

TEST_F(StrokesTest, TapLeavesOneDabWhereItIsReleased) {
    const auto page = canvas();
    press(1, {700, 900});
    release(1, {702, 904});
    EXPECT_EQ(dabs(*page), std::vector<Vec2>({{-66, -120}}));
    EXPECT_TRUE(page->hasUnrecordedSteps());
    EXPECT_EQ(page->getFingerCount(), 0);
}

// Its list is always empty, so it tells here how many dabs its latest movement made.
struct CountingCanvas : GridCanvas {
    using GridCanvas::GridCanvas;
    void onDraw(const StampBatch& batch) override {
        GridCanvas::onDraw(batch);
        latest = batch.stamps.size();
    }
    std::size_t latest = 0;
};

TEST_F(StrokesTest, DiscsLieAFifthOfTheBrushSizeApart) {
    // To the midpoint, 20 units on, and one step beyond.
    for (const auto& [brush, size, count] : {std::tuple{discBrush(60, {}, BrushMode::draw), 60, 4},
                                             {Brush().toBaseBrush(), 60, 6},
                                             {Brush{.mode = BrushMode::erase}.toBaseBrush(), 78, 6}}) {
        const auto page = create<CountingCanvas>({400, 400, std::make_shared<BaseBrush>(brush)});
        page->isLegacy = true;
        press(1, {0, 0});
        move(1, {40, 0});
        EXPECT_EQ(page->latest, count);
        EXPECT_NEAR(brush.getSize(), size, 1e-9);
        release(1, {40, 0});
        page->removeSelf();
    }
}

TEST_F(StrokesTest, AGridCanvasPaintsOnlyWhatAFingerDrewOnIt) {
    const auto page = create<GridCanvas>({400, 400, brush});
    int painted = 0;
    page->stamped.add([&painted] { ++painted; });
    press(1, {0, 0});
    touches().cancel(1);
    EXPECT_EQ(painted, 0);

    page->isLegacy = true;
    press(1, {900, 0});
    move(1, {190, 0});  // it comes in from beside
    EXPECT_EQ(painted, 0);
    move(1, {188, 0});
    release(1, {188, 0});
    EXPECT_EQ(painted, 0);
    press(1, {0, 0});
    EXPECT_EQ(painted, 1);
    release(1, {0, 0});
    EXPECT_EQ(painted, 1);
}

TEST_F(StrokesTest, AnObjectIsPaintedAsLargeAndTurnedAsItIsShown) {
    const auto page = create<BaseCanvas>({200, 200});
    const Ref<Group> desk = create<Group>();
    page->scale(2, 4);
    page->rotate(30);
    desk->scale(3, 3);
    const Ref<Rect> shown = createIn<Rect>(*desk, 0, 0, 10, 10), own = createIn<Rect>(*page, 0, 0, 10, 10);
    page->paint(shown, page->localToContent({20, 10}));
    EXPECT_EQ(shown->rotation, -30);
    EXPECT_EQ(Vec2(shown->xScale, shown->yScale), Vec2(1.5, 0.75));
    EXPECT_LT(distance({shown->x, shown->y}, {20, 10}), 1e-9);
    page->paint(own, {});
    EXPECT_EQ(own->transform().determinant(), 1);
}

// A cancelled tap shows nothing, so there must be nothing to undo, nor to replay.
TEST_F(StrokesTest, CancelledTapLeavesNoTrace) {
    const auto page = canvas();
    press(1, {700, 900});
    touches().cancel(1);
    EXPECT_TRUE(page->isEmpty());
    const auto replay = create<MultitouchCanvas>({});
    DrawDataReader reader(stream());
    replay->drawRecordDataLocally(reader);
    EXPECT_TRUE(replay->isEmpty());
    EXPECT_TRUE(dabs(*replay).empty());
}

TEST_F(StrokesTest, ACanvasIsShownAgainFramedAndCutOff) {
    const auto page = canvas();
    EXPECT_FALSE(page->createViewContainer());
    draw(1, {600, 600}, {900, 700});
    EXPECT_TRUE(page->hasRecordedSteps(0));
    EXPECT_FALSE(page->hasRecordedSteps(1));
    EXPECT_EQ(page->createViewContainer()->contentBounds(), (Bounds{568, 568, 932, 732}));
    EXPECT_EQ(page->createTextureView()->contentBounds(), page->view()->contentBounds());
    page->scale(0.5, 0.5);
    for (const double width : {300, 200}) {
        const Ref<Container> mask = page->addDrawingMask(700, 900, width, 100);
        EXPECT_EQ(mask->contentBounds(), (Bounds{700 - width / 2, 850, 700 + width / 2, 950}));
        EXPECT_EQ(page->view()->localToContent({}), Vec2(768, 1024));
    }
}

TEST_F(StrokesTest, UndoTakesOnlyItsOwnStroke) {
    const auto page = canvas();
    press(1, {300, 300});
    press(2, {300, 900});
    for (int i = 1; i <= 20; ++i) {
        move(1, {300.0 + i * 10, 300});
        move(2, {300.0 + i * 10, 900});
    }
    release(1, {500, 300});
    release(2, {500, 900});
    const std::size_t both = dabs(*page).size();

    EXPECT_EQ(page->undo(), Undone::stroke);
    const std::vector<Vec2> left = dabs(*page);
    EXPECT_EQ(left.size() * 2, both);
    for (const Vec2 place : left) EXPECT_EQ(place.y, 300 - 1024);

    page->record();
    EXPECT_EQ(page->undo(), Undone::record);
    EXPECT_TRUE(dabs(*page).empty());
    EXPECT_EQ(page->undo(), Undone::nothing);
}

// What the page asks for stays right, though the strokes themselves are gone.
TEST_F(StrokesTest, WithoutUndoOnlyTheBoundsAreKept) {
    const Ref<MultitouchCanvas> page = canvas();
    draw(1, {400, 500}, {600, 500});
    page->record();
    page->endUndo();
    EXPECT_FALSE(page->hasUnrecordedSteps());
    for (int i = 0; i < 20; ++i) draw(1, {500.0 + i, 600}, {500.0 + i, 900});
    EXPECT_TRUE(page->hasUnrecordedSteps());
    EXPECT_EQ(page->getRecordBound(), (Bounds{400, 500, 600, 900}));
    EXPECT_EQ(page->undo(), Undone::nothing);
    EXPECT_TRUE(page->record());
    EXPECT_FALSE(page->record());
    EXPECT_EQ(page->recordCount(), 1);
    EXPECT_EQ(page->getRecordBound(), (Bounds{400, 500, 600, 900}));
    EXPECT_EQ(page->texture()->count(), 0);
}

TEST_F(StrokesTest, RecordsAreUndoneWhereverTheyStand) {
    const auto page = create<RecordCanvas>({.brush = brush});
    page->x = 768;
    page->y = 1024;
    for (int i = 0; i < 3; ++i) {
        draw(1, {100, 100.0 + i * 100}, {300, 100.0 + i * 100});
        page->record();
    }
    draw(1, {100, 400}, {300, 400});
    const RecordList before = page->getRecordData();
    page->undoTargetStep(1);
    std::set<double> rows;
    for (const Vec2 place : dabs(*page)) rows.insert(place.y + 1024);
    EXPECT_EQ(rows, std::set<double>({100, 300, 400}));
    EXPECT_EQ(page->undo(), Undone::lastPending);
    EXPECT_EQ(page->undo(), Undone::record);
    page->clear();
    EXPECT_EQ(page->undo(), Undone::record);  // its dabs are gone already
    EXPECT_TRUE(page->isEmpty());

    page->drawRecordData(before, "2.0");
    EXPECT_EQ(page->getRecordData(), before);
}

TEST_F(StrokesTest, DabsAndStrokesCanBeTakenBackApart) {
    const auto page = canvas();
    for (const double y : {100, 200, 300}) draw(1, {100, y}, {300, y});
    const std::string written = stream();
    const int batches = page->texture()->count();
    EXPECT_EQ(page->undoLayer(1, true), Undone::stroke);
    EXPECT_EQ(page->texture()->count(), batches);
    EXPECT_EQ(stream(), written);

    page->undoDraw(batches / 3 + 1);  // the forgotten stroke, and the end of the one before
    EXPECT_EQ(dabs(*page).back().y, 200 - 1024);
    EXPECT_EQ(page->undo(), Undone::stroke);
    EXPECT_EQ(page->texture()->count(), batches / 3);
}

TEST_F(StrokesTest, StrokeIsCutAtTheEdgeOfTheRegion) {
    const auto page = canvas();
    page->addDrawingRegion(500, 500, 200, 200);
    draw(1, {100, 500}, {900, 500});  // in and out
    draw(2, {100, 700}, {900, 700});  // beside it
    EXPECT_EQ(page->getRecordData().size(), 0u);
    page->record();
    EXPECT_EQ(page->getRecordData().at(0).size(), 1u);
    EXPECT_EQ(page->getRecordBound(), (Bounds{400, 500, 600, 500}));
    for (const Vec2 place : dabs(*page)) EXPECT_TRUE(place.x >= 400 - 768 && place.x <= 600 - 768);
    EXPECT_EQ(packer->takeFingerId(), 1);  // all came back
}

TEST_F(StrokesTest, AnotherDeviceCannotMakeStrokesWithoutEndAtTheEdge) {
    const auto page = canvas();
    page->addDrawingRegion(500, 500, 200, 200);
    const auto touch = [&](TouchPhase phase, double x) {
        page->touchRemote({.phase = phase, .id = {.text = "far"}, .x = x, .y = 500}, BaseBrush());
    };
    int strokes = 0;
    const Subscription counting = page->strokeEnded.subscribe([&](CanvasStroke&) { ++strokes; });
    touch(TouchPhase::began, 500);
    for (int i = 0; i < 15'000; ++i)
        for (const double x : {601, 599}) touch(TouchPhase::moved, x);
    touch(TouchPhase::ended, 500);
    EXPECT_EQ(strokes, 10'000);
    for (const TouchPhase phase : {TouchPhase::began, TouchPhase::ended}) touch(phase, 500);
    EXPECT_EQ(strokes, 10'001);
}

TEST_F(StrokesTest, StrokeEndsAlthoughTheCanvasWasLocked) {
    const auto page = canvas();
    press(1, {300, 300});
    move(1, {340, 300});
    page->setDrawable(false);
    press(2, {600, 600});
    move(1, {380, 300});
    release(1, {380, 300});
    release(2, {600, 600});
    page->record();
    ASSERT_EQ(page->recordCount(), 1);
    EXPECT_EQ(page->getRecordData()[0].size(), 1u);
    EXPECT_EQ(packer->takeFingerId(), 1);
}

TEST_F(StrokesTest, SixtyFourFingersDrawAndNoMore) {
    const auto page = canvas();
    for (long i = 1; i <= 65; ++i) press(i, {i * 20.0, 500});
    for (long i = 1; i <= 65; ++i) release(i, {i * 20.0, 500});
    page->record();
    EXPECT_EQ(page->getRecordData()[0].size(), 64u);
    EXPECT_EQ(dabs(*page).size(), 64u);
}

TEST_F(StrokesTest, FingerKeepsItsBrush) {
    const auto page = canvas();
    press(1, {300, 300});
    brush->setColor("#0000ff");
    for (int i = 1; i < 9; ++i) move(1, {300.0 + i * 10, 300});
    const StampBatch& batch = **std::get_if<std::shared_ptr<const StampBatch>>(&page->texture()->entry(0));
    EXPECT_EQ(batch.stamps[0].tint, 255u);  // red
}

TEST_F(StrokesTest, PartnersDrawWithWhatTheyHave) {
    const auto page = canvas();
    const BaseBrush blue({"brush_test04", 80, {0, 0, 1, 1}});
    const auto remote = [&](TouchPhase phase, Vec2 place) {
        return page->touchRemote({.phase = phase, .id = {.text = "7-abc"}, .x = place.x, .y = place.y}, blue);
    };
    page->setDrawable(false);
    EXPECT_FALSE(remote(TouchPhase::moved, {300, 300}));
    EXPECT_TRUE(remote(TouchPhase::began, {300, 300}));
    EXPECT_TRUE(remote(TouchPhase::began, {400, 300}));  // the first end got lost
    page->endRemoteFingers();
    EXPECT_EQ(page->getFingerCount(), 0);
    page->record();
    const RecordList records = page->getRecordData();
    ASSERT_EQ(records.at(0).size(), 2u);
    EXPECT_EQ(records[0][0].brush, blue.look());
    EXPECT_EQ(dabs(*page), std::vector<Vec2>({{-468, -724}, {-368, -724}}));

    EXPECT_TRUE(page->drawRemoteData(R"({"phase":"began","x":-20,"y":30.4,"id":"3-x"})"));
    EXPECT_TRUE(page->drawRemoteData(R"({"phase":"ended","x":-20,"y":30.4,"id":"3-x"})"));
    EXPECT_EQ(dabs(*page).back(), (Vec2{-20, 30}));
    for (const char* text :
         {"", "[]", "{}", R"({"phase":"began","x":"1","y":2,"id":"a"})",
          R"({"phase":"flown","x":1,"y":2,"id":"a"})", R"({"phase":"began","x":1,"y":2,"id":4})"})
        EXPECT_FALSE(page->drawRemoteData(text)) << text;
}

// Two layers are drawn in turn and at once, with undo on both.
TEST_F(StrokesTest, ReplayKeepsLayersApart) {
    const auto colours = canvas(2), outline = canvas(1);
    outline->setDrawable(false);
    press(1, {300, 300});
    outline->setDrawable(true);
    draw(2, {200, 600}, {600, 600});
    for (int i = 1; i <= 10; ++i) move(1, {300.0 + i * 20, 300});
    release(1, {500, 300});
    draw(2, {200, 700}, {600, 700});
    colours->undo();
    draw(2, {200, 800}, {600, 800});
    outline->record();
    outline->undo();

    const auto first = create<MultitouchCanvas>({}), second = create<MultitouchCanvas>({.layerIndex = 2});
    for (const auto& copy : {first, second}) {
        copy->x = 768;
        copy->y = 1024;
    }
    DrawDataReader reader(stream());
    StreamPainter({first, second}).paintAll(reader);
    EXPECT_EQ(dabs(*first), dabs(*outline));
    EXPECT_EQ(dabs(*second), dabs(*colours));
    EXPECT_FALSE(dabs(*first).empty());
    EXPECT_TRUE(dabs(*second).empty());

    // All on one canvas.
    const auto single = create<MultitouchCanvas>({});
    single->x = 768;
    single->y = 1024;
    DrawDataReader again(stream());
    single->drawRecordDataLocally(again);
    EXPECT_EQ(dabs(*single), dabs(*outline));
}

}  // namespace

}  // namespace ruxi
