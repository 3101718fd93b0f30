/*
 * Two tests of shapes found from pixels or paint. In the first, painting fills a record of grid
 * cells, and the button times the search for the rim, marks it and starts a new record. The second
 * traces a polygon from a picture once and then tests each touch against it.
 */
#include "devtools/experiments/traced_shapes.h"

#include "devtools/experiments/helpers.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/image.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"
#include "spare/graphics/poly_tools.h"

namespace ruxi::devtools {

void TestGridOutline::init(const std::any&) {
    const Screen area = screen();
    const auto brush = newBrush("brush34");
    brush->setColor(house::sky);
    canvas_ = createIn<GridCanvas>(layer(), {area.RW, area.RH, brush});
    canvas_->translate(area.CX, area.CY);
    canvas_->polygon = Poly::createByWH(area.RW, area.RH, canvas_->view());
    forgetCells();

    const Ref<ui::Button> confirm = widget::newEasyButton(
        layer(), *this,
        {.image = "assets/images/scene/common/confirm.png", .onRelease = [this] { measure(); }});
    confirm->translate(area.R - confirm->width() / 2, area.CY);
}

void TestGridOutline::forgetCells() {
    // The view must have bounds by now, as they are read without a check.
    canvas_->cells = std::make_shared<PaintedCells>(GridInfo{*canvas_->view()->localBounds(), 50, 50});
}

void TestGridOutline::measure() {
    std::vector<GridCell> rim;
    // Only the search is timed. It has to come before the cells are forgotten, and the rim is kept
    // outside the lambda for the marks.
    const std::string result = timeOf([&] { rim = canvas_->toData().grids; });
    log(result, std::to_string(rim.size()) + " cells");
    forgetCells();

    // The group has the same origin as the canvas, so cell centres can be used unchanged.
    const Ref<Group> marks = createIn<Group>(layer(), screen().CX, screen().CY);
    createIn<Text>(*marks, {.text = result, .size = 30, .colour = red});
    for (const GridCell& cell : rim)
        createIn<Circle>(*marks, cell.centre.x, cell.centre.y, 5)->setFillColor(red);
    timerMgr.setTimeout(5000, [this, marks] {
        marks->removeSelf();
        canvas_->clear();
    });
}

void TestPolygon::init(const std::any&) {
    constexpr double coarseness = 16;
    const std::string path = "assets/course/1/grey.png";
    const Ref<Image> image = createIn<Image>(layer(), path, screen().CX, screen().CY);
    const Poly poly = Poly::createByImage(path, coarseness, image);
    layer().insert(spare::debugDraw(poly, red, 10));
    // The listener holds its own copy of the polygon, since the local one ends with this method.
    backdrop().addTouchListener([this, poly](TouchEvent& event) {
        log(poly.contains({event.x, event.y}));
        return true;
    });
}

}  // namespace ruxi::devtools
