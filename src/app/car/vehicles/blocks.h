#pragma once

#include "engine/display/group.h"

namespace ruxi::car {

enum class BlockType { wheel, paster, body };

// Tells a block car what its blocks are, by their names.
class BlockCatalogue {
  public:
    virtual ~BlockCatalogue() = default;
    virtual BlockType getBlockType(const std::string& name) const = 0;
    // A wheel that is not round rolls on the outline of its picture.
    virtual bool checkEllipticalWheel(const std::string& name) const = 0;
    virtual std::string getBlockPath(const std::string& name) const = 0;
};

// Knows the wheels and stickers of the car page by their file names. All else is body.
const BlockCatalogue& stockBlocks();

// The car of a course as blocks, on top of `parent`: its body, then its wheels. `courseDir` ends in "/".
Ref<Group> loadSimpleCar(Group& parent, const std::string& courseDir);

}  // namespace ruxi::car
