#pragma once

#include "engine/draw/texture.h"
#include "levels/documents/loader_manager.h"
#include "lib/ui/axis.h"

namespace ruxi::car {

// Chains a road, with physics, in an empty manager, and returns how far it reaches. A section with a start
// mark is the whole road; any other lies between the start and the end. Without a `levelId` a random one is
// taken. Throws when a piece is missing or damaged, or the id is no plain name.
Span loadRoad(levels::LoaderManager& road, const std::string& levelId);

// Makes loadLevel() look among the pieces of the road.
void useRoadFolder();

// The textures of all pictures in a group. While they are held, building the same again decodes no file.
std::vector<Ref<Texture>> texturesIn(const Group& group);

// `count` different numbers from `min` to `max`, none of them in `exclude`, to which they are added. Throws
// when there are not so many.
std::vector<int> randomSomeUnique(int min, int max, int count, std::vector<int>* exclude = nullptr);

}  // namespace ruxi::car
