/*
 * Fills shelves along the bottom of the screen with stickers and switches between them by
 * category. The shared base places the shelf and lines up cells, a picker makes the cells and
 * stickers of one category, and the group builds a picker per category and passes their signals
 * on. Shelves, selector icons and the index given to select() all follow the order in which
 * categories first appear in the catalogue, and this order must stay the same for all three.
 */
#include "app/car/painting/shelves.h"

#include <algorithm>
#include <utility>

#include "app/car/document/car_sticker.h"
#include "app/car/painting/pop_out_column.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"

namespace ruxi::car {

namespace {

constexpr double shelfHeight = 260, sunk = 20;  // below the edge of the screen
constexpr double shelfPadding = 20, selectorRoom = 230;
constexpr double smallestShelfCell = 100;  // for fingers

}  // namespace

BasePickerView::BasePickerView(int itemCount, double endRoom, Group& top, AttachmentManager& manager)
    : StickerShelf(itemCount,
                   {.width = screen().RW,
                    .height = shelfHeight,
                    .padding = {shelfPadding, endRoom},
                    .draggable = true},
                   manager),
      top_(top) {}

void BasePickerView::build() {
    // Created before the shelf's own content, so that the cells lie on top of it.
    createIn<Image>(*this, drawImages + "picker_base.png")->setWidth(screen().RW);
    StickerShelf::build();
    x = screen().bounds().centre().x;
    // With screen().B at 1000 the centre is at 890 and the shelf reaches from 760 to 1020, its
    // last 20 out of sight.
    y = screen().B - shelfHeight / 2 + sunk;
}

Ref<Group> BasePickerView::newCell(const std::string& name, const Ref<DisplayObject>& picture, double gap) {
    const double width = picture->width() * picture->xScale;
    // startX_ is the left edge of the next cell, so cells must be made one after another from left
    // to right. Pictures 100 and 60 wide with a gap of 50 are centred at 50 and 180.
    const Ref<Group> cell(new Group(startX_ + width / 2, 0));
    startX_ += width + gap;
    cell->name = name;
    const Ref<Rect> ground = createIn<Rect>(*cell, 0, 0, smallestShelfCell, smallestShelfCell);
    // Not drawn, yet still hit by touches, so a narrow picture can be grabbed anywhere in a 100 by
    // 100 square.
    ground->isVisible = false;
    ground->isHitTestable = true;
    cell->insert(picture);
    return cell;
}

// --- One category

AttachmentPicker::AttachmentPicker(std::vector<CatalogueEntry> entries, Group& top,
                                   AttachmentManager& manager)
    : BasePickerView(static_cast<int>(entries.size()), selectorRoom, top, manager),
      entries_(std::move(entries)) {}

Ref<DisplayObject> AttachmentPicker::onCellRender(int index) {
    constexpr double tallest = 128, gap = 50;
    const Ref<Image> picture(new Image(entries_[index].cellImage()));
    // Shrinks but does not enlarge: a picture 256 high is halved, one 100 high keeps its size.
    picture->xScale = picture->yScale = std::min(1.0, tallest / picture->height());
    return newCell(entries_[index].filename, picture, gap);
}

Ref<Sticker> AttachmentPicker::newSticker(Group& parent, DisplayObject& cell) {
    // Relies on onCellRender() having named the cell after its entry's file. The result is used
    // without a test, so a cell must keep that name; of entries with the same file name the first
    // is taken.
    return createIn<CarSticker>(parent, *std::ranges::find(entries_, cell.name, &CatalogueEntry::filename));
}

// --- All categories

void AttachmentPickerGroup::build() {
    const std::vector<CatalogueEntry> catalogue = attachments();
    std::vector<std::string> categories;
    for (const CatalogueEntry& entry : catalogue)
        if (std::ranges::count(categories, entry.parent) == 0) categories.push_back(entry.parent);

    pickersGroup_ = createIn<Group>(*this);
    for (const std::string& category : categories) {
        std::vector<CatalogueEntry> entries = catalogue;
        // The filter keeps the catalogue's order within the category.
        std::erase_if(entries, [&category](const CatalogueEntry& entry) { return entry.parent != category; });
        const Ref<AttachmentPicker> picker =
            createIn<AttachmentPicker>(*pickersGroup_, entries, top_, manager_);
        // The first shelf alone starts visible, which agrees with selected_ starting at 0.
        picker->isVisible = pickers_.empty();
        picker->roll(500, 1000, RollDirection::right);
        pickers_.push_back(picker);
        relays_.push_back(picker->onMoved.subscribe(
            [this](Sticker& sticker, TouchEvent& event) { onMoved.emit(sticker, event); }));
        relays_.push_back(picker->onEnded.subscribe(
            [this](Sticker& sticker, TouchEvent& event) { onEnded.emit(sticker, event); }));
    }
    addSelector(categories);
}

void AttachmentPickerGroup::addSelector(const std::vector<std::string>& categories) {
    const Ref<Image> cover = createIn<Image>(*this, buttonImages + "_cover.png");
    cover->translate(screen().R - cover->width() / 2, screen().B - cover->height() / 2);
    // Shelves run on beneath the cover, and without the blocker a touch beside the selector's
    // button would reach them.
    blockTouches(*cover);
    PopOutColumnOptions column{.fitsIcons = true, .onChoose = [this](int index) { select(index); }};
    for (const std::string& category : categories) column.icons.push_back(category + ".png");
    createIn<PopOutColumn>(*this, column)->translate(cover->x, cover->y + 10);
}

void AttachmentPickerGroup::select(int category) {
    constexpr double time = 250;
    // Choosing the current category again leaves the shelf where it is.
    if (std::exchange(selected_, category) == category) return;
    // The shelves are swapped at the lowest point, where the change is out of sight. selected_ is
    // read only then, so the latest choice decides which one rises.
    const auto rise = [this] {
        for (const Ref<AttachmentPicker>& picker : pickers_)
            picker->isVisible = picker == pickers_[selected_];
        transMgr_.add(pickersGroup_, {.time = time, .y = 0});
    };
    // A choice made during a move drops that move, and the group sinks from wherever it is.
    transMgr_.cancelAll();
    transMgr_.add(pickersGroup_, {.time = time, .y = shelfHeight, .onComplete = rise});
}

void AttachmentPickerGroup::setHidden(bool isHidden) {
    for (const Ref<AttachmentPicker>& picker : pickers_) picker->isHidden = isHidden;
}

void AttachmentPickerGroup::adoptAttachments() {
    if (pickers_.empty()) return;
    // The first shelf serves stickers of any category: its signals are passed on like those of the
    // others, even while it is invisible.
    for (const Ref<Sticker>& sticker : manager_.canvasLayer().attachments())
        pickers_.front()->makeDraggable(*sticker);
}

}  // namespace ruxi::car
