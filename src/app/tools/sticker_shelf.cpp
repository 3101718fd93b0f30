#include "app/tools/sticker_shelf.h"

namespace ruxi {

Ref<DisplayObject> StickerShelf::onNewItem(DisplayObject& cell) {
    if (isHidden || manager_.isDragging()) return nullptr;
    const Ref<Sticker> sticker = newSticker(top(), cell);
    // As large as it will be on the layer.
    const Vec2 factor = manager_.canvasLayer().stickerScale();
    if (sticker) sticker->scale(factor.x, factor.y);
    return sticker;
}

void StickerShelf::onDragBegan(DisplayObject& object, TouchEvent&) {
    const Ref<Sticker> sticker = Ref(&object).as<Sticker>();
    sticker->setPlaying(true);
    manager_.active(sticker);
    AttachmentManager::setTargetStrokeWidth(*sticker);
}

void StickerShelf::onDragMoved(DisplayObject& object, TouchEvent& event) {
    const Ref<Sticker> sticker = Ref(&object).as<Sticker>();
    sticker->setStrokeWidth(0);
    onMoved.emit(*sticker, event);
}

void StickerShelf::onDragEnded(DisplayObject& object, TouchEvent& event) {
    const Ref<Sticker> sticker = Ref(&object).as<Sticker>();
    onEnded.emit(*sticker, event);
    sticker->setPlaying(false);
    manager_.drop(sticker);
}

}  // namespace ruxi
