#pragma once

#include <map>

#include "levels/documents/level_settings.h"
#include "levels/level_piece.h"

namespace ruxi::levels {

// The tags that mean something on a road.
struct RoadTags {
    int start = 1, goal = 2, ground = 3;
    int test = 6;  // a start that counts in test mode only
};

// A road: pieces that were placed one after another. It sorts what they show into shared groups, so that
// the ground of all of them lies between what is behind the road and what is in front.
class LoaderManager : public RefCounted {
  public:
    explicit LoaderManager(Group& parent = stage());

    const Ref<Group> layer;
    const Ref<Group> behind, grounds, front, frontCover;  // in the layer, back to front
    RoadTags lhTag;
    Ref<DisplayObject> carPosMark, endPosMark;  // of the latest piece that has one
    bool hasTestTag = false;

    // Empties the piece's view: its batch "kuai" is the ground.
    void addLoader(const Ref<LevelPiece>& piece);
    // For a piece that comes while the level runs. Its ground is "road", or else "kuai". It leaves a test
    // start that has been found alone.
    struct Insertion {
        bool isUnit = false;  // its view stays whole, wherever that lies
        bool readsTestTag = false;
    };
    void insertLoader(const Ref<LevelPiece>& piece, Insertion insertion);
    // Takes the piece and all that it shows.
    void removeLoader(const Ref<LevelPiece>& piece);
    const std::vector<Ref<LevelPiece>>& loaders() const { return loaders_; }
    std::vector<Ref<DisplayObject>> allSprites() const;
    // The last of that name that the piece has placed.
    Ref<DisplayObject> spriteWithUniqueName(std::string_view name, const LevelPiece& piece) const;
    void setPaused(bool isPaused);
    // Takes all pieces, the layer and all in it.
    void removeSelf();

  private:
    void takeTestMark(const LevelPiece& piece);
    void distribute(const LevelPiece& piece, const Ref<Group>& ground);

    std::vector<Ref<LevelPiece>> loaders_;
    std::multimap<const LevelPiece*, Ref<DisplayObject>> distributed_;
};

// Loads levels with their paths started and adds them to a road with physics: the first in place, each
// later one overlapping the one before by 20. One that cannot be loaded is left out. Returns the x at
// which a further piece would begin.
double placePieces(LoaderManager& road, const std::vector<std::string>& levelNames,
                   const VandemapSettings& settings = levelSettings());

}  // namespace ruxi::levels
