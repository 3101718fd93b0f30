#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <variant>
#include <vector>

#include "engine/draw/draw_list.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/stamps.h"

namespace ruxi {

// What is painted for one entry: either dabs, or an object as it looked.
struct CanvasPaint {
    std::shared_ptr<const StampBatch> stamps;
    std::shared_ptr<const DrawList> triangles;
    std::optional<Bounds> area;  // it paints nowhere else, in pixels
    std::uint32_t cost = 0;      // in dabs
};

// The picture of a canvas, the earlier pictures that undo can begin with, and what is still to be painted. It
// knows no list: it is told what to paint, and which entries went.
class CanvasPlan {
  public:
    // `frame` leads from the canvas's units to pixels.
    CanvasPlan(const Texture& canvas, const Transform& frame, int width, int height);
    ~CanvasPlan();

    const int width, height;

    // How many entries of the list, from the oldest on, and what painting them costs.
    struct Stretch {
        int count = 0;
        std::uint64_t cost = 0;
    };
    // Those in the newest checkpoint.
    Stretch checkpoint() const { return checkpoints_.empty() ? Stretch{} : checkpoints_.back().entries; }
    int checkpointCount() const { return static_cast<int>(checkpoints_.size()); }
    void dropCheckpointsAfter(int count);

    // Paints the next entry over what is there. While a part is repaired, the picture is that of the list
    // only with the last entry.
    void add(CanvasPaint paint, const std::optional<Bounds>& part = {}, bool isLast = true);
    // Begins again with the newest checkpoint, or an empty picture; or does so in one part only.
    void restart(const std::optional<Bounds>& part = {});
    // The list is about to lose entries, of which this is the first.
    void forgetFrom(int first);
    // The picture is no longer that of the list: in this area, or anywhere.
    void differ(const std::optional<Bounds>& area);
    // The part of a finished picture that alone is not that of the list, in whole pixels. Nothing when it
    // costs too much to paint that part only.
    std::optional<Bounds> repairable(std::uint64_t cost) const;
    // From now on there is no list.
    void endUndo();
    bool hasUndo() const { return !std::holds_alternative<Unlisted>(state_); }

    // Paints what shows other canvases. To be called before a canvas changes.
    void finishReader() const;
    // Painted to the end.
    GlTexture& picture();
    // Returns whether that was needed.
    bool allocate();
    void makeRoomForSmallerCopies() { isShownSmall_ = true; }
    // Nothing will be on the picture.
    bool isBlank() const { return isBlank_; }
    // Nor does it take memory.
    bool isUnpainted() const { return !picture_ && isBlank_; }

  private:
    // Not the picture of the list: only here, or who knows where.
    struct Differing {
        std::optional<Bounds> area;
    };
    // Nothing is taken back, so there is no list.
    struct Unlisted {};
    // The steps begin with the newest checkpoint, or an empty picture: in this part, or everywhere.
    struct Restart {
        std::optional<Bounds> part;
    };
    struct Step {
        CanvasPaint paint;
        std::optional<Bounds> part;  // paint only here
        Stretch entries;             // then the picture is that of these; of no such list when there are none
    };
    struct Checkpoint {
        Stretch entries;
        // The tiles that changed until the next checkpoint, or until now, as they were here.
        std::map<int, GlTexture> tiles = {};
    };

    void stopReading();
    GlTexture newPicture() const;
    bool isDone() const { return !restart_ && steps_.empty(); }
    void carryOut();
    void restore(const std::optional<Bounds>& part);
    void paint(const DrawList& list, const std::optional<Bounds>& part);
    bool isCheckpointDue(const Stretch& entries, std::uint64_t end) const;
    void saveCheckpoint(const Stretch& entries);
    void dropCheckpoint(std::size_t index);
    void keepTiles(std::span<const Step> steps);
    Bounds wholePixels(const Bounds& box) const;

    // The plan with a step that shows a canvas. There is only one, since no other changes before it is done.
    inline static CanvasPlan* reader_ = nullptr;

    const Texture& canvas_;
    Transform frame_;
    int tileColumns_, mostCheckpoints_;

    GlTexture picture_;
    bool isShownSmall_ = false;            // so it needs room for mipmaps
    std::vector<Checkpoint> checkpoints_;  // oldest first
    std::vector<GlTexture> spareTiles_;

    // Which picture there is once all steps are done. A stretch is then the whole list.
    std::variant<Stretch, Differing, Unlisted> state_ = Stretch{};
    bool isBlank_ = true;                         // and whether nothing is on it
    std::optional<Restart> restart_ = Restart{};  // without one they go over the present picture
    std::vector<Step> steps_;
    std::size_t waitingVertices_ = 0;
};

}  // namespace ruxi
