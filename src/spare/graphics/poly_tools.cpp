/*
 * Derives wider touch areas, a textured mesh and debug drawings from a figure's corners, which are
 * given in the frame of its target. The debug drawings convert them to the screen, while the mesh
 * keeps them as they are. Both drawings live in a group that owns its timers.
 */
#include "spare/graphics/poly_tools.h"

#include <algorithm>

#include "lib/system/screen.h"
#include "lib/system/timer_manager.h"

namespace ruxi::spare {

namespace {

class TimedGroup : public Group {
  public:
    TimerManager timerMgr;

  protected:
    // The timers act on the group or its dots, so what is still due must not run after removal.
    void onRemove() override { timerMgr.cancelAll(); }
};

}  // namespace

bool ExtraTouchArea::contains(Vec2 point) const {
    return std::ranges::any_of(arrays, [point](const Poly& poly) { return poly.contains(point); });
}

ExtraTouchArea createExtraTouchArea(const Poly& poly, const Ref<DisplayObject>& target, double offset) {
    constexpr double tolerance = 20;
    const std::vector<Vec2> corners = simplifyLine(poly.polygon().vertices(), tolerance);
    ExtraTouchArea area{{poly}};
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vec2 from = corners[i], to = corners[(i + 1) % corners.size()];
        if (from == to) continue;
        // The edge turned by a quarter and scaled to the length `offset`: from (0, 0) to (100, 0)
        // with offset 10 gives (0, 10). Equal corners are skipped above, as their distance of 0
        // would be the divisor.
        const Vec2 inwards = Vec2{from.y - to.y, to.x - from.x} * (offset / distance(from, to));
        const std::vector<Vec2> strip{from, from + inwards, to + inwards, to};
        if (SimplePolygon::make(strip)) area.arrays.emplace_back(strip, target);
    }
    return area;
}

PolyMesh convertToMesh(const Poly& poly) {
    const Screen area = screen();
    PolyMesh mesh{.indices = poly.polygon().triangles()};
    // The triangle indices count these vertices, so none may be left out or reordered. A corner at
    // `area.L` gets the texture coordinate 0, one at `area.L + area.RW` gets 1.
    for (const auto [x, y] : poly.polygon().vertices())
        mesh.vertices.push_back({x, y, (x - area.L) / area.RW, (y - area.T) / area.RH});
    return mesh;
}

Ref<Group> debugDraw(const Poly& poly, const Colour& colour, double radius) {
    constexpr double interval = 50;
    const Ref<TimedGroup> dots = create<TimedGroup>();
    double delay = 0;
    for (const Vec2 corner : poly.polygon().vertices()) {
        const Vec2 place = poly.target()->localToContent(corner);
        const Ref<Circle> dot = createIn<Circle>(*dots, place.x, place.y, radius);
        dot->setFillColor(colour);
        dot->isVisible = false;
        // The first dot shows after 50 ms, the second after 100.
        dots->timerMgr.setTimeout(delay += interval, [dot] { dot->isVisible = true; });
    }
    return dots;
}

Ref<Group> debugDrawMesh(const Poly& poly, const Colour& colour) {
    constexpr double shownFor = 5000;
    std::vector<Vec2> corners = poly.polygon().vertices();
    for (Vec2& corner : corners) corner = poly.target()->localToContent(corner);
    const Ref<TimedGroup> area = create<TimedGroup>();
    createIn<Polygon>(*area, std::move(corners), true)->setFillColor(colour);
    // A raw pointer, since a `Ref` in the group's own timer would make the group hold itself.
    area->timerMgr.setTimeout(shownFor, [owner = area.get()] { owner->removeSelf(); });
    return area;
}

}  // namespace ruxi::spare
