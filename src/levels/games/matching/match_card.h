#pragma once

#include "engine/display/group.h"
#include "levels/games/matching/match_images.h"

namespace ruxi::levels {

// A silhouette in the level, with the shape that belongs there hidden on top of it.
class MatchCard : public Group {
  public:
    // Fitted into a level object, at its place and on top of its group.
    static Ref<MatchCard> createOn(const DisplayObject& place, const MatchPair& pair);
    explicit MatchCard(MatchPair pair) : pair_(std::move(pair)) {}

    void showShape() { shape_->isVisible = true; }
    void hideSilhouette() { silhouette_->isVisible = false; }

  private:
    void build() override;

    MatchPair pair_;
    Ref<DisplayObject> silhouette_, shape_;
};

}  // namespace ruxi::levels
