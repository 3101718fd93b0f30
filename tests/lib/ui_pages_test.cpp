/*
 * Checks paged views by touching them and reading what they report. makePages builds a view at
 * 1000, 1000 whose callbacks write to the fixture: taps go to tapped, the page label to pager and
 * page turns to flips. The tests drag, let the engine advance until the page has settled, and
 * expect placeOf to give 0 for the page in the middle. The last two tests build a PageSlider and a
 * DotPager of their own.
 */
#include "lib/ui/component/managed_button.h"
#include "lib/ui/views/pagers.h"
#include "ui_fixture.h"

namespace ruxi {

namespace {

// Pages of 2 × 3 cells, 600 wide, in the middle of the screen.
struct PagesTest : UiTest {
    std::string tapped, pager;
    int flips = 0;

    Ref<PagerSlideView> makePages(int count, PagerSlideViewOptions options = {}) {
        options.width = options.height = 600;
        options.rows = 2;
        options.columns = 3;
        options.totalRecordNum = count;
        options.cellRender = [this](Group& group, const PagerSlideViewCell& cell) {
            // Each rectangle is 10 short of its cell, which leaves a gap at y 1000 between the two
            // rows, where a drag can start without touching a button.
            createIn<Rect>(group, 0, 0, cell.width - 10, cell.height - 10);
            if (cell.isBlank) return;
            component::add<component::ManagedButton>(
                group,
                {.onRelease = [this, cell] { tapped += std::to_string(cell.index) + " "; }, .tap = true});
        };
        options.pagerRender = [this](PagerSlideView& view) {
            pager = std::to_string(view.getCurrentPageNo()) + "/" + std::to_string(view.getTotalPageNum());
        };
        const Ref<PagerSlideView> pages = create<PagerSlideView>(options);
        pages->x = pages->y = 1000;
        pages->onFlip.add([this] { ++flips; });
        return pages;
    }
    // Where page `pageNo` would have its middle, relative to the view's.
    static double placeOf(PagerSlideView& pages, int pageNo) {
        // The second of a page's six cells is the middle one of the upper row, so its centre is
        // the page's: page 3 is read from cell 13. That cell must have been made.
        const PagerSlideViewCell cell = pages.cell((pageNo - 1) * 6 + 1);
        return pages.getAllCellsObject().at(cell.index)->contentBounds().centre().x - 1000;
    }
};

TEST_F(PagesTest, ADragTurnsAPageByItsLengthOrItsSpeed) {
    struct Case {
        int startPage;
        double way;
        int steps;  // ticks
        int endPage;
    };
    // In 9 ticks 60 is too short to turn a page and 120 is enough; in 2 ticks 60 is fast enough,
    // but 5 is not. The first and last pages hold, and 700 from page 1 ends on page 3.
    const Case cases[] = {
        {2, -60, 9, 2}, {2, 60, 9, 2},   {2, -120, 9, 3}, {2, 120, 9, 1}, {2, -60, 2, 3},  {2, 60, 2, 1},
        {1, 300, 9, 1}, {3, -300, 9, 3}, {1, -700, 9, 3}, {1, 0, 1, 1},   {1, -900, 9, 3}, {2, 5, 2, 2},
    };
    const Ref<PagerSlideView> pages = makePages(18);
    for (const Case& one : cases) {
        pages->swithToPageImmediatly(one.startPage);
        // Reset after the jump, so that only the drag is counted.
        flips = 0;
        press(1, {1000, 1000});  // between the cells
        for (int step = 0; step < one.steps; ++step) moveBy(1, one.way / one.steps, 0);
        lift(1);
        EXPECT_EQ(pages->getCurrentPageNo(), one.endPage) << one.startPage << " by " << one.way;
        // A pull from page 1 to page 3 is still one flip.
        EXPECT_EQ(flips, one.startPage != one.endPage);
        engine.advance(450);
        EXPECT_NEAR(placeOf(*pages, one.endPage), 0, 0.001);
        EXPECT_EQ(pager, std::to_string(one.endPage) + "/3");
    }
}

TEST_F(PagesTest, AClearedFingerIsFreeAndTurnsNothing) {
    const Ref<PagerSlideView> pages = makePages(18);
    press(1, {1000, 1000});
    moveBy(1, -200, 0);
    const TouchId id = touches().touchesOf(*pages).at(0);
    // Lifting after a pull of 200 would turn the page; clearing the finger first gives up both its
    // owner and that turn.
    pages->clearFinger(id);
    EXPECT_FALSE(touches().owner(id));
    lift(1);
    EXPECT_EQ(flips, 0);
}

TEST_F(PagesTest, ACellIsTappedUnlessTheFingerMovesOn) {
    const Ref<PagerSlideView> pages = makePages(18);
    press(1, {1000, 850});
    // 20 each way is about 28 in a straight line, still within what a tap allows.
    moveBy(1, 20, 20);
    lift(1);
    EXPECT_EQ(std::exchange(tapped, ""), "1 ");
    press(1, {1000, 850});
    moveBy(1, -31, 0);
    EXPECT_NEAR(placeOf(*pages, 1), 0, 0.001);
    moveBy(1, -1, 0);
    moveBy(1, -200, 0);
    // The 32 it took to start the drag is not made up for: the page has moved by the last 200
    // alone.
    EXPECT_NEAR(placeOf(*pages, 1), -200, 0.001);
    lift(1);
    EXPECT_EQ(tapped, "");
    EXPECT_EQ(pages->getCurrentPageNo(), 2);
}

TEST_F(PagesTest, TwoFingersDragByTheirMiddleAndSettleOneAfterTheOther) {
    const Ref<PagerSlideView> pages = makePages(18);
    press(1, {800, 1000});
    press(2, {1200, 1000});
    for (int step = 0; step < 8; ++step) {
        moveBy(1, -30, 0);
        moveBy(2, -30, 0);
    }
    EXPECT_NEAR(placeOf(*pages, 1), -240, 0.001);
    lift(1);
    EXPECT_EQ(pages->getCurrentPageNo(), 2);
    engine.advance(500);
    // The finger left behind shifts a little and rests before it goes, which must not turn a
    // second page.
    moveBy(2, -20, 0);
    engine.advance(200);
    lift(2);
    EXPECT_EQ(pages->getCurrentPageNo(), 2);
    EXPECT_EQ(flips, 1);
}

TEST_F(PagesTest, AWholeHandTurnsOnePageHoweverItIsLifted) {
    // Four pages, so that a hand that turns one too many, from 2 past 3, would be noticed.
    const Ref<PagerSlideView> pages = makePages(24);
    for (const double pause : {0, 50, 150, 300, 600})
        for (const double drift : {0, -8, 8}) {  // of the fingers that stay
            pages->swithToPageImmediatly(2);
            flips = 0;
            for (int finger = 0; finger < 3; ++finger) press(finger, {1100.0 + 50 * finger, 1000});
            for (int step = 0; step < 4; ++step)
                for (int finger = 0; finger < 3; ++finger) moveBy(finger, -50, 0);
            for (int finger = 0; finger < 3; ++finger) {
                moveBy(finger, drift, 0);
                lift(finger);
                engine.advance(pause);
            }
            engine.advance(450);
            EXPECT_NEAR(placeOf(*pages, 3), 0, 0.001) << pause << " ms, drifting " << drift;
            EXPECT_EQ(flips, 1);
        }
}

TEST_F(PagesTest, AFingerThatTravelsWithItsCellDoesNotTapIt) {
    const Ref<PagerSlideView> pages = makePages(18);
    press(1, {1000, 1000});  // between the cells
    press(2, {1000, 850});
    for (int step = 0; step < 10; ++step)
        for (const int finger : {1, 2}) moveBy(finger, -20, 0);
    // Finger 2 went along with the page and is still over its cell, so leaving the cell cannot be
    // what prevents the tap.
    lift(2);
    lift(1);
    EXPECT_EQ(tapped, "");
    EXPECT_EQ(pages->getCurrentPageNo(), 2);
}

TEST_F(PagesTest, OnlyThePageShownAndItsNeighboursHaveCells) {
    const Ref<PagerSlideView> pages = makePages(27, {.lazyLoading = true, .autoBlank = true});
    const auto shown = [&] {
        const auto& cells = pages->getAllCellsObject();
        return std::pair(cells.begin()->first, cells.rbegin()->first);
    };
    // 27 records take five pages, and blanks fill the last one up to index 29. Page 1 has a
    // neighbour on one side only, hence 0 to 11; page 4 has two, hence 12 to 29.
    EXPECT_EQ(shown(), std::pair(0, 11));
    pages->swithToPage(4);
    EXPECT_EQ(shown(), std::pair(12, 29));
    // A number out of range leads to the nearest page, here 5, and further down 0 leads to 1.
    pages->swithToPage(99);
    EXPECT_EQ(pages->getCurrentPageNo(), 5);
    EXPECT_EQ(shown(), std::pair(18, 29));
    // The last records went, and at the end all of them.
    pages->adjustCellNum(8);
    EXPECT_EQ(pager, "2/2");
    EXPECT_EQ(pages->getCellsInCurrentPage().size(), 6u);  // four of them blank
    EXPECT_NEAR(placeOf(*pages, 2), 0, 0.001);
    pages->adjustCellNum(0);
    EXPECT_EQ(pager, "1/1");
    EXPECT_TRUE(pages->getAllCellsObject().empty());
    pages->swithToPageImmediatly(0);
    EXPECT_EQ(pages->getCurrentPageNo(), 1);
}

TEST_F(PagesTest, TheSmallerGapServesBothAxes) {
    const Ref<PagerSlideView> pages =
        makePages(7, {.margins = {.top = 100}, .cellW = 180, .cellH = 100, .direction = Direction::vertical});
    // 15 between columns; 100 would fit between rows.
    const PagerSlideViewCell first = pages->cell(0), last = pages->cell(6);
    // Two rows and their gap take 215 of the 500 below the margin, whose middle is at 50. So the
    // first row lies at 50 - 57.5 = -7.5, and 142.5 is left on either side. Cell 6 opens page 2,
    // 600 further down.
    EXPECT_EQ(Vec2(first.x, first.y), Vec2(-195, -7.5));
    EXPECT_EQ(Vec2(last.x, last.y), Vec2(-195, 592.5));
    EXPECT_EQ(pages->padding(), Vec2(15, 142.5));
}

TEST_F(PagesTest, AWholeScreenOfPagesOpensWhereItWasLeftAndCountsThem) {
    int blanks = 0;
    const Ref<PageSlider> slider = create<PageSlider>(
        {.count = 7,
         .rows = 2,
         .columns = 3,
         .cellRender = [&](Group&, const PagerSlideViewCell& cell) { blanks += cell.isBlank; },
         .pageNo = 2,
         .onFlip = [this] { ++flips; }});
    engine.advance(250);
    EXPECT_EQ(slider->counter().text().text(), "2 / 2");
    // Two pages of six hold 7 records and 5 blanks.
    EXPECT_EQ(blanks, 5);
    press(1, {700, 100});
    moveBy(1, 200, 0);
    lift(1);
    engine.advance(250);
    EXPECT_EQ(slider->counter().text().text(), "1 / 2");
    EXPECT_EQ(flips, 1);
}

TEST_F(PagesTest, ADotOpensItsPage) {
    const Ref<DotPager> dots = create<DotPager>({});
    dots->x = dots->y = 500;
    int selected = 0;
    dots->onSelectPage.add([&](int pageNo) {
        selected = pageNo;
        dots->render(pageNo, 3);
    });
    dots->render(2, 3);
    EXPECT_EQ(dots->child(0)->x, -50);
    // Both taps are 60 off the pager's own height, and 490 is 40 beyond the first dot at 450, so a
    // finger need not hit a dot exactly.
    tap({610, 440});
    EXPECT_EQ(selected, 3);
    tap({490, 560});
    EXPECT_EQ(selected, 1);
}

}  // namespace

}  // namespace ruxi
