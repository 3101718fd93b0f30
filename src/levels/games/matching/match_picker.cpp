/*
 * Fills the shelf with cards and decides where a dropped shape belongs. Each item keeps its
 * picture together with the goals that still wait for it. A right drop takes one goal off that
 * list and hands the piece to `onRightDrop`, and the cell opens again only while goals are left.
 */
#include "levels/games/matching/match_picker.h"

#include "engine/base/random.h"
#include "engine/display/image.h"
#include "lib/graphics/display.h"
#include "lib/system/path_info.h"

namespace ruxi::levels {

namespace {

constexpr double cardMargins = 80;

std::string cardBasePath() {
    return matchImagePath("card-base.png");
}

PictureSize cardBaseSize() {
    return recordedSize(cardBasePath()).value_or(PictureSize());
}

Vec2 roomOnCard() {
    // The margins are totals for both sides: a base 300 wide leaves 220 for the shape.
    return {cardBaseSize().width - cardMargins, cardBaseSize().height - cardMargins};
}

}  // namespace

std::vector<MatchPair> MatchPicker::drawPairs(std::vector<MatchPair> pairs) {
    random().shuffle(pairs);
    // Cutting after the shuffle makes the choice random. A list shorter than `itemCount` stays as
    // it is, where a plain `resize` would add empty pairs.
    pairs.resize(std::min(pairs.size(), itemCount));
    return pairs;
}

MatchPicker::MatchPicker(MiniGameBase& game, MatchPickerOptions options)
    : PiecePicker(game, std::vector(options.items.size(), cardBaseSize().width)),
      options_(std::move(options)) {
    // The first item with a goal lends its card to the decoys, so that their pieces do not stand
    // out by size.
    for (const MatchItem& item : options_.items)
        if (!lentCard_ && !item.waiting.empty()) lentCard_ = item.waiting.back().card;
    random().shuffle(options_.items);
}

Ref<DisplayObject> MatchPicker::makeCell(int index) {
    const std::string& path = options_.items[index].path;
    const Ref<Group> card = createIn<Group>(*this);
    card->name = pathinfo(path).basename;
    createIn<Image>(*card, cardBasePath());
    // `shapes_` is looked up by cell index later, so cells have to be made in order, from 0 on.
    zoomObject(*shapes_.emplace_back(createIn<Image>(*card, path)), roomOnCard());
    return card;
}

Ref<DisplayObject> MatchPicker::makePiece(int index) {
    const MatchItem& item = options_.items[index];
    // A piece gets the size its card has on the screen. Without any card in the game it keeps the
    // size it has on the shelf.
    const Ref<MatchCard> card = item.waiting.empty() ? lentCard_ : item.waiting.back().card;
    const Ref<Image> piece = create<Image>(item.path);
    zoomObject(*piece, card ? Vec2{card->contentWidth(), card->contentHeight()} : roomOnCard());
    return piece;
}

void MatchPicker::showTaken(int index, bool isTaken) {
    if (options_.emptiesCells) shapes_[index]->isVisible = !isTaken;
}

bool MatchPicker::place(int index, const Ref<DisplayObject>& piece, Vec2 point) {
    std::vector<MatchGoal>& waiting = options_.items[index].waiting;
    const auto found = std::ranges::find_if(
        waiting, [point](const MatchGoal& goal) { return goal.region->contentBounds().contains(point); });
    if (found == waiting.end()) return false;
    // The goal is copied first, because erasing it makes `found` invalid.
    const MatchGoal goal = *found;
    waiting.erase(found);
    if (!waiting.empty()) setTaken(index, false);
    playSound("place_block");
    playSound("right1");
    options_.onRightDrop(piece, goal);
    return true;
}

// Asked only after `place` has refused the piece. A goal that was already served still counts as a
// wrong place if it is in the list.
bool MatchPicker::isWrongPlace(Vec2 point) const {
    return std::ranges::any_of(options_.wrongPlaces, [point](const Ref<DisplayObject>& object) {
        return object->contentBounds().contains(point);
    });
}

}  // namespace ruxi::levels
