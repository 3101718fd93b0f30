#pragma once

#include "levels/games/matching/piece_picker.h"

namespace ruxi::levels {

// Offers a copy of each brick, a sprite of a level document. A copy that is dropped on its brick shows it.
class BrickPicker : public PiecePicker {
  public:
    BrickPicker(MiniGameBase& game, std::vector<Ref<DisplayObject>> bricks, Callback<> onAllPlaced);

  private:
    Ref<DisplayObject> makeCell(int index) override;
    Ref<DisplayObject> makePiece(int index) override { return makeCell(index); }
    void showTaken(int index, bool isTaken) override { cell(index).isVisible = !isTaken; }
    bool place(int index, const Ref<DisplayObject>& piece, Vec2 point) override;

    std::vector<Ref<DisplayObject>> bricks_;
    Callback<> onAllPlaced_;
    std::size_t placedCount_ = 0;
};

}  // namespace ruxi::levels
