#pragma once

#include "app/car/document/car_config.h"
#include "app/tools/sticker_shelf.h"

namespace ruxi::car {

// A shelf as wide as the screen, along its bottom. Cells stand side by side.
class BasePickerView : public StickerShelf {
  protected:
    // `endRoom` is kept free for what lies over its right end. New stickers are carried in `top`.
    BasePickerView(int itemCount, double endRoom, Group& top, AttachmentManager& manager);
    void build() override;
    Group& top() override { return top_; }
    // A new cell around a picture, after the last one.
    Ref<Group> newCell(const std::string& name, const Ref<DisplayObject>& picture, double gap);

  private:
    Group& top_;
    double startX_ = 0;
};

// One category of stickers.
class AttachmentPicker : public BasePickerView {
  public:
    AttachmentPicker(std::vector<CatalogueEntry> entries, Group& top, AttachmentManager& manager);

  protected:
    Ref<DisplayObject> onCellRender(int index) override;
    Ref<Sticker> newSticker(Group& parent, DisplayObject& cell) override;

  private:
    std::vector<CatalogueEntry> entries_;
};

// A shelf for each category of the catalogue, and a column of buttons to choose among them.
class AttachmentPickerGroup : public Group {
  public:
    AttachmentPickerGroup(Group& top, AttachmentManager& manager) : top_(top), manager_(manager) {}

    Signal<Sticker&, TouchEvent&> onMoved, onEnded;  // those of all shelves

    void select(int category);  // from 0
    // While it is, nothing can be pulled out.
    void setHidden(bool isHidden);
    // Stickers that came from no shelf can be dragged like new ones.
    void adoptAttachments();

  protected:
    void build() override;

  private:
    void addSelector(const std::vector<std::string>& categories);

    Group& top_;
    AttachmentManager& manager_;
    Ref<Group> pickersGroup_;
    std::vector<Ref<AttachmentPicker>> pickers_;
    std::vector<Subscription> relays_;
    int selected_ = 0;
    TransitionManager transMgr_;
};

}  // namespace ruxi::car
