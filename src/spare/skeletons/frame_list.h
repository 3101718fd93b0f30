#pragma once

#include <optional>
#include <string>
#include <vector>

#include "skeleton/animation/animation.h"
#include "skeleton/data/skeleton_data.h"

namespace ruxi::spare {

// A key of another animation, and when the new one reaches it.
struct ListedFrame {
    double time = 0;   // in frames, 30 a second
    std::string meta;  // "walk-3": the third key of "walk"; "walk": its first
    Vec2 translate;    // moves the root bone
};

struct FrameListOptions {
    bool flipX = false, flipY = false;  // mirror the way of the root bone
    // A bone that is kept within a circle, such as a pupil in its eye.
    struct Tether {
        int bone = 0;
        Vec2 radius;  // their mean counts
        Vec2 offset;  // of the bone's setup place from the circle's centre
    };
    std::optional<Tether> tether;
};

// Makes an animation that goes linearly from key to key, and adds it to the data. The keys come
// from animations that were added with addAnimation(); those that do not exist are skipped.
std::shared_ptr<const Animation> generateAnimation(SkeletonData& data, const std::string& name,
                                                   std::vector<ListedFrame> frames,
                                                   const FrameListOptions& options = {});

}  // namespace ruxi::spare
