/*
 * Compares two brushes by letting a single slider scale both, each through its own size table,
 * with the resulting dab size written on each half. Apart from that, genBrush() lays out a row of
 * small dabs and saves each as a picture a moment later, while loadSprite() shows a random frame
 * of a sheet and another on each touch. A new row or sprite replaces the one before it, for which
 * stampRow_ and sprite_ are kept.
 */
#include "devtools/experiments/canvas_scale.h"

#include <cstdio>

#include "app/car/document/car_config.h"
#include "app/tools/brush_size.h"
#include "devtools/experiments/helpers.h"
#include "devtools/trials/trial_button.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/capture.h"
#include "engine/display/helpers.h"
#include "engine/files/listing.h"
#include "lib/graphics/pictures.h"
#include "lib/system/screen.h"
#include "lib/ui/slider.h"
#include "strokes/line/brush_objects.h"

namespace ruxi::devtools {

namespace {

constexpr BrushSizeTable sprayScales{0.04, 0.06, 0.08, 0.15, 0.2, 0.25};
constexpr BrushSizeTable crayonScales{0.4, 0.6, 1, 1.25, 1.5, 1.7};
constexpr double stampSide = 64, besideSlider = 200;
constexpr int stampCount = 64;

BaseBrush brushOfSize(const char* preset, double size) {
    // A copy is made, so the new size applies to this brush alone.
    BaseBrush brush = *newBrush(preset);
    brush.setSize(size);
    return brush;
}

void showRandomFrame(Mesh& quad, const SheetFile& sheet) {
    constexpr double side = 128;
    const Frame& frame = random().pick(sheet.frames);
    int index = 0;
    // Each share is a corner of the unit square and serves twice: for the place, from -64 to 64,
    // and for the texture. A frame at x 128, 64 wide, on a sheet 512 wide, runs from 0.25 to
    // 0.375. Any frame is stretched to the same square. The order of corners must fit the indices
    // in loadSprite().
    for (const Vec2 share : {Vec2{0, 0}, {0, 1}, {1, 0}, {1, 1}})
        quad.setVertex(index++, {(share.x - 0.5) * side, (share.y - 0.5) * side,
                                 (frame.x + share.x * frame.width) / sheet.width,
                                 (frame.y + share.y * frame.height) / sheet.height});
}

}  // namespace

void TestCanvasScale::init(const std::any&) {
    compareBrush();
    addControl("genBrush", [this] { genBrush(); });
    addControl("loadSprite", [this] { loadSprite(); });
}

void TestCanvasScale::Half::showSize() const {
    char text[32];
    // %g drops needless zeros, so a size of 72 reads "72".
    std::snprintf(text, sizeof text, "%g", canvas->brush().dabSize());
    size->setText(text);
}

TestCanvasScale::Half TestCanvasScale::addHalf(const char* preset, double size, double canvasY,
                                               double textY) {
    const Screen area = screen();
    const Half half{
        createIn<PlayerCanvas>(layer(), area.RW, area.RH / 2),
        createIn<Text>(layer(), {.x = area.CX, .y = textY, .size = 72, .colour = {0, 0, 0, 0.5}})};
    putAt(*half.canvas, {area.CX, canvasY});
    // The brush must be in place before showSize(), which reads the dab size from the canvas.
    half.canvas->takeFingers(brushOfSize(preset, size));
    half.showSize();
    return half;
}

void TestCanvasScale::compareBrush() {
    const Screen area = screen();
    // A canvas is half the screen high, so a quarter of the height from the edge is its middle.
    top_ = addHalf("brush_test06", 72, area.T + area.RH / 4, area.T + 100);
    bottom_ = addHalf("brush_test02", 12, area.B - area.RH / 4, area.B - 100);
    createIn<Rect>(layer(), area.CX, area.CY, area.RW, 8)->setFillColor(0, 0, 0);

    // Both scales are set before the texts are written, since these show the scaled sizes.
    const auto resize = [this](Slider& slider) {
        top_.canvas->brush().setSizeScale(brushSizeScale(slider.value(), crayonScales));
        bottom_.canvas->brush().setSizeScale(brushSizeScale(slider.value(), sprayScales));
        top_.showSize();
        bottom_.showSize();
    };
    const Ref<Slider> slider = createIn<Slider>(layer(), {.top = car::buttonImages + "sizeBttn.png",
                                                          .bottom = car::buttonImages + "sizeBase.png",
                                                          .isHorizontal = true,
                                                          .onMove = resize});
    slider->top->name = "size";
    putAt(*slider, {area.CX, area.CY});

    addSquareButton(layer(), "clear", {area.R - 64, area.CY}, 128, {1, 0, 0, 0.5}, [this] {
        top_.canvas->clear();
        bottom_.canvas->clear();
    });
}

void TestCanvasScale::genBrush() {
    const Screen area = screen();
    if (stampRow_) stampRow_->removeSelf();
    stampRow_ = createIn<Group>(layer(), 0, area.CY + besideSlider);
    createIn<Rect>(*stampRow_, area.CX, 0, area.RW, stampSide)
        ->setFillColor(house::ink);  // the dabs are white
    // The stamps have a group of their own, so that saveStamps() meets no backing plate among the
    // children.
    const Ref<Group> stamps = createIn<Group>(*stampRow_);
    BaseBrush brush = brushOfSize("brush_test03", 8);
    brush.setColor("#ffffffff");
    // Three points, 32 apart, lead from the left edge of a stamp through its middle to the right
    // edge.
    const Vec2 points[] = {{-stampSide / 2, 0}, {0, 0}, {stampSide / 2, 0}};
    for (int number = 1; number <= stampCount; ++number) {
        const Ref<Group> stamp = createIn<Group>(*stamps, area.L + number * stampSide, 0);
        createIn<Rect>(*stamp, 0, 0, stampSide, stampSide)->fill =
            Fill::none();  // gives the picture its size
        drawPointsDirectly(points, brush, *stamp);
    }
    // The lambda holds a Ref to this group, so the stamps stay alive even if another press
    // replaces the row before the timer fires.
    timerMgr.setTimeout(100, [this, stamps] { saveStamps(*stamps); });
}

void TestCanvasScale::saveStamps(const Group& stamps) {
    const std::string folder = "test/brush";
    makeFolder(folder);
    int number = 0, saved = 0;
    for (const Ref<DisplayObject>& stamp : stamps.children()) {
        char name[48];
        std::snprintf(name, sizeof name, "/brush_random_crayon_%02d.png", ++number);
        // A success adds 1, so the log can tell how many of the stamps were saved. The numbers
        // start again at 01 each time, so a later run uses the same file names.
        saved += saveObject(*stamp, folder + name);
    }
    log(std::to_string(saved) + " of " + std::to_string(number) + " saved in " + folder);
}

void TestCanvasScale::loadSprite() {
    const std::string path = "assets/images/brushes/sprites/brush_random_crayon01.png";
    const std::optional<SheetFile> sheet = readSheetFile(path);
    // The sheet is checked before the old sprite is removed, so a failure leaves that one on the
    // screen.
    if (!sheet) return log("no frames for " + path);
    if (sprite_) sprite_->removeSelf();
    const Ref<Mesh> quad =
        createIn<Mesh>(layer(), std::vector<MeshVertex>(4), std::vector<std::uint32_t>{0, 2, 1, 1, 2, 3});
    quad->name = "sprite";
    quad->fill = Picture(path);
    quad->setFillColor(house::tomato);
    putAt(*quad, {screen().CX, screen().CY - besideSlider});
    showRandomFrame(*quad, *sheet);
    // The listener belongs to the quad, so it takes a plain reference: a Ref would keep the quad
    // alive through itself. The sheet is copied in, as the local one ends with this method.
    quad->addTouchListener([&quad = *quad, sheet](TouchEvent& event) {
        if (event.phase == TouchPhase::began) showRandomFrame(quad, *sheet);
        return true;
    });
    sprite_ = quad;
}

}  // namespace ruxi::devtools
