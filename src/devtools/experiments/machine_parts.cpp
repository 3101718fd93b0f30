/*
 * Tries out parts of the game machines one at a time: a picker with rolling digits, a column of
 * character thumbnails, shelves with a frame around a card, and a recorded skeleton. The slot
 * machine test starts with a plain machine, and its two controls each clear the layer before
 * building their own picker. The vending machine test fills its shelves in init and then waits for
 * their callback to place the frame.
 */
#include "devtools/experiments/machine_parts.h"

#include "app/courses/spine_record.h"
#include "app/ui/scene_mini_game/machine.h"
#include "app/ui/scene_mini_game/vending_shelves.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/system/screen.h"
#include "lib/ui/component/draggable.h"
#include "lib/ui/component/endless_moving.h"
#include "skeleton/variants/role_files.h"

namespace ruxi::devtools {

namespace {

constexpr int digits = 10, digitsShown = 3;
constexpr double digitWidth = 128, digitSize = 90, stripSpeed = -10;
constexpr double thumbnailGap = 50;

Ref<LayoutNode> addMachine(Group& parent, const std::string& machine) {
    return createIn<LayoutNode>(parent, "assets/images/scene/game/" + machine + "/layout.json");
}

void addDigitStrip(Group& parent, double top, double rowHeight) {
    const Ref<Group> strip = createIn<Group>(parent, 0, top);
    for (int digit = 0; digit < digits; ++digit) {
        // Rows are placed by their middle: with a height of 100, digit 0 lies at 50 and digit 9 at
        // 950, so a strip is 1000 tall.
        const double y = (digit + 0.5) * rowHeight;
        const Ref<Rect> row = createIn<Rect>(*strip, 0, y, digitWidth, rowHeight);
        row->isVisible = false;
        // The rectangle is unseen but still takes touches, so a drag can also begin beside the
        // figures of a digit.
        row->isHitTestable = true;
        createIn<Text>(*strip, {.text = std::to_string(digit),
                                .y = y,
                                .size = digitSize,
                                .font = Font::rounded,
                                .colour = {0, 0, 0}});
    }
}

}  // namespace

void TestSlotMachine::init(const std::any&) {
    addMachine(layer(), "slot_machine");
    addControl("initPicker", [this] { initPicker(); });
    addControl("initPicker2", [this] { initPicker2(); });
}

void TestSlotMachine::initPicker() {
    layer().removeChildren();
    addMachine(layer(), "vending_machine");
    const Screen area = screen();
    const double height = area.RH / 4, rowHeight = height / digitsShown;
    const Ref<Container> window = createIn<Container>(layer(), area.CX, area.CY, area.RW, height);
    createIn<Rect>(*window, 0, 0, area.RW, height)->tint = house::leaf;
    const Ref<Group> moving = createIn<Group>(*window);
    // Two equal strips follow on each other without a gap, so 0 comes after 9. In a window 300
    // high the rows are 100 high, and the strips start at -150 and 850, measured from the window's
    // middle.
    for (const int strip : {0, 1})
        addDigitStrip(*moving, -height / 2 + strip * digits * rowHeight, rowHeight);
    // Dragging and the endless motion both act on the group with the strips, while the window
    // stays in place.
    component::add<component::Draggable>(*moving);
    component::add<component::EndlessMoving>(*moving,
                                             {.direction = Direction::vertical,
                                              .speed = stripSpeed,
                                              .offset = 0,
                                              .limit = along(window->contentBounds(), Direction::vertical)});
}

void TestSlotMachine::initPicker2() {
    layer().removeChildren();
    const Ref<Group> column = createIn<Group>(layer(), screen().CX, screen().CY);
    double top = 0;
    for (const Character& character : wholeCharacters("animal")) {
        const Ref<Image> thumbnail = createIn<Image>(*column, mini_game::thumbnailOf(character), 0, top);
        // With its origin at the upper edge, a picture hangs down from top, whatever its height.
        // Pictures 100 and 80 high start at 0 and 150, and the next one at 280.
        thumbnail->anchorY = 0;
        top += thumbnail->height() + thumbnailGap;
    }
    // The column has grown downwards from its origin, so it can be centred only when all pictures
    // are in.
    centeringDisplayGroup(*column);
}

void TestVendingMachine::init(const std::any&) {
    const Ref<LayoutNode> machine = addMachine(layer(), "vending_machine")->require<LayoutNode>("group");
    const Vec2 place = mini_game::windowPlace(), size = mini_game::cardSize;
    const Ref<Rect> frame = createIn<Rect>(layer(), place.x, place.y, size.x, size.y);
    frame->name = "frame";
    frame->fill = Fill::none();
    frame->strokeColour = {1, 0, 0};
    frame->strokeWidth = 8;
    frame->isVisible = false;
    // One frame serves all the cards. It stays hidden until the first callback, and each callback
    // puts it into the box that it is given.
    mini_game::addShelves(*machine, wholeCharacters("animal"), [frame](int, Group& box) {
        box.insert(frame);
        frame->isVisible = true;
    });
}

void TestCombination::init(const std::any&) {
    createIn<SpineRecord>(layer(), roleFolder("human") + "/export/skeleton-4.json")
        ->translate(screen().CX, screen().CY);
}

}  // namespace ruxi::devtools
