/*
 * Keeps the pieces of a road together and spreads the children of their views over shared groups.
 * Adding a piece first updates the start and goal marks, then moves its children and records them
 * in distributed_, because the piece's own view no longer holds them. Removal uses that record to
 * take them out of the shared groups. placePieces() loads levels and works out the shift of each
 * one from the right edge of the last.
 */
#include "levels/documents/loader_manager.h"

#include "levels/documents/load_level.h"
#include "lib/config/app.h"

namespace ruxi::levels {

namespace {

constexpr double overlap = 20;

bool takeMark(Ref<DisplayObject>& mark, const LevelPiece& piece, int tag) {
    const std::vector<Ref<DisplayObject>> tagged = piece.spritesWithTag(tag);
    // The last sprite with the tag is taken. Without one the mark keeps its value, so an earlier
    // piece's mark stays valid.
    if (!tagged.empty()) mark = tagged.back();
    return !tagged.empty();
}

}  // namespace

// Members are initialised in the order of their declaration, so layer exists before the groups
// inside it, and their order there is the order of drawing.
LoaderManager::LoaderManager(Group& parent)
    : layer(createIn<Group>(parent)),
      behind(createIn<Group>(*layer)),
      grounds(createIn<Group>(*layer)),
      front(createIn<Group>(*layer)),
      frontCover(createIn<Group>(*layer)) {}

void LoaderManager::addLoader(const Ref<LevelPiece>& piece) {
    takeMark(carPosMark, *piece, lhTag.start);
    takeMark(endPosMark, *piece, lhTag.goal);
    // Comes after the normal start, so that in test mode a test start replaces it.
    takeTestMark(*piece);
    distribute(*piece, piece->batchWithUniqueName("kuai"));
    loaders_.push_back(piece);
}

void LoaderManager::insertLoader(const Ref<LevelPiece>& piece, Insertion insertion) {
    // Once a test start has been found, the normal start of a later piece must not replace it.
    if (!hasTestTag) takeMark(carPosMark, *piece, lhTag.start);
    takeMark(endPosMark, *piece, lhTag.goal);
    if (insertion.readsTestTag) takeTestMark(*piece);
    const Ref<Group> road = piece->batchWithUniqueName("road");
    if (!insertion.isUnit) distribute(*piece, road ? road : piece->batchWithUniqueName("kuai"));
    loaders_.push_back(piece);
}

void LoaderManager::takeTestMark(const LevelPiece& piece) {
    if (app().config.testMode && takeMark(carPosMark, piece, lhTag.test)) hasTestTag = true;
}

void LoaderManager::distribute(const LevelPiece& piece, const Ref<Group>& ground) {
    // Taken before the first child moves, since each move changes the view. With the ground at 2
    // of 5 children, 0 and 1 go behind, 2 to the grounds, and 3 and 4 in front.
    const int groundIndex = piece.view()->indexOf(ground.get());
    int index = 0;
    for (const Ref<DisplayObject>& child : piece.view()->children()) {
        (index < groundIndex ? behind : index == groundIndex ? grounds : front)->insert(child);
        distributed_.emplace(&piece, child);
        ++index;
    }
}

void LoaderManager::removeLoader(const Ref<LevelPiece>& piece) {
    piece->removeSelf();
    while (const auto entry = distributed_.extract(piece.get())) entry.mapped()->removeSelf();
    // piece may refer to an element of loaders_ itself, which the erasing would overwrite while it
    // compares, hence the copy.
    std::erase(loaders_, Ref(piece));
    // A mark that went with the piece is cleared; an earlier piece's mark does not come back.
    for (Ref<DisplayObject>* mark : {&carPosMark, &endPosMark})
        if (*mark && (*mark)->isRemoved()) *mark = nullptr;
}

std::vector<Ref<DisplayObject>> LoaderManager::allSprites() const {
    std::vector<Ref<DisplayObject>> sprites;
    for (const Ref<LevelPiece>& piece : loaders_)
        std::ranges::copy(piece->allLevelSprites(), std::back_inserter(sprites));
    return sprites;
}

Ref<DisplayObject> LoaderManager::spriteWithUniqueName(std::string_view name, const LevelPiece& piece) const {
    const Ref<DisplayObject> sprite = piece.getSpriteByUniqueName(name);
    return sprite && levelObject(sprite)->loaderID == &piece ? sprite : nullptr;
}

void LoaderManager::setPaused(bool isPaused) {
    for (const Ref<LevelPiece>& piece : loaders_) piece->setPaused(isPaused);
}

void LoaderManager::removeSelf() {
    for (const Ref<LevelPiece>& piece : std::exchange(loaders_, {})) piece->removeSelf();
    layer->removeSelf();
    distributed_.clear();
    carPosMark = endPosMark = nullptr;
}

double placePieces(LoaderManager& road, const std::vector<std::string>& levelNames,
                   const VandemapSettings& settings) {
    std::optional<double> next;
    for (const std::string& name : levelNames) {
        const Ref<VandemapLoader> piece = loadLevel(name, {.settings = settings, .startAllPaths = true});
        if (!piece) continue;
        const Bounds bounds = piece->view()->localBounds().value_or(Bounds{});
        // If the first piece spans 0 to 500, next is 480. A second one spanning 10 to 610 is
        // shifted by 470, and next becomes 610 + 470 - 20 = 1060. The bounds must be read before
        // addLoader() empties the view.
        const double shift = next ? *next - bounds.xMin : 0;
        piece->addPhysics(shift, 0);
        next = bounds.xMax + shift - overlap;
        road.addLoader(piece);
    }
    return next.value_or(0);
}

}  // namespace ruxi::levels
