/*
 * Filters a stroke by a region before it reaches the texture. Moves are smoothed into a line and
 * sampled at the brush's spacing, and samples inside the region are collected until there are
 * enough to stamp. A touch that has stamped nothing by its end leaves a single dab if it ends
 * inside. hasStamped_ links the two paths.
 */
#include "devtools/experiments/region_canvas.h"

#include "engine/display/helpers.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

void RegionCanvas::build() {
    BaseCanvas::build();
    region_.attachTo(view());
    touched.add([this](const TouchEvent& event) {
        const Vec2 place{event.x, event.y};
        // The event's place is in screen coordinates, so it is tested as it is and converted just
        // for the stamp. moveFinger tests converted samples against the polygon instead.
        if (event.phase == TouchPhase::ended && !hasStamped_ && region_.contains(place))
            stamp(stampAt(brush(), toCanvas(place), random()));
    });
}

void RegionCanvas::pressFinger(Finger& finger, const BaseBrush&) {
    // Just the first finger starts afresh; one that joins later must not wipe the stroke in
    // progress.
    if (getFingerCount() == 1) {
        line_ = {};
        inside_.clear();
        hasStamped_ = false;
    }
    line_.add(toCanvas(finger.place));
}

void RegionCanvas::moveFinger(Finger& finger, Vec2 place) {
    finger.place = place;
    line_.add(toCanvas(place));
    for (const Vec2 sample : line_.takeSamples(brush().getDistance()))
        if (region_.polygon().contains(sample)) inside_.push_back(sample);
    // A lone sample stays in inside_ for the next move: if that adds two more, all three are
    // stamped together. The exchange empties the list, so no sample is stamped twice.
    if (inside_.size() >= 2) stamp(stampsAlong(brush(), std::exchange(inside_, {}), random()));
}

void RegionCanvas::stamp(StampBatch batch) {
    hasStamped_ = true;
    texture()->draw(std::move(batch));
    texture()->invalidate();
}

void TestRegionCanvas::init(const std::any&) {
    const Screen area = screen();
    const Ref<Rect> square = createIn<Rect>(layer(), area.CX - 300, area.CY + 200, 512, 512);
    square->setFillColor(1, 0, 0, 0.5);
    // The canvas sits at the screen's centre, so the offset makes the region relative to it: x
    // from -556 to -44 and y from -56 to 456.
    const Poly region = Poly::createByBounds(square->contentBounds(), {-area.CX, -area.CY}, square);
    putAt(*createIn<RegionCanvas>(layer(), CanvasOptions{area.RW, area.RH, std::make_shared<BaseBrush>()},
                                  region),
          {area.CX, area.CY});
}

}  // namespace ruxi::devtools
