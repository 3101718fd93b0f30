/*
 * Lays out a row of frame icons and makes a full frame in the page's view when one is pulled out.
 * While the frame is carried, its place against the top edge of the row decides how pale it is.
 * Letting go uses the same test to hand it to the page as added or removed. isDragging_ and
 * isHidden_ hold back further frames.
 */
#include "spare/capture/frame_picker.h"

#include "engine/display/image.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"

namespace ruxi::spare {

namespace {
constexpr double iconSide = 150, cellGap = 30;
const std::string images = "assets/images/scene/draw/";
}  // namespace

// The base class is initialised before options_, so the names are counted before they are moved
// away.
FramePicker::FramePicker(FramePickerOptions options, Group& view)
    : PickerView(static_cast<int>(options.names.size()),
                 {.width = screen().RW, .padding = {20, 420}, .draggable = true}),
      options_(std::move(options)),
      view_(view) {}

void FramePicker::build() {
    name = "frame_picker";
    base_ = createIn<Image>(*this, images + "picker_base.png");
    base_->setWidth(screen().RW);
    PickerView::build();
}

void FramePicker::setHidden(bool isHidden) {
    isHidden_ = isHidden;
    isDragging_ = false;
}

Ref<DisplayObject> FramePicker::onCellRender(int index) {
    const Ref<Group> cell = create<Group>();
    cell->name = options_.names[index];
    zoomObject(*createIn<Image>(*cell, images + "frames_icon/" + cell->name), {iconSide, iconSide});
    // startX_ is the left edge of the next cell. A cell 150 wide is centred at 75, and the one
    // after it starts at 150 + 30 = 180. This relies on the cells being rendered once, in order.
    cell->x = startX_ + cell->width() / 2;
    startX_ += cell->width() + cellGap;
    return cell;
}

Ref<DisplayObject> FramePicker::onNewItem(DisplayObject& cell) {
    if (isDragging_ || isHidden_) return nullptr;
    const Ref<Image> frame = createIn<Image>(view_, images + "frames/" + cell.name);
    frame->name = cell.name;
    return frame;
}

bool FramePicker::isAboveRow(const DisplayObject& frame) const {
    Bounds area = screen().bounds();
    // The area ends at the top of the row. Only the frame's own point counts, so its edges may
    // overlap the row.
    area.yMax = base_->contentBounds().yMin;
    return area.contains(frame.worldPlace());
}

void FramePicker::onDragMoved(DisplayObject& frame, TouchEvent&) {
    frame.alpha = isAboveRow(frame) ? 1 : 0.5;
}

void FramePicker::onDragEnded(DisplayObject& frame, TouchEvent&) {
    // Cleared before the early return, so that the next frame can be pulled out whatever became of
    // this one.
    isDragging_ = false;
    if (isRemoved() || frame.isRemoved()) return;
    if (!isAboveRow(frame)) return options_.removePictureFrame(frame);
    component::disable<component::Draggable>(frame);
    options_.addPictureFrame(frame);
}

}  // namespace ruxi::spare
