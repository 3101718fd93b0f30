/*
 * Sets up a round of matching: shapes are drawn, each game object gets the silhouette of one of
 * them, and a picker offers them all. A right drop sends the piece to its card, which then shows
 * the shape before the picker hides and the object's trigger fires.
 */
#include "levels/games/matching/match.h"

#include "engine/base/random.h"
#include "levels/games/matching/match_picker.h"

namespace ruxi::levels {

void Match::init(const GameObjects& objects, const Values&) {
    const std::vector<MatchPair> pairs = MatchPicker::drawPairs(trainMatchList("flat_shape"));
    MatchPickerOptions picker{.wrongPlaces = objects.objects,
                              .onRightDrop = std::bind_front(&Match::land, this)};
    for (const MatchPair& pair : pairs) picker.items.push_back({.path = pair.shape});
    for (const Ref<DisplayObject>& goal : objects.objects) {
        // Several objects may draw the same shape, and shapes that none draws remain as decoys.
        const int drawn = random().whole(0, static_cast<int>(pairs.size()) - 1);
        // Items and pairs share their indices only until the picker shuffles the items, so the
        // goals are added before it is made.
        picker.items[drawn].waiting.push_back({goal, MatchCard::createOn(*goal, pairs[drawn])});
    }
    setPicker(createIn<MatchPicker>(*view, *this, std::move(picker)));
}

void Match::land(const Ref<DisplayObject>& piece, const MatchGoal& goal) {
    transMgr.add(piece, flightTo(*piece, goal.card->worldPlace(), [this, goal](DisplayObject& landed) {
                     landed.removeSelf();
                     checkPassed(goal);
                 }));
}

void Match::checkPassed(const MatchGoal& goal) {
    goal.card->showShape();
    hide();
    playerTrigger(goal.region);
}

}  // namespace ruxi::levels
