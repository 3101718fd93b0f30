#pragma once

#include <array>
#include <map>

#include "app/car/painting/shelves.h"
#include "strokes/drawing/wheel.h"

namespace ruxi::car {

// The sticker manager for wheels: it has no buttons, and a wheel that is dropped on another replaces it.
class WheelManager : public AttachmentManager {
  public:
    WheelManager(Context& context, WheelRack& rack, Callback<> onChange)
        : AttachmentManager(context, rack, std::move(onChange)), rack_(rack) {}

    // Whether the car can stand: on two wheels, or on a component.
    virtual bool checkCanGotoNextStep() const;

  protected:
    void build() override;
    void makeRoomFor(const Sticker& wheel) override;

  private:
    WheelRack& rack_;
};

// The shelf of stock wheels. A dragged wheel moves on a grid, so that two are easily set level.
class WheelPicker : public BasePickerView {
  public:
    // `scale` is that of icons and new wheels. With `onAdd`, the first cell is a button that calls it.
    // `endRoom` is kept free at the right end.
    WheelPicker(double scale, Callback<> onAdd, double endRoom, Group& top, WheelManager& manager);

  protected:
    Ref<DisplayObject> onCellRender(int index) override;
    Ref<Sticker> newSticker(Group& parent, DisplayObject& cell) override;
    void onDragEnded(DisplayObject& wheel, TouchEvent& event) override;
    void drag(DisplayObject& wheel, double dx, double dy) override;

  private:
    double scale_;
    Callback<> onAdd_;
    std::map<const DisplayObject*, Vec2> lags_;  // of each held wheel behind its finger
};

// A shelf of large wheels and one of small ones, with two dots to choose between them.
class WheelPickerView : public Group {
  public:
    WheelPickerView(Group& top, WheelManager& manager, Callback<> onAdd = {})
        : top_(top), manager_(manager), onAdd_(std::move(onAdd)) {}

    Signal<int> onTabSelected;  // from 0
    void selectTab(int index);
    // While it is, nothing can be pulled out, and the dots are gone.
    void setHidden(bool isHidden);
    // A wheel that came from no shelf can be dragged like a new one.
    void adopt(Sticker& wheel) { shelves_[0]->makeDraggable(wheel); }

  protected:
    void build() override;

  private:
    Group& top_;
    WheelManager& manager_;
    Callback<> onAdd_;
    std::array<Ref<WheelPicker>, 2> shelves_;
    std::array<Ref<Image>, 2> chosenLooks_;
    Ref<Group> tabBar_;
};

}  // namespace ruxi::car
