/*
 * Puts a draggable handle on each edge of a region and turns finger movement into the region's
 * scale. Each move goes through drag(), which scales both axes, puts all four handles back on the
 * edges and then tells the owner. The region is shared with the owner, who reads the new scale
 * from it.
 */
#include "spare/capture/finger_transform.h"

#include "lib/ui/component/draggable.h"
#include "spare/capture/multitouch.h"

namespace ruxi::spare {

namespace {

constexpr double handleSide = 60, dragPerScale = 500, leastScale = 0.5, mostScale = 1.25;

struct Edge {
    const char* name;
    Vec2 outwards;
};
constexpr Edge edges[] = {{"U", {0, -1}}, {"D", {0, 1}}, {"L", {-1, 0}}, {"R", {1, 0}}};

// At a limit the reference stays behind, so that the edge waits for the finger to come back.
void dragAxis(double& scale, double& reference, double finger, double outwards) {
    // A finger moving 100 outwards adds 100 / 500 = 0.2 to the scale. On the left edge both the
    // movement and outwards are negative, so pulling left also enlarges.
    const double wanted = scale + (finger - reference) * outwards / dragPerScale;
    scale = std::clamp(wanted, leastScale, mostScale);
    if (scale == wanted) reference = finger;
}

}  // namespace

void FingerTransform::build() {
    for (const Edge& edge : edges) {
        const Ref<Rect> handle = createIn<Rect>(*this, 0, 0, handleSide, handleSide, 12);
        handle->name = edge.name;
        handle->fill = Fill::none();
        handle->strokeWidth = 8;
        handle->strokeColour = Colour::fromHex("#cfc9c7cc");
        // Both callbacks of a handle share this point, and it must outlive the loop that makes it.
        const auto reference = std::make_shared<Vec2>();
        component::add<component::Draggable>(
            *handle, {.autoMove = false,
                      .onBegan =
                          [reference](component::DragEvent& event) {
                              *reference = {event.touch.x, event.touch.y};
                          },
                      .onMoved =
                          [this, edge, reference](component::DragEvent& event) {
                              drag(edge.outwards, *reference, {event.touch.x, event.touch.y});
                          }});
        // A second finger on a handle must not start a pinch.
        handle->addTouchListener([](TouchEvent&) { return true; });
    }
    updateAnchorPosition();
}

void FingerTransform::updateAnchorPosition() {
    // The handles are not children of the region, so they have to be placed again after each
    // change of scale.
    const Bounds box = region_->contentBounds();
    for (const Edge& edge : edges)
        placeOnScreen(
            *child(edge.name),
            box.centre() + Vec2{edge.outwards.x * box.width(), edge.outwards.y * box.height()} * 0.5);
}

void FingerTransform::drag(Vec2 outwards, Vec2& reference, Vec2 finger) {
    // A handle has 0 outwards on one axis; there the scale keeps its value and only the reference
    // follows the finger.
    dragAxis(region_->xScale, reference.x, finger.x, outwards.x);
    dragAxis(region_->yScale, reference.y, finger.y, outwards.y);
    updateAnchorPosition();
    onScaled_();
}

}  // namespace ruxi::spare
