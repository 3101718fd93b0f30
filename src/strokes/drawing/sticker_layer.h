#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "strokes/drawing/sticker.h"

namespace ruxi {

// What stickers are placed on, as their tools see it: a drawing, a car's body, a car's wheels.
class StickerLayer {
  public:
    // Where stickers have to stay, and where they have to be dropped, in content coordinates.
    virtual Bounds getBounds() const = 0;
    virtual Bounds getAttachmentBounds() const { return getBounds(); }
    // The scale of a new sticker.
    Vec2 stickerScale() const;

    // On top. It keeps its place, size and turn on the screen.
    void addAttachment(const Ref<Sticker>& sticker);
    void removeAttachment(const Ref<Sticker>& sticker) { sticker->removeSelf(); }
    void replaceAttachmentsTouchListener(const std::function<TouchListener(Sticker&)>& listenerFor);

    std::vector<Ref<Sticker>> attachments() const;  // back to front
    Ref<Sticker> getLatestAttachment() const;
    // The one to go when there are too many: the nearest of the same type below the
    // top, else the one just below it.
    Ref<Sticker> getPrevAttachment(const Sticker* like = nullptr) const;
    int getAttachmentCount() const { return static_cast<int>(attachments().size()); }
    int getAttachmentsCountByType(std::string_view typeName) const;

  protected:
    ~StickerLayer() = default;
    // The stickers are among its children.
    virtual Group& stickerGroup() const = 0;
};

}  // namespace ruxi
