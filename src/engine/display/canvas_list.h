#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "engine/display/canvas_texture.h"
#include "engine/display/group.h"

namespace ruxi {

struct CanvasPaint;

// What was drawn on a canvas, oldest first, and what painting it costs. It owns the objects among that, and
// knows no picture.
class CanvasList {
  public:
    using Entry = CanvasTexture::Entry;

    // `frame` leads from the canvas's units to pixels.
    explicit CanvasList(const Transform& frame) : frame_(frame) {}
    ~CanvasList() { holder_->removeSelf(); }

    // It waits behind the list until that takes in all that waits.
    void queue(Entry entry);
    void takeIn() { count_ = static_cast<int>(listed_.size()); }
    bool hasQueued() const { return count_ < static_cast<int>(listed_.size()); }

    int count() const { return count_; }
    const Entry& entry(int index) const { return listed_[index].entry; }
    // What an entry paints now.
    CanvasPaint look(int index) const;
    // The same, and keeps in mind what it costs and how it looks.
    CanvasPaint paint(int index);
    // What it cost to paint all from an entry on.
    std::uint64_t costFrom(int first) const;
    // The first object of a stretch that no longer looks as it was painted.
    int firstChanged(int begin, int end) const;

    // Takes entries out, given from the first to the last, and removes the objects that are in it no more.
    void erase(const std::vector<int>& going);

  private:
    struct Listed {
        Entry entry;
        std::uint32_t cost = 0;
        std::uint64_t print = 0;  // of an object as it was painted
    };

    Transform frame_;
    std::deque<Listed> listed_;     // a long list would take ms to move as it grows
    int count_ = 0;                 // of them, without those that wait
    int objects_ = 0;               // among them all
    Ref<Group> holder_{new Group};  // of the objects, off the stage
};

}  // namespace ruxi
