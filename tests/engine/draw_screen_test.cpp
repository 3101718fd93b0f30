/*
 * Checks that repainting the changed part of a picture leaves the same pixels as painting it
 * whole. A tree of shapes, text, a canvas, a clip and a mask is altered step by step and listed
 * anew after a step. The new list is compared with the one before, and the part found is painted
 * into one target, while a second is painted in full. Steps build on one another, so a wrong pixel
 * left by one can also show in later ones.
 */
#include <cstdlib>
#include <string_view>

#include "engine/display/container.h"
#include "engine/display/text.h"
#include "engine/draw/changed_area.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/graphics.h"
#include "engine/draw/renderer.h"
#include "engine/draw_fixture.h"

namespace ruxi {
namespace {

constexpr int side = 200;

// A picture that is painted bit by bit, as the window's is.
class Target final : public Texture {
  public:
    int pixelWidth() override { return side; }
    int pixelHeight() override { return side; }
    unsigned glName() override { return picture_.name(); }
    // Without a part the whole picture is painted; with one, the pixels outside it have to stay as
    // earlier calls left them.
    void paint(const DrawList& list, std::optional<Bounds> part) {
        render(list, {.framebuffer = picture_.framebuffer(), .width = side, .height = side, .part = part});
    }

  private:
    GlTexture picture_{side, side};
};

TEST(Screen, paintingOnlyWhatChangedGivesTheWholePicture) {
    const Ref<Group> root(new Group);
    const Ref<CanvasTexture> canvas(new CanvasTexture(300, 300));
    const auto dab = [&](double x, double y) {
        canvas->draw(StampBatch{.effect = std::make_shared<const Effect>("circle"),
                                .stamps = {Stamp::make({x, y}, 8, 20, 0, {1, 0, 0, 0.7})}});
        canvas->invalidate();
    };
    root->insert(rect(100, 100, 190, 190, {1, 1, 1, 1}));
    const Ref<Rect> sheet(new Rect(110, 90, 150, 150));
    sheet->fill = Fill(Picture(canvas));
    // Turned and mirrored, so a dab's place on the canvas has to go through both before it is a
    // place in the picture.
    sheet->rotation = 25;
    sheet->xScale = -1;
    root->insert(sheet);
    const Ref<Rect> card = rect(60, 60, 50, 30, {0, 0.5, 1, 0.6});
    root->insert(card);
    const Ref<Container> window(new Container(150, 150, 60, 60));
    window->rotation = 10;
    root->insert(window);
    const Ref<Circle> ball(new Circle(20, 0, 20));
    window->insert(ball);
    const Ref<Group> masked(new Group(50, 150));
    const Ref<Rect> stripe = rect(0, 0, 20, 80, {0, 0.6, 0, 1});
    masked->insert(stripe);
    masked->setMask(
        Mask{.texture = greyTexture(16, 16, [](int x, int) { return x / 15.0; }), .width = 70, .height = 50});
    root->insert(masked);
    const Ref<Text> text(new Text({.text = "1", .x = 100, .y = 20, .size = 24, .colour = {0, 0, 0, 1}}));
    root->insert(text);

    struct Step {
        const char* name;
        std::function<void()> change;
        double most;  // share of the picture that may be painted
    };
    // The whole picture is a share of 1, so 2 lets a step repaint everything. A limit of 0.05
    // allows 0.05 * 200 * 200 = 2000 pixels.
    constexpr double all = 2;
    const Step steps[] = {
        {"nothing", [] {}, 0},
        {"a dab", [&] { dab(-40, 30); }, 0.05},
        {"two dabs",
         [&] {
             // Both dabs fall between two listings, so the one part found has to cover both.
             dab(60, 60);
             dab(80, 60);
         },
         0.05},
        {"a step back",
         [&] {
             canvas->removeLast();
             canvas->redraw();
         },
         all},
        {"a movement", [&] { card->x += 3; }, 0.1},
        {"a movement behind a clip", [&] { ball->x -= 15; }, 0.15},
        {"a movement behind a mask", [&] { stripe->x += 9.5; }, 0.2},
        {"a mask that moves", [&] { masked->mask()->x += 5; }, 0.3},
        {"another text", [&] { text->setText("27"); }, 0.1},
        {"something new",
         [&] {
             // Going in at index 1 shifts the children behind it, so the same shapes stand at
             // other places in the two lists.
             root->insert(1, rect(30, 30, 30, 30, {1, 1, 0, 1}));
         },
         all},
        {"something gone", [&] { card->removeSelf(); }, all},
        {"a larger sheet",
         [&] {
             sheet->scale(1.2, 1.2);
             dab(0, 0);
         },
         all},
    };
    const auto listed = [&] {
        DrawList list;
        Painter painter(list, {});
        root->paint(painter);
        return list;
    };
    const Ref<Target> shown(new Target), whole(new Target);
    const auto pixelsOf = [](const Ref<Target>& target) {
        return painted(side, side,
                       [&](Painter& painter) {
                           painter.box(Picture(target), {}, {0, 0, side, side});
                       })
            .rgba;
    };
    DrawList before = listed();
    shown->paint(before, {});
    for (const Step& step : steps) {
        SCOPED_TRACE(step.name);
        step.change();
        const DrawList now = listed();
        const std::optional<Bounds> part = changedArea(before, now);
        // No part counts as an area of 0, which is what the first step demands.
        EXPECT_LE(part ? part->width() * part->height() : 0, step.most * side * side);
        if (part) shown->paint(now, part);
        whole->paint(now, {});
        EXPECT_EQ(pixelsOf(shown), pixelsOf(whole));
        // The next comparison has to start from what the first target shows now, or changes
        // already painted would be found again.
        before = now;
    }
    root->removeSelf();
}

// Elsewhere the computer decides.
TEST(Screen, isDrawnAsWithAGraphicsCardInTheRunThatTriesThat) {
    // The variable may be unset, and testing the pointer first keeps null out of the comparison.
    // With another driver, or none, the test passes without asking how drawing is done.
    const char* driver = std::getenv("GALLIUM_DRIVER");
    EXPECT_FALSE(driver && driver == std::string_view("zink") && isDrawnInSoftware());
}

}  // namespace
}  // namespace ruxi
