/*
 * Packs display objects into one picture with a JSON description of its frames. The objects gather
 * in a group, pack() gives each a place and fixes the size of the sheet, and then both files can
 * be written. Adding an object resets that size, so pack() has to run again before writing.
 */
#include "spare/graphics/sprite_sheet_packer.h"

#include "engine/base/random.h"
#include "engine/display/capture.h"
#include "engine/display/container.h"
#include "engine/files/file.h"
#include "engine/files/json.h"
#include "lib/system/logger.h"
#include "spare/graphics/block_packing.h"

namespace ruxi::spare {

SpriteSheetPacker::SpriteSheetPacker(std::string filename, Folder fileRoot, double padding)
    : filename_(std::move(filename)),
      fileRoot_(fileRoot),
      padding_(padding),
      group_(new Container(0, 0, 0, 0)) {
    // A container is captured at its own size, with the empty margins.
    group_->anchorX = group_->anchorY = 0;
}

void SpriteSheetPacker::addImage(const Ref<DisplayObject>& object) {
    group_->insertNeutral(object);
    const std::string name = object->name.empty() ? random().id(12) : object->name;
    images_.push_back({object, name, {0, 0, object->width(), object->height()}});
    size_ = {};
}

void SpriteSheetPacker::addImages(const std::vector<Ref<DisplayObject>>& objects) {
    for (const Ref<DisplayObject>& object : objects) addImage(object);
}

void SpriteSheetPacker::pack() {
    // Largest area first. `images_` itself is reordered, so `sizes` and `packing.places` follow
    // its new order.
    std::ranges::stable_sort(images_, std::greater(),
                             [this](const Entry& entry) { return padded(entry).x * padded(entry).y; });
    std::vector<Vec2> sizes;
    for (const Entry& entry : images_) sizes.push_back(padded(entry));
    const Packing packing = packBlocks(sizes);
    for (std::size_t i = 0; i < images_.size(); ++i) {
        auto& [object, name, frame] = images_[i];
        const Bounds own = object->localBounds().value_or(Bounds());
        // With padding 8 a frame 32 wide takes 40: at place 40 it lies from 44 to 76, with 4 free
        // on each side.
        frame.x = packing.places[i].x + padding_ / 2;
        frame.y = packing.places[i].y + padding_ / 2;
        // Puts the object's left edge on the frame's, wherever its origin is: a frame at 44 and
        // bounds from -16 give 60.
        object->x = frame.x - own.xMin;
        object->y = frame.y - own.yMin;
    }
    size_ = {std::ceil(packing.size.x), std::ceil(packing.size.y)};
    group_->setSize(size_.x, size_.y);
}

std::string SpriteSheetPacker::description() const {
    Json frames = Json::array(), frameIndex = Json::object();
    for (const auto& [object, name, frame] : images_) {
        frames.push_back({{"x", frame.x}, {"y", frame.y}, {"width", frame.width}, {"height", frame.height}});
        // The size is read after the push, so the first frame gets number 1. Of two objects with
        // the same name the later takes the entry, though both frames are listed.
        frameIndex[name] = frames.size();
    }
    const Json sheet = {{"frames", frames}, {"sheetContentWidth", size_.x}, {"sheetContentHeight", size_.y}};
    return encodeJson({{"sheet", sheet}, {"frameIndex", frameIndex}});
}

bool SpriteSheetPacker::writeSpriteFile() const {
    if (width() == 0 || height() == 0) {
        Log.info("Pack nothing!!!");
        return false;
    }
    const bool isDescribed = saveFile(filename_ + ".json", description(), fileRoot_);
    // The picture is written even when the description failed, as `isDescribed` is tested last.
    return saveObject(*group_, filename_ + ".png", fileRoot_) && isDescribed;
}

}  // namespace ruxi::spare
