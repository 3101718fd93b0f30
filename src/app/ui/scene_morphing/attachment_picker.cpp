/*
 * Shows a row of cards, each with a preview of one variant of a body part, and hands out copies to
 * drag. PickerView calls onCellRender to build the cards and onNewItem to get the copy. Every cell
 * carries its variant as its name, and hideCells goes by that. show and hide slide the whole row
 * in and out past the lower edge of the screen.
 */
#include "app/ui/scene_morphing/attachment_picker.h"

#include <algorithm>
#include <optional>

#include "app/courses/character.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/ui/axis.h"

namespace ruxi::morphing {

namespace {

constexpr double cellSize = 200, previewHeight = 184, touchHeight = 270, cellGap = 80, margin = 20;
constexpr double listY = 10, rollDelay = 500, rollTime = 1000, slideTime = 300;

// On a wide screen the parts spread out.
double partPitch(std::size_t parts) {
    constexpr double widestGap = 160;
    const double room = (screen().RW - 2 * margin) / static_cast<double>(parts);
    // The pitch stays between 280 and 360. On a screen 1920 wide, five parts would have 376 each
    // and get 360; ten would have 188 and get 280, so their row is wider than the screen and has
    // to be dragged.
    return std::clamp(room, cellSize + cellGap, cellSize + widestGap);
}

// Without it a row of eyes does not show which two belong together.
void addCard(Group& cell) {
    const Ref<Rect> card = createIn<Rect>(cell, 0, 0, cellSize + cellGap / 2, cellSize, 36);
    card->strokeWidth = 4;
    card->strokeColour = Colour::fromHex("94DCCE");
}

// Two hands lie a whole body apart: fitted into a cell like that, they would be too small to tell.
void closeGaps(SpinePartialRender& preview) {
    constexpr double widestGap = 100;
    std::vector<Ref<DisplayObject>> parts = preview.getSpineGroup()->children();
    // Sorted from left to right, so that each gap is measured to what lies on the left of a part.
    std::ranges::sort(parts, {}, [](const Ref<DisplayObject>& part) { return boundsInParent(*part).xMin; });
    std::optional<double> right;
    double shift = 0;
    for (const Ref<DisplayObject>& part : parts) {
        const Bounds box = boundsInParent(*part);
        // Edges are compared where they were before any move, and the shift adds up. Parts at 0 to
        // 50, 400 to 450 and 700 to 750 have gaps of 350 and 250; the second moves by 250 and the
        // third by 400, which leaves 100 twice.
        if (right) shift += std::max(0.0, box.xMin - *right - widestGap);
        // A part that lies within a wider one must not pull the right edge back, or the next gap
        // would come out too large.
        right = std::max(right.value_or(box.xMax), box.xMax);
        part->x -= shift;
    }
}

}  // namespace

// The base class is initialised first and reads the number of variants, before options is moved
// from.
AttachmentPicker::AttachmentPicker(AttachmentPickerOptions options)
    : PickerView(static_cast<int>(options.variants.size()),
                 {.width = screen().RW, .padding = {margin, margin}, .draggable = true}),
      options_(std::move(options)) {}

void AttachmentPicker::build() {
    PickerView::build();
    picker().y += listY;
    roll(rollDelay, rollTime, RollDirection::right);
}

Ref<DisplayObject> AttachmentPicker::onCellRender(int index) {
    const std::string& variant = options_.variants[index];
    const Ref<Group> cell = create<Group>(cellSize / 2 + index * partPitch(options_.variants.size()), 0);
    cell->name = variant;
    addCard(*cell);
    // Touches are taken on an area taller than the card, 270 against 200. It is invisible, so it
    // has to be made hit-testable.
    const Ref<Rect> touchArea = createIn<Rect>(*cell, 0, 0, cellSize, touchHeight);
    touchArea->isVisible = false;
    touchArea->isHitTestable = true;
    const auto preview = createIn<SpinePartialRender>(*cell, variantSkeletonFile(options_.roleName, variant),
                                                      PartialRenderOptions{options_.partials});
    // The gaps are closed first, because both the centring and the zoom depend on the width that
    // results.
    closeGaps(*preview);
    preview->centreContents();
    zoomObject(*preview, {cellSize, previewHeight}, ZoomMode::clamp);
    return cell;
}

Ref<DisplayObject> AttachmentPicker::onNewItem(DisplayObject& cell) {
    // A second finger may still hold a cell that the first has emptied.
    return cell.isVisible ? options_.newCopy(cell) : nullptr;
}

void AttachmentPicker::hideCells(const std::vector<std::string>& variants) {
    // Sets every cell either way, so cells that are not in the list come back, and an empty list
    // shows them all.
    for (const Ref<DisplayObject>& cell : picker().cells())
        cell->isVisible = std::ranges::find(variants, cell->name) == variants.end();
}

void AttachmentPicker::hide(TransitionManager& transMgr) {
    // The y of the row counts in its parent's coordinates, so the point below the screen is
    // converted. A row 300 high, placed by its middle, stops 180 below the edge, with its top 30
    // out of sight.
    slideTo(parent()->contentToLocal({0, screen().B + 0.6 * contentHeight()}).y, transMgr);
}

void AttachmentPicker::show(TransitionManager& transMgr) {
    slideTo(0, transMgr);
}

void AttachmentPicker::slideTo(double y, TransitionManager& transMgr) {
    // A slide that is still running would go on changing y against the new one, so it is cancelled
    // first.
    transMgr.cancel(this);
    transMgr.add(this, {.time = slideTime, .y = y});
}

}  // namespace ruxi::morphing
