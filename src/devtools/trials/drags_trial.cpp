/*
 * Sets out several touch trials on one layer: drawing pads, a list that slides on, walking pairs,
 * a puzzle with slots and a ball. Each section builds its own objects and then attaches a listener
 * component to them, with callbacks that draw or report through showLine. The sections share no
 * state beyond the layer and that line, so one can be changed without the others.
 */
#include "devtools/trials/drags_trial.h"

#include "engine/dialogs/house_look.h"
#include "engine/display/container.h"
#include "engine/display/image.h"
#include "lib/system/screen.h"
#include "spare/touch/inertial_scroll.h"
#include "spare/touch/pair_drag.h"
#include "spare/touch/stroke_listeners.h"

namespace ruxi::devtools {

using spare::ChasingStroke, spare::Creature, spare::InertialScroll, spare::PairCounter, spare::PairDrag,
    spare::PairDragOptions, spare::PlainDrag, spare::SlotDrag, spare::SlotHolder, spare::SmoothStroke;

namespace {

Ref<Image> addSticker(Group& group, const std::string& name, Vec2 place) {
    const Ref<Image> sticker =
        createIn<Image>(group, "assets/images/scene/draw/export/pasters/" + name + ".png", place.x, place.y);
    sticker->name = name;
    return sticker;
}

Ref<Rect> addCard(Group& group, Vec2 place, Vec2 size, const Colour& colour = house::cloud) {
    const Ref<Rect> card = createIn<Rect>(group, place.x, place.y, size.x, size.y, 32);
    card->setFillColor(colour);
    card->strokeWidth = 8;
    card->strokeColour = house::ink;
    return card;
}

}  // namespace

// The pads differ only in the listener type, so a type used here has to accept the same four
// options.
template <class Listener>
void DragsTrial::addPad(const std::string& name, double x, const Colour& colour) {
    const Ref<Rect> card = addCard(layer(), {x, 480}, {700, 290});
    card->name = name;
    // The card listens and the snapshot on top only shows the strokes. It is 10 smaller on each
    // side, which leaves the card's border visible.
    const Ref<Snapshot> pad = createIn<Snapshot>(layer(), x, 480, 680, 270);
    // Circles leave the canvas once they are rendered into the snapshot, so a long stroke does not
    // pile up objects.
    pad->canvasMode = Snapshot::CanvasMode::discard;
    // Touches come in layer coordinates and the canvas counts from the pad's middle: with the pad
    // at 398, 480, a touch at 420, 500 is stamped at 22, 20. The radius of 12 matches the brush
    // size of 24 given below.
    const auto stamp = [=](Vec2 point) {
        createIn<Circle>(pad->canvas(), point.x - pad->x, point.y - pad->y, 12)->setFillColor(colour);
    };
    component::add<Listener>(*card, {.onDrawEvent = stamp,
                                     .invalidate = [pad] { pad->invalidateCanvas(); },
                                     .getBrushSize = [] { return 24.0; },
                                     .onEnd = [=, this] { showLine("a " + name + " stroke"); }});
}

void DragsTrial::init(const std::any&) {
    addPad<SmoothStroke>("smooth", 398, house::tomato);
    addPad<ChasingStroke>("chasing", 1138, house::sky);
    addList();
    addTwins();
    addPuzzle();
    addBall();
}

void DragsTrial::addList() {
    const std::string names[] = {"cat", "owl",  "pig",   "fish",  "bee",
                                 "hen", "frog", "snail", "ghost", "robot"};
    constexpr double cell = 320, windowWidth = 1440;
    const Ref<Container> window = createIn<Container>(layer(), 768, 810, windowWidth, cell);
    const Ref<Group> list = createIn<Group>(*window);
    const double length = cell * std::size(names);
    // Lines up the left edges of strip and window. Ten cells make 3200, so the strip's centre lies
    // at 880 and its left edge at -720, which is half the window's width.
    createIn<Rect>(*list, (length - windowWidth) / 2, 0, length, cell, 32)->setFillColor(house::sunflower);
    // The first sticker's centre is half a cell inside the window's left edge, at -560.
    double x = (cell - windowWidth) / 2;
    for (const std::string& name : names) addSticker(*list, name, {std::exchange(x, x + cell), 0});
    const auto moved = [list, this] { showLine("the list is at " + std::to_string(std::lround(list->x))); };
    component::add<InertialScroll>(*list, {.direction = Direction::horizontal, .onMoved = moved});
}

void DragsTrial::addTwins() {
    const Ref<Rect> meadow = addCard(layer(), {768, 1190}, {1440, 390}, Colour::fromHex("AEE0AD"));
    const Ref<Group> creatures = createIn<Group>(layer());
    // One set of options serves all the creatures, so they share the counter and the garbage
    // group.
    const PairDragOptions options{.garbageGroup = createIn<Group>(*creatures),
                                  .counter = createIn<PairCounter>(layer(), {.text = "x0",
                                                                             .x = screen().R - 56,
                                                                             .y = screen().T + 80,
                                                                             .size = 64,
                                                                             .font = Font::rounded,
                                                                             .colour = house::ink}),
                                  .removeDancer = [](SpineAnimation& dancer) { dancer.stopUpdate(); },
                                  .animation = "walk"};
    // Makes two pairs, alternating along the meadow: big 1, small 1, big 2, small 2, at x 260,
    // 600, 940 and 1280. The two of a pair have the same nameId and differ in name.
    for (int i = 0; i < 4; ++i) {
        const Ref<Creature> creature = createIn<Creature>(*creatures, 260 + 340 * i, 1190);
        creature->nameId = i % 2 ? "small" : "big";
        creature->name = creature->nameId + " " + std::to_string(i / 2 + 1);
        creature->clampBoundary = meadow->contentBounds();
        const Ref<SpineAnimation> beetle = createIn<SpineAnimation>(*creature, "walker");
        beetle->centreContents();
        beetle->xScale = beetle->yScale = i % 2 ? 0.22 : 0.36;
        beetle->play(0, "walk", {.loop = true});
        creature->spineMsg = beetle;
        component::add<PairDrag>(*creature, options);
    }
}

void DragsTrial::addPuzzle() {
    const Ref<SlotHolder> holder = createIn<SlotHolder>(layer());
    // The cards in the holder are invisible and only supply the bounds of the slots; what is seen
    // is the shadow-coloured picture added below.
    holder->alpha = 0;
    for (const std::string name : {"house", "tree"}) {
        // The counter gives the slot its place, 660 and then 1000, and ends as the number of
        // slots.
        const Vec2 slot{660.0 + 340 * holder->count++, 1570};
        holder->edgeByName[name] = addCard(*holder, slot, {310, 310})->contentBounds();
        const Ref<Image> edge = addSticker(layer(), name, slot);
        edge->name = name + " slot";
        edge->setFillColor(house::shadow);
        // Mirrors the slot's x, so that the house starts below the tree's slot at 1000 and the
        // tree below the house's at 660. No piece begins right under its own slot.
        const Ref<Image> piece = addSticker(layer(), name, {1660 - slot.x, 0});
        // Set afterwards, because the height is known only once the picture exists; the piece then
        // stands on the screen's lower edge.
        piece->y = screen().B - piece->height() / 2;
        component::add<SlotDrag>(*piece, {.holder = holder,
                                          .originalW = piece->width(),
                                          .originalH = piece->height(),
                                          .tiedEdge = edge,
                                          .onAllPlaced = [this] { showLine("all placed"); }});
    }
}

void DragsTrial::addBall() {
    const auto dropped = [this](TouchEvent& event) {
        showLine("the ball lies at " + std::to_string(std::lround(event.target->x)));
    };
    component::add<PlainDrag>(*addSticker(layer(), "ball", {240, 1700}), {.onRelease = dropped});
}

}  // namespace ruxi::devtools
