/*
 * Builds a new animation from chosen keys of existing ones. generateAnimation() orders the listed
 * frames by time, resolves each to an animation and a key index, and collects the keys at that
 * index under the property they drive. timelineOf() then turns each collection into one timeline,
 * copying the values and passing translations through placeOf(). The keys point into the source
 * timelines, which must live until the copies are made.
 */
#include "spare/skeletons/frame_list.h"

#include <algorithm>
#include <charconv>
#include <map>

namespace ruxi::spare {

namespace {

constexpr double frameTime = 0.0333;
constexpr int rootBone = 0;

struct Key {
    const Timeline* source;
    int index;
    double time;
    Vec2 translate;
};

// The animation's name, and the key from 0.
std::pair<std::string, int> parseMeta(const std::string& meta) {
    const std::size_t dash = meta.rfind('-');
    const char* const end = meta.data() + meta.size();
    int number = 0;
    // A name may hold a dash itself: "walk-fast" does not end in a number, so it is taken whole
    // with index 0, while "walk-3" gives "walk" and 2. "walk-0" gives -1, which
    // generateAnimation() skips.
    if (dash == std::string::npos || std::from_chars(&meta[dash + 1], end, number).ptr != end)
        return {meta, 0};
    return {meta.substr(0, dash), number - 1};
}

Vec2 placeOf(Vec2 place, const Key& key, const FrameListOptions& options) {
    const Vec2 mirror{options.flipX ? -1.0 : 1.0, options.flipY ? -1.0 : 1.0};
    if (key.source->target == rootBone) {
        // The shift comes before the mirroring and is mirrored too: (10, 5) moved by (2, 0) with
        // flipX ends at (-12, 5).
        place = place + key.translate;
        return {place.x * mirror.x, place.y * mirror.y};
    }
    if (!options.tether || key.source->target != options.tether->bone || place == Vec2()) return place;
    const double radius = (options.tether->radius.x + options.tether->radius.y) / 2;
    // The radius counts from the circle's centre, so the offset is added first and taken off at
    // the end. Without flipX, offset (3, 0) and radius 5, a place of (7, 0) lies 10 out, is drawn
    // in to 5 and becomes (2, 0).
    Vec2 fromCentre = place + options.tether->offset;
    if (fromCentre.length() > radius) fromCentre = fromCentre * (radius / fromCentre.length());
    return Vec2{fromCentre.x * mirror.x, fromCentre.y} - options.tether->offset;
}

// The cast relies on the keys being grouped by property, so that they share one kind of timeline.
template <class Kind, class... Args>
std::shared_ptr<Kind> copyKeys(const std::vector<Key>& keys, const Args&... args) {
    const int count = static_cast<int>(keys.size());
    const auto timeline = std::make_shared<Kind>(args..., count);
    for (int i = 0; i < count; ++i)
        timeline->setFrame(i, keys[i].time,
                           static_cast<const Kind*>(keys[i].source)->getFrameValue(keys[i].index));
    return timeline;
}

std::shared_ptr<const Timeline> timelineOf(const std::vector<Key>& keys, const FrameListOptions& options) {
    const Timeline& first = *keys.front().source;
    if (first.type == TimelineType::attachment) return copyKeys<AttachmentTimeline>(keys, first.target);
    if (first.type == TimelineType::drawOrder) return copyKeys<DrawOrderTimeline>(keys);
    if (const auto* deform = dynamic_cast<const DeformTimeline*>(&first))
        return copyKeys<DeformTimeline>(keys, first.target, deform->attachment());
    const auto timeline = copyKeys<ValueTimeline>(keys, first.type, first.target);
    if (first.type != TimelineType::translate) return timeline;
    for (int i = 0; i < timeline->getFrameCount(); ++i) {
        const ValueTimeline::Values& values = timeline->getFrameValue(i);
        const Vec2 place = placeOf({values[0], values[1]}, keys[i], options);
        timeline->setFrame(i, keys[i].time, {place.x, place.y});
    }
    return timeline;
}

// What a timeline drives. The meshes of one slot are deformed apart.
using Property = std::pair<int, const Attachment*>;

Property propertyOf(const Timeline& timeline) {
    const auto* deform = dynamic_cast<const DeformTimeline*>(&timeline);
    return {timeline.getPropertyId(), deform ? &deform->attachment() : nullptr};
}

}  // namespace

std::shared_ptr<const Animation> generateAnimation(SkeletonData& data, const std::string& name,
                                                   std::vector<ListedFrame> frames,
                                                   const FrameListOptions& options) {
    // Keys are appended in this order, so the times in a timeline never fall, and the last time
    // assigned below is the duration.
    std::ranges::stable_sort(frames, {}, &ListedFrame::time);
    const auto made = std::make_shared<Animation>(Animation{.name = name});
    std::map<Property, std::vector<Key>> keys;
    for (const ListedFrame& frame : frames) {
        const auto [sourceName, index] = parseMeta(frame.meta);
        const std::shared_ptr<const Animation> source = data.findAnimationInDict(sourceName);
        if (!source || index < 0) continue;
        const double time = frame.time * frameTime;
        for (const auto& timeline : source->timelines) {
            // A timeline with too few keys adds nothing for this frame.
            if (index >= timeline->getFrameCount()) continue;
            keys[propertyOf(*timeline)].push_back({timeline.get(), index, time, frame.translate});
            made->duration = time;
        }
        if (index >= std::ssize(source->events)) continue;
        made->events.push_back(source->events[index]);
        made->duration = made->events.back().time = time;
    }
    for (const auto& [property, ofProperty] : keys)
        made->timelines.push_back(timelineOf(ofProperty, options));
    data.addAnimation(made);
    return made;
}

}  // namespace ruxi::spare
