/*
 * Sets up a tracing exercise and two ways to replay what was drawn. Canvas and course character
 * share one grid: the character's cells are gathered in courseCells_ at the start, and the score
 * compares them with the cells of the drawing. Both replays go through finishDrawing, which closes
 * the drawing and hands over its stream, either to a ready-made player or to a reader and painter
 * driven by a frame subscription. The canvas has to exist first, because the character, the
 * buttons and the popup all use it.
 */
#include "devtools/experiments/multitouch_bench.h"

#include "app/courses/spine_record.h"
#include "app/ui/corner_buttons.h"
#include "app/ui/two_device/result_popup.h"
#include "devtools/experiments/helpers.h"
#include "engine/display/helpers.h"
#include "engine/files/file.h"
#include "engine/time/frames.h"
#include "lib/graphics/display.h"
#include "lib/start/debug_overlay.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/component/button.h"
#include "lib/ui/widget.h"
#include "strokes/replay/multitouch_canvas_player.h"

namespace ruxi::devtools {

namespace {

// cellSize is the side of a grid cell. roleMargin is taken off the whole width and the whole
// height, so a screen 1024 wide leaves a box of 824 for the character.
constexpr double cellSize = 15, roleMargin = 200;
constexpr int recordsPerTick = 5;

Vec2 centre() {
    return {screen().CX, screen().CY};
}

}  // namespace

void TestMulitouchCanvas::init(const std::any&) {
    backdrop().setFillColor(white);
    blockTouches(backdrop());
    addCanvas();
    addCourseRole("stickman3");
    addButtons();
    addResultPopup();
    addControl("play", [this] { play(); });
    addControl("debugCourseRole", [this] { debugCourseRole(); });
}

void TestMulitouchCanvas::addCanvas() {
    const Screen area = screen();
    // The grid has to be set before the canvas, which receives it. Canvas and grid both use the
    // screen's centre, so they must move together if either is moved.
    grid_ = {centre(), cellSize, cellSize};
    canvas_ = createIn<two_device::GridMultitouchCanvas>(
        layer(), MultitouchCanvasOptions{area.RW, area.RH, newThinPen(), 1, packStream()}, grid_);
    putAt(*canvas_, centre());
    canvas_->addDrawingRegion(area.CX, area.CY, area.RW, area.RH);
}

void TestMulitouchCanvas::addCourseRole(const std::string& typeName) {
    const Ref<SpineRecord> role = createCombinedRole(Combination(roleFolder(typeName)));
    layer().insert(role);
    // Behind the canvas, so the strokes are painted over the character.
    layer().sendToBack(role);
    zoomObject(*role, {screen().RW - roleMargin, screen().RH - roleMargin});
    putInTheMiddle(*role);
    role->alpha = 0.1;
    // Cells are looked up by position, so this step comes after the zoom and the placement. The
    // ids are then reduced to indices, the form that the score and debugCourseRole work with.
    const auto idAt = [this](Vec2 point) { return grid_.getIdInPosition(point); };
    for (const std::string& id : role->getGrids(*canvas_, idAt)) courseCells_.insert(Grid::getIndexInId(id));
}

void TestMulitouchCanvas::addButtons() {
    const Screen area = screen();
    // Kept in a field, like the record button below, because finishDrawing hides both of them.
    undoButton_ = widget::newEasyButton(
        layer(), *this,
        {.image = "assets/images/scene/draw/last_step.png", .onRelease = [this] { canvas_->undo(); }});
    putAt(*undoButton_, {leftCorner().x, area.T + 300});

    const Ref<Group> record = createIn<Group>(layer(), area.R - 60, area.T + 300);
    record->name = "record";
    const Ref<Rect> card = createIn<Rect>(*record, 0, 0, 120, 150, 12);
    card->setFillColor(0.7, 0.7, 0.7);
    card->strokeWidth = 3;
    card->strokeColour = {0.5, 1, 0, 1};
    createIn<Text>(*record, {.text = "一步结束", .size = 24, .colour = red});
    component::add<component::Button>(*record, {.onRelease = [this] { canvas_->record(); }});
    recordBttn_ = record;

    // On the first press play2 ends the drawing before the score is taken. Later presses find the
    // player already there, so they just log the score again.
    const auto replay = [this] {
        play2();
        showScore();
    };
    putAt(*widget::newEasyButton(layer(), *this,
                                 {.image = "assets/images/buttons/video.png", .onRelease = replay}),
          {rightCorner().x, area.B - cornerInset});
}

// It covers the bench, so both of its buttons take it away.
void TestMulitouchCanvas::addResultPopup() {
    const Ref<Group> holder = createIn<Group>(*this);  // above the controls
    const auto close = [holder] { holder->removeSelf(); };
    // The result refers to canvas_, which must therefore have been created by now.
    const two_device::GameResult result{"pingpong_complete", {two_device::GameDrawing({canvas_})}};
    createIn<two_device::ResultPopup>(*holder, two_device::ResultPopupOptions{result, close, close}, *this)
        ->popup({});
}

std::string TestMulitouchCanvas::finishDrawing() {
    // Fingers still down are ended first, so that the stream read below includes the end of their
    // strokes.
    canvas_->endAllFingers();
    canvas_->setDrawable(false);
    canvas_->alpha = 0.2;
    // With the drawing closed there is nothing left to undo or to record.
    undoButton_->isVisible = recordBttn_->isVisible = false;
    const std::string& stream = canvas_->packer()->stream();
    // If the first write fails, the second is not tried. Either failure is merely logged, and the
    // caller still gets the stream.
    if (!writeFile("pack", stream, Folder::temporary) || !writeFile("test_draw1.pack", stream))
        log("could not save the stream");
    return stream;
}

void TestMulitouchCanvas::play2() {
    // player_ is set once and not cleared here, so further calls do nothing and the drawing is
    // replayed by one player at most.
    if (player_) return;
    const Ref<MultitouchCanvasPlayer> player = createIn<MultitouchCanvasPlayer>(
        layer(), ReplayOptions{.drawSpeed = recordsPerTick}, finishDrawing());
    putAt(*player, centre());
    player->play();
    player_ = player;
}

void TestMulitouchCanvas::play() {
    // reader_ stays set after the last record, so this replay runs once per visit to the scene.
    if (reader_) return;
    const std::string stream = finishDrawing();
    // The stream goes through a second packer and is saved again as "pack2", so it can be compared
    // with the "pack" that finishDrawing wrote.
    const Ref<DrawDataPacker> copy = packStream();
    copy->load(stream);
    if (!writeFile("pack2", copy->stream(), Folder::temporary)) log("could not save the copy");
    const Ref<MultitouchCanvas> canvas = createIn<MultitouchCanvas>(layer(), {screen().RW, screen().RH});
    putAt(*canvas, centre());
    reader_.emplace(stream);
    painter_.emplace(std::vector{canvas});
    // Reader and painter are in place before the subscription, since readRecords uses both without
    // checking them.
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { readRecords(); });
}

void TestMulitouchCanvas::readRecords() {
    using enum DrawRecord::Kind;
    // Reads at most five records a frame, which spreads a long drawing over time. If the end
    // record is the 13th, two frames read five each and the third reads three and stops.
    for (int i = 0; i < recordsPerTick; ++i) {
        const DrawRecord record = reader_->read();
        painter_->paint(record);
        if (record.kind == brush) logOnScreen("finger " + std::to_string(record.fingerId));
        // The last record has already gone to the painter. Resetting the subscription stops
        // further reads, and returning skips what is left of this frame's share.
        if (record.kind == end || record.kind == error) return everyTick_.reset();
    }
}

void TestMulitouchCanvas::showScore() {
    // The drawn cells are spread by 1 before the comparison, while the course cells are taken as
    // they are.
    const double score = two_device::calcScore(courseCells_, Grid::spread(canvas_->getRecordGrids(), 1));
    // The cast cuts off the fraction, so a score of 0.876 is logged as 87.
    logOnScreen("score:" + std::to_string(static_cast<int>(score * 100)));
}

void TestMulitouchCanvas::debugCourseRole() {
    // Marks each course cell with a point, which shows whether the grid lies where the character
    // does. Every call adds a new set of points.
    for (const CellIndex cell : courseCells_) layer().insert(pointDisplay(grid_.getGridPostionInIndex(cell)));
}

}  // namespace ruxi::devtools
