/*
 * Builds a scrolling strip from rendered cells and makes the objects pulled out of it draggable.
 * build() fills a group, lets onInsertContent() place it, measures it and hands it to the scroll
 * view, which gets a function for making new items. Each object made there goes through
 * makeDraggable(), which passes its drag events on to the picker's own methods.
 */
#include "lib/ui/picker_view.h"

#include "lib/ui/component/horizontal_drag.h"

namespace ruxi {

void PickerView::build() {
    const Ref<Group> view = createIn<Group>(*this);
    for (int index = 0; index < itemCount_; ++index)
        if (const Ref<DisplayObject> cell = onCellRender(index)) view->insert(cell);
    onInsertContent(*view);

    // Measured only now, because onInsertContent() may change the content. The result stands in
    // for a width or height that isn't above 0.
    const Bounds box = boundsInParent(*view);
    DragableScrollViewOptions strip{.width = options_.width > 0 ? options_.width : box.width(),
                                    .height = options_.height > 0 ? options_.height : box.height(),
                                    .direction = options_.direction,
                                    .padding = options_.padding,
                                    .scrollDisabled = options_.scrollDisabled};
    if (!options_.dragDisabled)
        strip.newItem = [this](DisplayObject& cell) {
            // Looked up at each call, so a later change of draggable takes effect without a new
            // build().
            const Ref<DisplayObject> object = options_.draggable ? onNewItem(cell) : nullptr;
            if (object) makeDraggable(*object);
            return object;
        };
    picker_ = createIn<DragableScrollView>(*this, strip, view);
}

// Content that reaches from -20 to 180 has its centre at 80 and is moved by -80, so that its
// middle lies at the origin.
void PickerView::onInsertContent(Group& content) {
    const Vec2 centre = boundsInParent(content).centre();
    content.translate(-centre.x, -centre.y);
}

// Objects may outlive the picker that they came from, so they hold it.
void PickerView::makeDraggable(DisplayObject& object) {
    const Ref<PickerView> self = this;
    component::add<component::Draggable>(
        object,
        {.autoMove = false,
         .onBegan = [self](component::DragEvent& event) { self->onDragBegan(event.target, event.touch); },
         .onMoved =
             [self](component::DragEvent& event) {
                 // Draggable doesn't move the object itself here, so drag() has to run, and it
                 // does so before onDragMoved().
                 self->drag(event.target, event.dx, event.dy);
                 self->onDragMoved(event.target, event.touch);
             },
         .onEnded = [self](component::DragEvent& event) { self->onDragEnded(event.target, event.touch); },
         .onCancelled =
             [self](component::DragEvent& event) { self->onDragEnded(event.target, event.touch); }});
}

void PickerView::makeCellDraggable(DisplayObject& cell, bool isDraggable) {
    if (isDraggable)
        component::enable<component::HorizontalDrag>(cell);
    else
        component::disable<component::HorizontalDrag>(cell);
}

}  // namespace ruxi
