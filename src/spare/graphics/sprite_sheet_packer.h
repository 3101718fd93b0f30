#pragma once

#include <string>
#include <vector>

#include "engine/display/group.h"
#include "engine/draw/sheet.h"

namespace ruxi::spare {

// Lays display objects out on one sheet, and writes its picture and the description that
// `getSheetInfo()` reads. It owns the objects, and keeps them off the display.
class SpriteSheetPacker {
  public:
    // `filename` is without an ending.
    explicit SpriteSheetPacker(std::string filename, Folder fileRoot = Folder::documents, double padding = 8);
    SpriteSheetPacker(const SpriteSheetPacker&) = delete;
    ~SpriteSheetPacker() { group_->removeSelf(); }

    // The frame is named after the object, or at random when that has no name.
    void addImage(const Ref<DisplayObject>& object);
    void addImages(const std::vector<Ref<DisplayObject>>& objects);
    void pack();
    // False when nothing is packed, or a file could not be written.
    bool writeSpriteFile() const;

    // What the packed frames cover. The picture is half a padding larger on every side.
    double width() const { return std::max(0.0, size_.x - padding_); }
    double height() const { return std::max(0.0, size_.y - padding_); }

  private:
    struct Entry {
        Ref<DisplayObject> object;
        std::string name;
        Frame frame;
    };
    Vec2 padded(const Entry& entry) const {
        return {entry.frame.width + padding_, entry.frame.height + padding_};
    }
    std::string description() const;

    std::string filename_;
    Folder fileRoot_;
    double padding_;
    Ref<Group> group_;
    std::vector<Entry> images_;
    Vec2 size_;  // of the picture; 0 until all images are packed
};

}  // namespace ruxi::spare
