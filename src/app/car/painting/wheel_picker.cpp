/*
 * Lets the player pull wheels from two shelves onto a car, moves them on a grid, and tells whether
 * the car has enough of them. WheelPickerView makes one WheelPicker for each scale, and both work
 * with the same WheelManager. A picker turns a cell into a Wheel and turns finger moves into grid
 * steps. The view must be built before selectTab, setHidden or adopt is called, since these use
 * the shelves directly.
 */
#include "app/car/painting/wheel_picker.h"

#include <algorithm>

#include "lib/math/base_grid.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/component/button.h"
#include "lib/ui/component/tap.h"

namespace ruxi::car {

namespace {

constexpr double tabRoom = 140, snapStep = 32;
constexpr std::array<double, 2> shelfScales{1, 0.75};
const std::string addCell = "add_wheel";

}  // namespace

void WheelManager::build() {
    for (const Ref<Sticker>& wheel : rack_.attachments()) checkBounds(*wheel);
}

// One component is enough by itself; otherwise the number of wheels must reach
// course::leastWheels.
bool WheelManager::checkCanGotoNextStep() const {
    const std::vector<Ref<Wheel>> wheels = rack_.getAllWheels();
    return std::ssize(wheels) >= course::leastWheels ||
           std::ranges::any_of(wheels, [](const Ref<Wheel>& wheel) { return wheel->isComponent(); });
}

// Removes at most one wheel, the first whose centre is nearer than half its own height. With an
// old wheel 120 high, a new one dropped 50 from its centre replaces it, and one dropped 60 away
// does not. Components are left in place.
void WheelManager::makeRoomFor(const Sticker& wheel) {
    for (const Ref<Wheel>& other : rack_.getAllWheels()) {
        if (other.get() == &wheel || other->isComponent()) continue;
        if (distance(other->localToContent({}), wheel.localToContent({})) < other->contentHeight() / 2)
            return deleteSticker(other);
    }
}

// --- One shelf

WheelPicker::WheelPicker(double scale, Callback<> onAdd, double endRoom, Group& top, WheelManager& manager)
    : BasePickerView(static_cast<int>(wheels().size()) + (onAdd ? 1 : 0), endRoom, top, manager),
      scale_(scale),
      onAdd_(std::move(onAdd)) {}

Ref<DisplayObject> WheelPicker::onCellRender(int index) {
    const bool isAdd = onAdd_ && index == 0;
    // The add button shifts the wheels by one: with it, cell 1 shows wheels()[0]; without it, cell
    // 0 does.
    const std::string name = isAdd ? addCell : wheels()[onAdd_ ? index - 1 : index];
    const Ref<Image> icon(new Image(drawImages + (isAdd ? addCell + ".png" : "wheel_icons/" + name)));
    icon->scale(scale_, scale_);
    const Ref<Group> cell = newCell(name, icon, scale_ < 1 ? 50 : 30);
    if (isAdd) component::add<component::Tap>(*cell, {.onTapEnded = [this] { onAdd_(); }});
    return cell;
}

Ref<Sticker> WheelPicker::newSticker(Group& parent, DisplayObject& cell) {
    // The add button is no wheel, so nothing can be pulled out of it.
    if (cell.name == addCell) return nullptr;
    const Ref<Wheel> wheel = createIn<Wheel>(parent, {cell.name, wheelImages + cell.name});
    wheel->scale(scale_, scale_);
    return wheel;
}

void WheelPicker::onDragEnded(DisplayObject& wheel, TouchEvent& event) {
    // Entries are kept by address. One left behind would add the rest of this drag to the next
    // drag of the same wheel.
    lags_.erase(&wheel);
    BasePickerView::onDragEnded(wheel, event);
}

// The wheel jumps between grid points while the finger moves smoothly, so the part of the move not
// yet shown is kept as the lag. If a move of 10 snaps back to the old point, the lag becomes 10,
// and another 10 is then tried as 20. Without it, slow drags would get nowhere.
void WheelPicker::drag(DisplayObject& wheel, double dx, double dy) {
    const Group& parent = *wheel.parent();
    // The foot is snapped, not the centre, so that large and small wheels stand on one line. The
    // absolute scale keeps it at the bottom of a flipped wheel.
    const Vec2 foot{wheel.x, wheel.y + wheel.height() * std::abs(wheel.yScale) / 2};
    Vec2& lag = lags_[&wheel];
    const Vec2 proposed = foot + lag + Vec2{dx, dy};
    const BaseGrid grid({screen().CX, screen().CY}, snapStep, snapStep);
    // The grid lies in content coordinates, so the point goes there and back, whatever the
    // parent's own place and scale.
    const Vec2 snapped = parent.contentToLocal(grid.getGridPosition(parent.localToContent(proposed)));
    lag = proposed - snapped;
    wheel.translate(snapped.x - foot.x, snapped.y - foot.y);
}

// --- Both shelves

void WheelPickerView::build() {
    constexpr double tabPitch = 104;
    for (std::size_t i = 0; i < shelves_.size(); ++i)
        shelves_[i] = createIn<WheelPicker>(*this, shelfScales[i], onAdd_, tabRoom, top_, manager_);

    tabBar_ = createIn<Group>(*this);
    const Ref<Image> backing = createIn<Image>(*tabBar_, buttonImages + "wheel_tab.png");
    blockTouches(*backing);
    tabBar_->translate(screen().R - backing->width() / 2, screen().B - backing->height() / 2);
    for (int index = 0; index < std::ssize(shelves_); ++index) {
        // Puts the two dots at -52 and 52, evenly about the middle of the bar.
        const Ref<Group> tab = createIn<Group>(*tabBar_, 0, (index - 0.5) * tabPitch);
        tab->name = "wheel tab " + std::to_string(index + 1);
        createIn<Image>(*tab, buttonImages + "dian-1.png");
        chosenLooks_[index] = createIn<Image>(*tab, buttonImages + "dian-2.png");
        tab->scale(shelfScales[index], shelfScales[index]);
        component::add<component::Button>(*tab, {.onPress = [this, index] { selectTab(index); }});
    }
    // Must follow the loop, as it sets the looks of both tabs. It also emits onTabSelected, so a
    // listener added before the build hears 0.
    selectTab(0);
    for (const Ref<Sticker>& wheel : manager_.canvasLayer().attachments()) adopt(*wheel);
}

void WheelPickerView::selectTab(int index) {
    for (int i = 0; i < std::ssize(shelves_); ++i)
        shelves_[i]->isVisible = chosenLooks_[i]->isVisible = i == index;
    onTabSelected.emit(index);
}

// Uses isHidden because selectTab owns the shelves' isVisible: the chosen tab is still the chosen
// one when they come back.
void WheelPickerView::setHidden(bool isHidden) {
    for (const Ref<WheelPicker>& shelf : shelves_) shelf->isHidden = isHidden;
    tabBar_->isVisible = !isHidden;
}

}  // namespace ruxi::car
