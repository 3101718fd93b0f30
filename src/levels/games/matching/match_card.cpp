/*
 * Builds a card from two pictures, one over the other, and fits it into a level object. The shape
 * is first scaled to the silhouette, then the card as a whole to the object, so both keep the same
 * size.
 */
#include "levels/games/matching/match_card.h"

#include "engine/display/image.h"
#include "lib/graphics/display.h"
#include "lib/system/path_info.h"

namespace ruxi::levels {

namespace {

// Both lie in one group, so the camera's zoom does not count.
void fitInto(DisplayObject& object, const DisplayObject& place) {
    // A mirrored object has a negative scale but still a positive size: 100 wide at -0.5 leaves
    // room for 50.
    const Vec2 room{place.width() * std::abs(place.xScale), place.height() * std::abs(place.yScale)};
    const Vec2 factor = getObjectScaleValue({object.width(), object.height()}, room);
    object.scale(factor.x, factor.y);
}

}  // namespace

Ref<MatchCard> MatchCard::createOn(const DisplayObject& place, const MatchPair& pair) {
    if (!place.parent()) throw ProgramError("the place " + place.name + " of a match card is gone");
    const Ref<MatchCard> card = createIn<MatchCard>(*place.parent(), pair);
    card->translate(place.x, place.y);
    fitInto(*card, place);
    return card;
}

void MatchCard::build() {
    name = pathinfo(pair_.silhouette).basename;
    silhouette_ = createIn<Image>(*this, pair_.silhouette);
    shape_ = createIn<Image>(*this, pair_.shape);
    fitInto(*shape_, *silhouette_);
    shape_->isVisible = false;
}

}  // namespace ruxi::levels
