#pragma once

#include "levels/games/matching/match_card.h"
#include "levels/games/matching/piece_picker.h"

namespace ruxi::levels {

// A place that waits for one shape.
struct MatchGoal {
    Ref<DisplayObject> region;  // where the shape may be dropped
    Ref<MatchCard> card;
};

// One cell. Without a goal it is a decoy.
struct MatchItem {
    std::string path;
    std::vector<MatchGoal> waiting;
};

struct MatchPickerOptions {
    std::vector<MatchItem> items;
    std::vector<Ref<DisplayObject>> wrongPlaces;  // a drop there that is not right sounds wrong
    bool emptiesCells = false;                    // a cell shows no shape while that is out
    // Takes over a piece that was dropped on its goal, which then waits no longer.
    std::function<void(const Ref<DisplayObject>& piece, const MatchGoal&)> onRightDrop;
};

// Offers shapes on cards. After a right drop a cell takes touches only while another goal waits for it.
class MatchPicker : public PiecePicker {
  public:
    static constexpr std::size_t itemCount = 5;
    // So many different pairs, at random.
    static std::vector<MatchPair> drawPairs(std::vector<MatchPair> pairs);

    // Shuffles the items.
    MatchPicker(MiniGameBase& game, MatchPickerOptions options);

  private:
    Ref<DisplayObject> makeCell(int index) override;
    Ref<DisplayObject> makePiece(int index) override;
    void showTaken(int index, bool isTaken) override;
    bool place(int index, const Ref<DisplayObject>& piece, Vec2 point) override;
    bool isWrongPlace(Vec2 point) const override;

    MatchPickerOptions options_;
    Ref<MatchCard> lentCard_;  // gives decoys their size
    std::vector<Ref<DisplayObject>> shapes_;
};

}  // namespace ruxi::levels
