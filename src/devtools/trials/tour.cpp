/*
 * Lays out a three by three grid of framed demonstrations and a drawing canvas below them, all
 * built once in create(). Each demonstration asks field() for its card and places its objects
 * around that card's middle. The canvas is the only part with state kept for later: canvas_ has to
 * be set before scribble() runs, which draws both the opening waves and the strokes of a finger.
 */
#include "devtools/trials/tour.h"

#include <cmath>

#include "engine/dialogs/house_look.h"
#include "engine/display/container.h"
#include "engine/display/image.h"
#include "engine/display/mesh.h"
#include "engine/display/text.h"
#include "engine/display/touches.h"
#include "engine/display/transitions.h"
#include "lib/scenes/loading.h"
#include "lib/start/logo.h"

namespace ruxi::devtools {

namespace {

const Colour ocean = Colour::fromHex("3566C9");

constexpr double fieldWidth = 480, fieldHeight = 400;

// Ten points, 36 degrees apart, alternate between the outer and the inner radius. The -90 puts the
// first tip straight up, since y grows downwards: star(62, 28) begins at (0, -62) and goes on to
// about (16.5, -22.7).
std::vector<Vec2> star(double outer, double inner) {
    std::vector<Vec2> points;
    for (int i = 0; i < 10; ++i) {
        const double angle = radians(36 * i - 90), radius = i % 2 ? inner : outer;
        points.push_back({std::cos(angle) * radius, std::sin(angle) * radius});
    }
    return points;
}

}  // namespace

void Tour::create() {
    showShapes();
    showStrokes();
    showTexts();
    showTints();
    showMask();
    showClips();
    showBlending();
    showMeshes();
    showEffects();
    showCanvas();
}

void Tour::show(ScenePhase phase) {
    // The logo and the loading picture are taken away only in the did phase; the other phases
    // change nothing.
    if (phase != ScenePhase::did) return;
    destroyLogo([] {});
    loading::destroy();
}

// One framed field of the three columns, with its origin in the middle.
Ref<Group> Tour::field(int column, int row, const std::string& title) {
    // The steps are the card size plus a gap of 30: 480 + 30 across and 400 + 30 down. Column 2,
    // row 2 is centred at (1278, 1090) and ends at 1290, above the canvas, which begins at 1380.
    const Ref<Group> group = createIn<Group>(view(), 258 + column * 510, 230 + row * 430);
    group->name = title;
    const Ref<Rect> card = createIn<Rect>(*group, 0, 0, fieldWidth, fieldHeight, 40);
    card->strokeWidth = 6;
    card->strokeColour = house::ink;
    // Measured from the top edge of the card: -200 + 34 puts the title at -166.
    createIn<Text>(
        *group,
        {.text = title, .y = -fieldHeight / 2 + 34, .size = 28, .font = Font::rounded, .colour = house::ink});
    return group;
}

void Tour::showShapes() {
    const Ref<Group> group = field(0, 0, "shapes");
    createIn<Rect>(*group, -150, -60, 110, 90)->setFillColor(house::tomato);
    createIn<Rect>(*group, 0, -60, 110, 90, 26)->setFillColor(house::sunflower);
    createIn<Circle>(*group, 150, -60, 52)->setFillColor(house::leaf);
    const Ref<Rect> turned = createIn<Rect>(*group, -150, 90, 100, 100);
    turned->setFillColor(house::sky);
    turned->rotation = 30;
    const Ref<Rect> card = createIn<Rect>(*group, 10, 90, 120, 120);
    card->fill = Fill(Picture("assets/images/buttons/gallery.png"));
    card->corners = {Vec2{0, 30}, Vec2{10, -10}, Vec2{10, 10}, Vec2{0, -30}};
    const Ref<Polygon> polygon = createIn<Polygon>(*group, star(62, 28));
    // The star's points lie around the origin, so it is moved to its place as a whole.
    polygon->translate(150, 90);
    polygon->setFillColor(house::bubblegum);
}

void Tour::showStrokes() {
    const Ref<Group> group = field(1, 0, "outlines");
    // Takes a Shape so that the rectangle, the circle and the star can share it. Without the empty
    // fill the inside would be painted too.
    const auto outline = [](Shape& shape, double width, const Colour& colour) {
        shape.fill = Fill::none();
        shape.strokeWidth = width;
        shape.strokeColour = colour;
    };
    outline(*createIn<Rect>(*group, -140, -50, 120, 100), 12, ocean);
    outline(*createIn<Circle>(*group, 0, -50, 50), 3, house::tomato);
    const Ref<Polygon> polygon = createIn<Polygon>(*group, star(60, 30));
    polygon->translate(140, -50);
    outline(*polygon, 10, house::leaf);
    const Ref<Line> line =
        createIn<Line>(*group, std::vector<Vec2>{{-180, 120}, {-90, 60}, {0, 130}, {90, 60}}, 16);
    // The fifth point is added after the line was made, to show that a line can grow.
    line->append({180, 120});
    line->strokeColour = house::ink;
}

void Tour::showTexts() {
    const Ref<Group> group = field(2, 0, "texts");
    createIn<Text>(
        *group,
        {.text = "Draw a snail!", .y = -105, .size = 52, .font = Font::systemBold, .colour = house::tomato});
    createIn<Text>(*group, {.text = "一起来画画", .y = -35, .size = 60, .colour = ocean});
    // Scripts that need shaping, stacked marks and, for Arabic, right-to-left order, all in one
    // string.
    createIn<Text>(*group, {.text = "Привет  สวัสดี  नमस्ते  مرحبا", .y = 30, .size = 30, .colour = house::ink});
    // The third picture is a sequence of several code points held together by a joiner and has to
    // come out as one glyph.
    createIn<Text>(
        *group,
        {.text = "🐌🖍️👩‍🎨🌈", .x = -110, .y = 110, .size = 44, .colour = house::leaf});
    // A faint 8888 at the same place and size as the number below, like the unlit segments of a
    // digital clock. It is added first so that it lies behind.
    createIn<Text>(
        *group,
        {.text = "8888", .x = 120, .y = 110, .size = 56, .font = Font::digits, .colour = {0, 0, 0, 0.08}});
    createIn<Text>(
        *group,
        {.text = "1207", .x = 120, .y = 110, .size = 56, .font = Font::digits, .colour = house::tomato});
}

void Tour::showTints() {
    const Ref<Group> group = field(0, 1, "tints");
    // The first is the default colour, for comparison with the tinted ones; the last is white at
    // 40 percent, which tests opacity alone.
    const Colour colours[] = {{}, house::tomato, house::sunflower, {1, 1, 1, 0.4}};
    for (int i = 0; i < 4; ++i) {
        const Ref<Image> image =
            createIn<Image>(*group, "assets/images/scene/home/play.png", -165 + 110 * i, 20);
        image->setSize(100, 100);
        image->tint = colours[i];
        image->rotation = 15 * i;
        // Negative scale mirrors the third picture, which is also turned by 30 degrees, so both
        // are seen working together.
        if (i == 2) image->xScale = -1;
    }
}

void Tour::showMask() {
    const Ref<Group> group = field(1, 1, "mask");
    const Ref<Group> masked = createIn<Group>(*group, 0, 20);
    // Stripes 20 wide at steps of 40, from -220 to 220, so that gaps and stripes are equal and the
    // mask's edge is easy to see.
    for (int i = 0; i < 12; ++i)
        createIn<Rect>(*masked, -220 + 40 * i, 0, 20, 320)
            ->setFillColor(i % 2 ? house::sky : house::bubblegum);
    masked->rotation = 20;
    const Picture disc("assets/images/brushes/brush01.png");
    // Only the texture of the picture is used; the size is given here, and xScale widens the 256
    // to about 307 so that the disc becomes an oval.
    masked->setMask(Mask{.texture = disc.texture, .width = 256, .height = 256, .xScale = 1.2});
}

void Tour::showClips() {
    const Ref<Group> group = field(2, 1, "clipping");
    // Clipping is tried under a turn and an uneven scale, where the clipped area is no longer an
    // upright rectangle on the screen.
    const Ref<Group> turned = createIn<Group>(*group, 0, 20);
    turned->rotation = -15;
    turned->xScale = 1.3;
    const Ref<Container> outer = createIn<Container>(*turned, 0, 0, 220, 220);
    // Far larger than its container, so the visible edges are those of the clipping and not of the
    // rectangle.
    createIn<Rect>(*outer, 0, 0, 900, 900)->setFillColor(house::sunflower);
    // Its right side reaches beyond the outer container, whose edge is at 110, so both clips have
    // to apply there. The circle of radius 80 is cut as well, because this container is only 60
    // high on either side of its middle.
    const Ref<Container> inner = createIn<Container>(*outer, 60, 40, 200, 120);
    inner->rotation = 40;
    createIn<Rect>(*inner, 0, 0, 900, 900)->setFillColor(ocean);
    createIn<Circle>(*inner, 0, 0, 80)->setFillColor(house::paper);
}

void Tour::showBlending() {
    const Ref<Group> group = field(0, 2, "blending");
    const BlendMode modes[] = {BlendMode::normal, BlendMode::add, BlendMode::multiply, BlendMode::screen};
    for (int i = 0; i < 4; ++i) {
        createIn<Circle>(*group, -165 + 110 * i, 0, 46)->setFillColor(ocean);
        // Shifted by 15 and 50 against a radius of 46, so the circles overlap in part: the blend
        // can be seen over the blue, over the card and next to the plain blue.
        const Ref<Circle> above = createIn<Circle>(*group, -150 + 110 * i, 50, 46);
        above->setFillColor(house::tomato);
        above->fill.blendMode = modes[i];
    }
}

void Tour::showMeshes() {
    const Ref<Group> group = field(1, 2, "mesh");
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices;
    // Makes 25 pairs of upper and lower vertices along a sine wave, 90 apart. At i = 6 the share
    // is 0.25, which gives x 100, y 40 and 130, and a texture position of 1 across.
    for (int i = 0; i <= 24; ++i) {
        const double share = i / 24.0, wave = 40 * std::sin(share * 2 * pi);
        for (int side = 0; side < 2; ++side)
            vertices.push_back({share * 400, wave + side * 90, share * 4, side * 1.0});
        const std::uint32_t at = 2 * i;
        // Two triangles with the same winding join pair i to pair i + 1, sharing the edge from at
        // + 1 to at + 2. The last pair has no successor, hence the check; without it the indices
        // would run past the 50 vertices.
        if (i < 24) indices.insert(indices.end(), {at, at + 1, at + 2, at + 2, at + 1, at + 3});
    }
    const Ref<Mesh> flag = createIn<Mesh>(*group, vertices, indices);
    flag->y = 20;
    // The texture position runs from 0 to 4, so the texture has to be loaded with repeat. The
    // colour is set afterwards because this assignment replaces the whole fill.
    flag->fill =
        Fill(Picture(loadTexture("assets/images/bg_texture.jpg", Folder::resource, {.repeat = true})));
    flag->setFillColor(house::leaf);
}

void Tour::showEffects() {
    const Ref<Group> group = field(2, 2, "effects");
    const char* effects[] = {"grayscale", "outline", "hole", "circle"};
    for (int i = 0; i < 4; ++i) {
        const Ref<Image> image =
            createIn<Image>(*group, "assets/images/buttons/gallery.png", -165 + 110 * i, 20);
        image->setSize(100, 100);
        image->fill.effect = effects[i];
        // Set after the effect is chosen, because assigning a name replaces the effect together
        // with its parameters.
        image->fill.effect.set("softness", 0.4);
    }
}

// Three strokes, of which the middle one is taken back, and a rubbed-out line.
void Tour::showCanvas() {
    canvas_ = new CanvasTexture(1500, 600);
    // Shown at the canvas's own size, so a point in the image is the same point on the canvas,
    // with the origin in the middle.
    const Ref<Image> sheet = createIn<Image>(view(), canvas_, 1500, 600, 768, 1680);
    sheet->name = "canvas";
    // Draws 130 short pieces from -650 to 650, each beginning where the one before it ended.
    const auto wave = [this](double y) {
        const auto at = [&](double x) { return Vec2{x, y + 20 * std::sin(x / 40)}; };
        for (double x = -650; x < 650; x += 10) scribble(at(x), at(x + 10));
    };
    wave(-150);
    // The difference in count is just what the second wave added, however many entries scribble()
    // makes, so the first wave stays. The redraw then builds the picture from what is left.
    const int before = canvas_->count();
    wave(0);
    canvas_->removeLast(canvas_->count() - before);
    canvas_->redraw();
    wave(150);
    // Forty stamps along the diagonal from (-200, -200) to (190, 190), which crosses both
    // remaining waves. The erase mode makes them take paint away.
    StampBatch rubber{.effect = std::make_shared<const Effect>("circle"), .blendMode = BlendMode::erase};
    for (int i = 0; i < 40; ++i)
        rubber.stamps.push_back(Stamp::make({-200.0 + 10 * i, -200.0 + 10 * i}, 24, 0, 0, {}));
    canvas_->draw(rubber);
    canvas_->invalidate();

    const Ref<Rect> frame = createIn<Rect>(view(), 768, 1680, 1500, 600, 40);
    // Lies over the sheet, so it must have no fill or it would hide the drawing.
    frame->fill = Fill::none();
    frame->strokeWidth = 6;
    frame->strokeColour = house::ink;
    // The last place is kept inside the handler, which is why it is mutable. A touch that begins
    // only sets it, so a new stroke does not join up with the end of the previous one, and a tap
    // without movement draws nothing.
    sheet->addTouchListener([this, sheet, last = Vec2()](TouchEvent& event) mutable {
        const Vec2 place = sheet->contentToLocal({event.x, event.y});
        if (event.phase == TouchPhase::began) touches().setFocus(*sheet, event.id, FocusStrength::yielding);
        if (event.phase == TouchPhase::moved) scribble(last, place);
        last = place;
        return true;
    });
}

void Tour::scribble(Vec2 from, Vec2 to) {
    StampBatch batch{.effect = std::make_shared<const Effect>("circle")};
    // Keeps the stamps less than 6 apart: a distance of 10 gives 2 steps, at 0 and 5. The end
    // point itself is left out because the next piece starts there, and a distance of 0 still
    // gives one stamp.
    const int steps = static_cast<int>(distance(from, to) / 6) + 1;
    for (int i = 0; i < steps; ++i) {
        const Vec2 place = from + (to - from) * (static_cast<double>(i) / steps);
        batch.stamps.push_back(Stamp::make(place, 14, 0, 0, ocean));
    }
    canvas_->draw(batch);
    canvas_->invalidate();
}

}  // namespace ruxi::devtools
