/*
 * Builds a thick line as one flat mesh of eight vertices and leaves its round ends and soft edge
 * to a fill effect. The test draws one wide line with its texture coordinates written at the
 * vertices, then lets a finger add a separate short line for each move.
 */
#include "devtools/experiments/soft_line.h"

#include <cstdio>

#include "engine/dialogs/house_look.h"
#include "lib/system/logger.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

Ref<Mesh> drawLine(Group& group, Vec2 start, Vec2 end, double width) {
    // The direction below is divided by the length, which must not be 0.
    if (start == end) return nullptr;
    const Vec2 back = (start - end) * (1 / distance(start, end)), normal{back.y, -back.x};
    // Two vertices per row, from past the end to before the start. For a line from (0, 0) to (100,
    // 0) of width 20, back is (-1, 0), and the first vertex gets the coordinates (1, -1) and the
    // place (110, -10).
    const std::pair<Vec2, double> rows[] = {{end, -1}, {end, 0}, {start, 0}, {start, 1}};
    std::vector<MeshVertex> vertices;
    for (const auto& [point, beyond] : rows) {
        for (const double side : {-1, 1}) {
            const Vec2 uv = normal * side + back * beyond, place = point + uv * (width / 2);
            vertices.push_back({place.x, place.y, uv.x, uv.y});
        }
    }
    // Row r owns vertices 2r and 2r + 1, and each pair of neighbouring rows makes two triangles.
    // Their winding alternates.
    const std::vector<std::uint32_t> triangles = {0, 1, 2, 3, 1, 2, 3, 4, 2, 3, 4, 5, 6, 4, 5, 6, 7, 5};
    const Ref<Mesh> mesh = createIn<Mesh>(group, std::move(vertices), triangles, true);
    mesh->fill.effect = "filter.custom.smooth_line";
    mesh->fill.effect.set("softness", 0.1);
    return mesh;
}

void TestDrawSmoothLine::init(const std::any&) {
    backdrop().setFillColor(house::sky);  // the lines are white
    const Vec2 centre{screen().CX, screen().CY};
    debugDraw(drawLine(layer(), centre + Vec2{-300, 0}, centre + Vec2{400, -100}, 300)->vertices());
    addControl("touch", [this] {
        backdrop().addTouchListener([this](TouchEvent& event) { return touch(event); }, {.owner = this});
    });
}

void TestDrawSmoothLine::debugDraw(std::span<const MeshVertex> vertices) {
    const Ref<Group> labels = createIn<Group>(layer());
    std::string dump;
    for (const MeshVertex& vertex : vertices) {
        char text[48];
        // The label is not in the group yet, so its count is the index of this vertex.
        std::snprintf(text, sizeof text, "v%d: %3.2f, %3.2f", labels->count(), vertex.u, vertex.v);
        createIn<Text>(*labels,
                       {.text = text, .x = vertex.x, .y = vertex.y, .size = 30, .colour = {1, 0, 0, 1}})
            ->rotation = -60;  // or neighbours would overlap
        dump.append(text).append("; ");
    }
    Log.debug(dump);
}

bool TestDrawSmoothLine::touch(TouchEvent& event) {
    const Vec2 place{event.x, event.y};
    if (event.phase == TouchPhase::moved && finger_) drawLine(layer(), *finger_, place, 32);
    const bool isDown = event.phase == TouchPhase::began || event.phase == TouchPhase::moved;
    // Each move starts where the last one ended; any other phase forgets the place, so the next
    // line needs a new start.
    finger_ = isDown ? std::optional(place) : std::nullopt;
    return true;
}

}  // namespace ruxi::devtools
