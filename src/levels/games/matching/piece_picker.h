#pragma once

#include <map>

#include "levels/games/mini_game_base.h"
#include "lib/ui/picker_view.h"

namespace ruxi::levels {

// A shelf on the bottom edge of a game's view, out of which fingers pull pieces. A cell gives one piece at a
// time, and a piece that is put in no right place flies back. Subclasses say what is right.
class PiecePicker : public PickerView {
  protected:
    // One width for each cell, as it is on the screen.
    PiecePicker(MiniGameBase& game, const std::vector<double>& cellWidths);
    void build() override;

    // Both are centred on their origin. Cells count from 0.
    virtual Ref<DisplayObject> makeCell(int index) = 0;
    virtual Ref<DisplayObject> makePiece(int index) = 0;
    virtual void showTaken(int /*index*/, bool /*isTaken*/) {}
    // Returns whether a piece that was let go at a point of the screen belongs there. If so, the subclass
    // owns the piece from now on, and its cell stays taken.
    virtual bool place(int index, const Ref<DisplayObject>& piece, Vec2 point) = 0;
    virtual bool isWrongPlace(Vec2 /*point*/) const { return false; }

    DisplayObject& cell(int index) const { return *cells_[index]; }
    void setTaken(int index, bool isTaken);
    void playSound(const std::string& sound) const { game_.ctx->host->sndMgr->play(sound); }

    MiniGameBase& game_;

  private:
    Ref<DisplayObject> onCellRender(int index) final;
    Ref<DisplayObject> onNewItem(DisplayObject& cell) final;
    void onDragBegan(DisplayObject& piece, TouchEvent&) final;
    void onDragEnded(DisplayObject& piece, TouchEvent& event) final;

    std::vector<Ref<DisplayObject>> cells_;
    std::map<const DisplayObject*, int> origins_;  // the cell of each piece that is being dragged
    double startX_ = 0;                            // where the next cell goes
};

// The flight of a piece to a point of the screen; the caller may add to it.
TransitionOptions flightTo(const DisplayObject& piece, Vec2 point, TransitionCallback onComplete);

}  // namespace ruxi::levels
