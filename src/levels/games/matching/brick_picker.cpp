/*
 * Lets the player fill in bricks by dragging copies of them from the shelf. A copy is made from
 * the brick's own sprite data, once for the cell and again for each piece pulled out. A piece
 * dropped within its brick's bounds flies to the brick's place, where it is replaced by the brick
 * itself, and the last landing calls `onAllPlaced_`.
 */
#include "levels/games/matching/brick_picker.h"

#include "levels/documents/load_level.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

std::vector<double> widthsOf(const std::vector<Ref<DisplayObject>>& bricks) {
    std::vector<double> widths;
    for (const Ref<DisplayObject>& brick : bricks) widths.push_back(brick->contentWidth());
    return widths;
}

Ref<LHSprite> copyOf(const Ref<DisplayObject>& brick, Group& parent) {
    const Ref<LHSprite> sprite = brick.as<LHSprite>();
    // A brick that is no sheet sprite gives an empty result, which `makeCell` turns into an error.
    if (!sprite) return {};
    const SpriteInfo& info = sprite->spriteInfo;
    return createSpriteFromSHDocument(parent, {info.spriteName, info.sheetName, info.sceneName},
                                      sprite->settings);
}

}  // namespace

// The base class is set up first, so the widths are read before the bricks are moved away.
BrickPicker::BrickPicker(MiniGameBase& game, std::vector<Ref<DisplayObject>> bricks, Callback<> onAllPlaced)
    : PiecePicker(game, widthsOf(bricks)), bricks_(std::move(bricks)), onAllPlaced_(std::move(onAllPlaced)) {}

Ref<DisplayObject> BrickPicker::makeCell(int index) {
    const Ref<DisplayObject>& brick = bricks_[index];
    const Ref<LHSprite> copy = copyOf(brick, *this);
    if (!copy) throw missingError("sheet sprite of", uniqueNameOf(brick), brick);
    copy->name = copy->spriteInfo.spriteName;
    copy->x = copy->y = 0;
    // The size on the screen is taken, so the copy matches a brick that the level has scaled.
    copy->setSize(brick->contentWidth(), brick->contentHeight());
    return copy;
}

bool BrickPicker::place(int index, const Ref<DisplayObject>& piece, Vec2 point) {
    const Ref<DisplayObject> brick = bricks_[index];
    if (!brick->contentBounds().contains(point)) return false;
    // The brick is counted when the piece lands, not when it is dropped, so the game cannot end in
    // mid-flight. A placed cell stays taken, so each brick counts once.
    const auto land = [this, brick](DisplayObject& landed) {
        landed.removeSelf();
        brick->isVisible = true;
        playSound("place_block");
        // Empty cells do not tell: another finger may still hold a piece.
        if (++placedCount_ == bricks_.size()) onAllPlaced_();
    };
    game_.transMgr.add(piece, flightTo(*piece, brick->worldPlace(), land));
    return true;
}

}  // namespace ruxi::levels
