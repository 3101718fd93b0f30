#include "strokes/drawing/sticker_layer.h"

#include <algorithm>

#include "engine/display/helpers.h"

namespace ruxi {

Vec2 StickerLayer::stickerScale() const {
    return {stickerGroup().worldXScale(), stickerGroup().worldYScale()};
}

std::vector<Ref<Sticker>> StickerLayer::attachments() const {
    std::vector<Ref<Sticker>> stickers;
    for (const Ref<DisplayObject>& child : stickerGroup().children())
        if (const Ref<Sticker> sticker = child.as<Sticker>()) stickers.push_back(sticker);
    return stickers;
}

void StickerLayer::addAttachment(const Ref<Sticker>& sticker) {
    changeParent(sticker, stickerGroup());
}

void StickerLayer::replaceAttachmentsTouchListener(
    const std::function<TouchListener(Sticker&)>& listenerFor) {
    for (const Ref<Sticker>& sticker : attachments()) sticker->onTouch = listenerFor(*sticker);
}

Ref<Sticker> StickerLayer::getLatestAttachment() const {
    const std::vector<Ref<Sticker>> stickers = attachments();
    return stickers.empty() ? nullptr : stickers.back();
}

Ref<Sticker> StickerLayer::getPrevAttachment(const Sticker* like) const {
    std::vector<Ref<Sticker>> below = attachments();
    if (below.size() < 2) return nullptr;
    below.pop_back();
    const auto same = std::find_if(below.rbegin(), below.rend(), [like](const Ref<Sticker>& sticker) {
        return like && sticker->typeName == like->typeName;
    });
    return same == below.rend() ? below.back() : *same;
}

int StickerLayer::getAttachmentsCountByType(std::string_view typeName) const {
    return static_cast<int>(std::ranges::count(attachments(), typeName, [](const Ref<Sticker>& sticker) {
        return std::string_view(sticker->typeName);
    }));
}

}  // namespace ruxi
