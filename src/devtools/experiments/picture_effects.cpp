/*
 * Small scenes that each try one way of drawing or covering a picture. The loading scene is the
 * one with a sequence: its two transitions are chained through completion callbacks, and the
 * pictures are swapped between them. The others build their objects once in init and leave the
 * rest to the engine. Where a snapshot is used, its group is filled first, then it is invalidated,
 * and the effect is set on the snapshot's own fill.
 */
#include "devtools/experiments/picture_effects.h"

#include "app/animations/splats.h"
#include "engine/display/container.h"
#include "engine/display/image.h"
#include "engine/display/mesh.h"
#include "lib/start/debug_overlay.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

void TestLoadingEffect::init(const std::any&) {
    backdrop().setFillColor(0, 0, 0);
    addControl("again", [this] { play(); });
    play();
}

void TestLoadingEffect::play() {
    // Radii of the hole in the cover. The closed one lies slightly below zero.
    constexpr double open = 1, closed = -0.01;
    const Screen area = screen();
    // Clears what an earlier run left, so "again" starts from a fresh pair of pictures and a new
    // cover.
    layer().removeChildren();
    const Ref<Image> before = createIn<Image>(layer(), res("autumnroad_plant.png"), area.CX, area.CY);
    const Ref<Image> after = createIn<Image>(layer(), res("car_body1.png"), area.CX, area.CY);
    after->scale(4, 4);
    after->isVisible = false;

    const Ref<Snapshot> cover = createIn<Snapshot>(layer(), area.CX, area.CY, area.RW, area.RW);
    createIn<Rect>(cover->group(), 0, 0, area.RW, area.RH);
    createIn<Image>(cover->group(), "assets/images/scene/loading/loading.png");
    cover->invalidate();
    cover->fill.effect = "hole";
    cover->fill.effect.set("radius", open);

    // Each move waits 1000 and then takes 400, so closing and opening last 2800 together. The
    // transition writes through a pointer into the cover's effect, so the effect must be chosen
    // before this is called.
    const auto moveRadius = [this, cover](double radius, TransitionCallback then) {
        transMgr.add(cover, {.time = 400,
                             .delay = 1000,
                             .values = {{&cover->fill.effect.value("radius"), radius}},
                             .onComplete = std::move(then)});
    };
    // The pictures change places while the hole is closed, which hides the swap. The captures are
    // copies, because play has long returned when this runs.
    moveRadius(closed, [=] {
        before->isVisible = false;
        after->isVisible = true;
        moveRadius(open, [cover] { cover->isVisible = false; });
    });
}

void TestMeshCut::init(const std::any&) {
    createIn<Image>(layer(), res("autumnroad_plant.png"), screen().CX, screen().CY);
}

void TestMeshFill::init(const std::any&) {
    constexpr double inner = 256, outer = inner + 20;
    // Vertices 0 to 3 are the inner square and 4 to 7 the outer one, and the index list below
    // relies on that order. Each square is two triangles that share the diagonal between its
    // second and third corner.
    std::vector<MeshVertex> vertices;
    for (const double half : {inner, outer})
        for (const Vec2 corner : {Vec2{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
            // All of the outer square shows the picture's empty corner.
            const Vec2 uv = half == inner ? corner : Vec2();
            // Turns a corner of 0 or 1 into a side of -1 or 1. Corner {1, 0} of the inner square
            // lies 256 right of the centre and 256 above it, with uv 1, 0.
            vertices.push_back({screen().CX + (corner.x * 2 - 1) * half,
                                screen().CY + (corner.y * 2 - 1) * half, uv.x, uv.y});
        }
    const Ref<Mesh> mesh = createIn<Mesh>(
        layer(), vertices, std::vector<std::uint32_t>{0, 1, 2, 1, 2, 3, 4, 5, 6, 5, 6, 7}, true);
    mesh->fill = Picture(loadTexture(res("034.png")));
    mesh->fill.effect = "outline";
    // The bounds include the outer square, so the marker is 552 on a side and not 512.
    layer().insert(rangeDisplay(mesh->contentBounds()));
}

void TestAnimation::init(const std::any&) {
    loadSounds(animations::ScreenEffect::soundGroup);
    createIn<animations::InkSplats>(layer(), *this)->startPlay();
}

void TestSpriteShader::init(const std::any&) {
    const Ref<Snapshot> snapshot = createIn<Snapshot>(layer(), screen().CX, screen().CY, 1024, 1024);
    // Scaled by 2 the picture is 800 wide, which leaves 112 on each side of the 1024 snapshot as
    // room for the shadow.
    const Ref<Rect> picture = createIn<Rect>(snapshot->group(), 0, 0, 400, 400);
    picture->fill = Picture(res("027.png"));
    picture->scale(2, 2);
    snapshot->invalidate();
    snapshot->fill.effect = "shadow";
}

}  // namespace ruxi::devtools
