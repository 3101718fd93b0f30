/*
 * Makes up a car document, saves it as JSON in the temporary folder, and opens the finish popup
 * with what is read back. The file must be saved before the first show, which init then calls
 * itself. The control repeats only the reading and showing.
 */
#include "devtools/experiments/finish_page.h"

#include "app/car/document/car_config.h"
#include "app/car/popups/game_finish.h"
#include "engine/physics/outlines.h"
#include "lib/storage/data_manager.h"

namespace ruxi::devtools {

namespace {

const std::string course = "1", documentFile = "finish_page.json";

// The body of a course, wholly painted, on two wheels.
car::CarDocument makeDocument() {
    constexpr Vec2 body{1100, 600}, wheelSize{260, 260}, axle{275, 270};
    const GridInfo grid{{-body.x / 2, -body.y / 2, body.x / 2, body.y / 2}};
    const Poly outline = Poly::createByImage(car::courseFile(course, "grey.png"), 16, new Group);
    PaintedCells cells(grid);
    cells.markAll();
    const auto wheelAt = [&](double x) {
        return WheelRecord{"07", car::wheelImages + "07.png", {{x, axle.y}}, wheelSize};
    };
    // The height runs from the top of the body to the bottom of the wheels: 300 above the body's
    // middle, then 270 down to the axle and 130 of wheel radius, 700 in all.
    return {.size = {body.x, body.y / 2 + axle.y + wheelSize.y / 2},
            .shapeInfo = {grid, cells.rim(body.x, [&](Vec2 centre) { return outline.contains(centre); })},
            .canvasSize = body,
            .courseSize = body,
            .wheels = {wheelAt(-axle.x), wheelAt(axle.x)}};
}

}  // namespace

void TestFinishPage::init(const std::any&) {
    loadSounds("car");
    Data.save(documentFile, car::toJson(makeDocument()), Folder::temporary);
    addControl("show", [this] { show(); });
    show();
}

void TestFinishPage::show() {
    const std::optional<Json> json = Data.loadJson(documentFile, Folder::temporary);
    const std::optional<car::CarDocument> document = json ? car::readCarDocument(*json) : std::nullopt;
    // Leaves before the layer is cleared, so a popup already shown stays when the document cannot
    // be read.
    if (!document) return log("Cannot read " + documentFile);
    layer().removeChildren();
    createIn<car::GameFinish>(
        layer(), car::GameChoices{},
        car::OpenedCar{{}, *document, loadTexture(car::courseFile(course, "body.png"))});
    createIn<physics::Outlines>(layer());
}

}  // namespace ruxi::devtools
