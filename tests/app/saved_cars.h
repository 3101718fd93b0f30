/*
 * Makes cars by choosing cells of a grid laid over a page. carOf() builds the document and asks a
 * predicate about each cell; the named cars differ in that predicate, in attachments, or in both.
 * saveCar() writes one to disk for tests that load it from its folder.
 */
#pragma once

#include "app/car/document/car_config.h"
#include "app/car/document/car_document.h"
#include "app/drawings/document_writer.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"

// Cars for tests and measurements, made without the car page.

namespace ruxi::car {

inline constexpr Vec2 canvas{1536, 1700};

// Places count from the middle of the page, so canvas.y / 2 = 850 puts the wheel's centre on the
// lower edge.
inline WheelRecord wheelAt(double x, const std::string& name = "07", Vec2 size = {380, 380}) {
    return {name, wheelImages + name + ".png", {{x, canvas.y / 2}}, size};
}

// A free car. `isPainted` says which cells make its shape.
inline OpenedCar carOf(const std::function<bool(const GridCell&, const CellGrid&)>& isPainted,
                       double pageWidth = canvas.x) {
    const Vec2 page{pageWidth, canvas.y};
    // The shape's box is centred on 0, from -768 to 768 across for the usual width. The wheels
    // stay at -430 and 430 however wide the page is.
    CarDocument document{.size = page,
                         .shapeInfo = {{{-page.x / 2, -page.y / 2, page.x / 2, page.y / 2}}},
                         .canvasSize = page,
                         .courseSize = page,
                         .wheels = {wheelAt(-430), wheelAt(430)}};
    const CellGrid grid(document.shapeInfo.info);
    for (const GridCell& cell : grid.cells())
        if (isPainted(cell, grid)) document.shapeInfo.grids.push_back(cell);
    return {{}, document, loadTexture(courseFile("1", "body.png"))};
}

// Paints the border of the area from firstRow down to the last row. Rows and columns count from 1,
// so rimCar(1) runs round the whole page and a larger number gives a lower car.
inline OpenedCar rimCar(int firstRow) {
    return carOf([firstRow](const GridCell& cell, const CellGrid& grid) {
        return cell.row >= firstRow && (cell.row == firstRow || cell.row == grid.rows() || cell.column == 1 ||
                                        cell.column == grid.columns());
    });
}
inline OpenedCar lowCar() {
    return rimCar(24);
}
// As children draw it: in the middle of the page, high above its wheels.
inline OpenedCar middleCar() {
    return carOf([](const GridCell& cell, const CellGrid& grid) {
        // Seven rows by thirteen columns around the middle cell.
        return std::abs(cell.row - grid.rows() / 2) <= 3 && std::abs(cell.column - grid.columns() / 2) <= 6;
    });
}
inline OpenedCar dotCar() {
    return carOf([](const GridCell& cell, const CellGrid&) { return cell.row == 10 && cell.column == 8; });
}

// With four pipes and a lamp.
inline OpenedCar whollyPaintedCar() {
    OpenedCar car = rimCar(1);
    double x = -600;
    for (const char* name : {"guan1.png", "guan4.png", "guan6.png", "guan7.png", "lamp1.png"})
        car.document.attachments.push_back({.name = name, .transform = {{x += 200, -200}}});
    return car;
}

// Makes it the newest car, and returns its folder.
inline std::string saveCar(const OpenedCar& car) {
    const SavedDrawing entry = SavedDrawing::makeNew();
    const std::string picture = readFile(courseFile("1", "body.png"), Folder::resource).value();
    writeDocument(
        {entry,
         {{"data.json", encodeJson(toJson(car.document))}, {"body.png", picture}, {"thumb.png", picture}}},
        [](bool) {});
    // The writing runs on after writeDocument() returns; waiting here means the folder can be
    // opened at once.
    finishFileWork();
    return entry.dataDir;
}

}  // namespace ruxi::car
