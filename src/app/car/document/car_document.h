#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/drawings/saved_drawings.h"
#include "strokes/canvas/grid_canvas.h"
#include "strokes/drawing/wheel.h"

namespace ruxi::car {

// The "data.json" of a car. Beside it lie "body.png", "thumb.png" and the painted wheels.
struct CarDocument {
    std::string scene;  // a course, "car_free", or empty
    Vec2 size;          // of the car with its wheels
    double scale = 1;
    Vec2 position;        // of the car on its page
    ShapeInfo shapeInfo;  // about the middle of "body.png"

    // Places are in the car's own frame.
    Vec2 canvasSize, courseSize;
    Placement canvasTransform;
    std::vector<AttachmentRecord> attachments;         // of the catalogue, back to front
    std::vector<AttachmentRecord> unknownAttachments;  // only to be written back: never open their files
    std::vector<WheelRecord> wheels;
};

Json toJson(const CarDocument& document);
Json wheelJson(const WheelRecord& wheel);
// Nothing when it is damaged or out of bounds. In the result, every file name of a wheel or a known
// sticker is one of the program's own, and the name of a painted wheel is a plain one.
std::optional<CarDocument> readCarDocument(const Json& json);
// The same from a car's folder, which is left as it is.
std::optional<CarDocument> loadCarDocument(const SavedDrawing& entry);

// "body", or a painted wheel by its name. Nothing when the file is missing or damaged.
Ref<Texture> loadCarPicture(const SavedDrawing& entry, const std::string& name);

// A saved car with its body picture.
struct OpenedCar {
    SavedDrawing entry;
    CarDocument document;
    Ref<Texture> body;
};
// Nothing when the document or the picture is missing or damaged.
std::optional<OpenedCar> openCar(const SavedDrawing& entry);

std::optional<SavedDrawing> newestCar();

}  // namespace ruxi::car
