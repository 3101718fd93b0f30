/*
 * Runs a shelf of cells from which pieces are dragged into the game. Pulling at a cell makes a
 * piece in the game's view and notes its cell in `origins_`; the cell is then closed while the
 * piece is out. At the end of the drag `place`, supplied by the derived class, either takes the
 * piece over or it flies back and its cell opens again.
 */
#include "levels/games/matching/piece_picker.h"

#include "engine/display/image.h"
#include "levels/games/matching/match_images.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

constexpr double cellGap = 50, shelfMargins = 100, shelfShift = -15, hiddenFoot = 20;
constexpr double rollDelay = 500, rollTime = 1000, flightTime = 200, returnTime = 300;

std::string shelfPath() {
    return matchImagePath("diban.png");
}

PickerViewOptions stripFor(const std::vector<double>& cellWidths) {
    const double room = recordedSize(shelfPath()).value_or(PictureSize()).width - shelfMargins;
    // Starting at minus one gap leaves no gap after the last cell: three cells of 100 give -50 + 3
    // * 150 = 400. Such a strip scrolls once the room is below 450.
    double width = -cellGap;
    for (const double cellWidth : cellWidths) width += cellWidth + cellGap;
    const bool scrolls = width + cellGap > room;
    return {.width = scrolls ? room : width, .scrollDisabled = !scrolls, .draggable = true};
}

}  // namespace

TransitionOptions flightTo(const DisplayObject& piece, Vec2 point, TransitionCallback onComplete) {
    // The point is in screen coordinates, while a transition moves the piece within its parent, so
    // the piece must already have one.
    const Vec2 goal = piece.parent()->contentToLocal(point);
    return {.time = flightTime, .x = goal.x, .y = goal.y, .onComplete = std::move(onComplete)};
}

PiecePicker::PiecePicker(MiniGameBase& game, const std::vector<double>& cellWidths)
    : PickerView(static_cast<int>(cellWidths.size()), stripFor(cellWidths)), game_(game) {}

void PiecePicker::build() {
    name = "picker";
    // The shelf is added before the cells so that it lies behind them.
    createIn<Image>(*this, shelfPath(), shelfShift);
    PickerView::build();
    roll(rollDelay, rollTime, RollDirection::right);
    x = screen().CX;
    // The lower edge ends 20 below the screen: at a height of 200 the centre is 80 above the
    // screen's edge.
    y = screen().B - contentHeight() / 2 + hiddenFoot;
}

Ref<DisplayObject> PiecePicker::onCellRender(int index) {
    const Ref<DisplayObject> made = cells_.emplace_back(makeCell(index));
    // Cells are placed by their centres. One 100 wide sits 50 after `startX_`, which then moves on
    // by 150.
    made->x = startX_ + made->contentWidth() / 2;
    startX_ += made->contentWidth() + cellGap;
    return made;
}

Ref<DisplayObject> PiecePicker::onNewItem(DisplayObject& pulled) {
    // The index is the cell's position in `cells_`, so cells must be rendered in order and
    // `pulled` must be one of them.
    const auto found = std::ranges::find(cells_, &pulled, &Ref<DisplayObject>::get);
    const int index = static_cast<int>(found - cells_.begin());
    const Ref<DisplayObject> piece = makePiece(index);
    piece->name = "piece";
    game_.view->insert(piece);
    origins_[piece.get()] = index;
    return piece;
}

void PiecePicker::setTaken(int index, bool isTaken) {
    makeCellDraggable(cell(index), !isTaken);
    showTaken(index, isTaken);
}

void PiecePicker::onDragBegan(DisplayObject& piece, TouchEvent&) {
    setTaken(origins_.at(&piece), true);
    playSound("select_block");
}

void PiecePicker::onDragEnded(DisplayObject& piece, TouchEvent& event) {
    // Taking the entry out makes a second end of the same drag do nothing.
    const auto origin = origins_.extract(&piece);
    if (!origin || isRemoved() || piece.isRemoved()) return;
    const int index = origin.mapped();
    // The piece must not be caught again while it is in flight.
    component::disable<component::Draggable>(piece);

    const bool isLetGo = event.phase == TouchPhase::ended;
    const Vec2 point = piece.worldPlace();
    // A cancelled touch never places a piece, even above its goal; it goes back with the ordinary
    // drop sound.
    if (isLetGo && place(index, &piece, point)) return;

    playSound(isLetGo && isWrongPlace(point) ? "wrong1" : "drop_block");
    TransitionOptions back =
        flightTo(piece, cell(index).worldPlace(), [this, index](DisplayObject& returned) {
            // The cell opens only when the piece is back, so no second one can be pulled out
            // meanwhile.
            setTaken(index, false);
            returned.removeSelf();
        });
    back.time = returnTime;
    game_.transMgr.add(&piece, std::move(back));
}

}  // namespace ruxi::levels
