#include "app/car/race/helper.h"

#include <algorithm>

#include "app/car/document/level_info.h"
#include "engine/base/random.h"
#include "engine/display/shape.h"
#include "levels/documents/load_level.h"
#include "levels/documents/road_folder.h"
#include "lib/system/path_info.h"
#include "lib/system/screen.h"

namespace ruxi::car {

namespace {

constexpr double roomBehindStart = 500;

bool hasStartMark(const std::string& levelName, int startTag) {
    const Ref<levels::VandemapLoader> piece = levels::loadLevel(levelName);
    if (!piece) return false;
    const bool hasMark = !piece->spritesWithTag(startTag).empty();
    piece->removeSelf();
    return hasMark;
}

}  // namespace

Span loadRoad(levels::LoaderManager& road, const std::string& levelId) {
    const std::string section =
        "level" + (levelId.empty() ? std::to_string(randomSomeUnique(1, sectionCount, 1).front()) : levelId);
    if (!isBareName(section)) throw ProgramError(levelId + " is not the name of a section");
    useRoadFolder();

    std::vector<std::string> pieces{section};
    if (levelId.empty() || !hasStartMark(section, road.lhTag.start))
        pieces = {"levelstart", section, "levelend"};
    const double end = levels::placePieces(road, pieces);
    if (road.loaders().size() != pieces.size() || !road.carPosMark)
        throw ProgramError("the road with " + section + " cannot be loaded");
    return {screen().L - roomBehindStart, end};
}

void useRoadFolder() {
    levels::setLevelPath(levels::roadFolder());
}

std::vector<Ref<Texture>> texturesIn(const Group& group) {
    std::vector<Ref<Texture>> textures;
    for (const Ref<DisplayObject>& child : group.children()) {
        if (const Ref<Shape> shape = child.as<Shape>(); shape && shape->fill.picture)
            textures.push_back(shape->fill.picture.texture);
        if (const Ref<Group> inner = child.as<Group>())
            std::ranges::move(texturesIn(*inner), std::back_inserter(textures));
    }
    return textures;
}

std::vector<int> randomSomeUnique(int min, int max, int count, std::vector<int>* exclude) {
    std::vector<int> numbers;
    for (long number = min; number <= max; ++number)
        if (!exclude || std::ranges::count(*exclude, number) == 0)
            numbers.push_back(static_cast<int>(number));
    if (count < 0 || count > std::ssize(numbers))
        throw ProgramError("cannot draw " + std::to_string(count) + " of " + std::to_string(numbers.size()) +
                           " numbers");
    random().shuffle(numbers);
    numbers.resize(count);
    if (exclude) exclude->insert(exclude->end(), numbers.begin(), numbers.end());
    return numbers;
}

}  // namespace ruxi::car
