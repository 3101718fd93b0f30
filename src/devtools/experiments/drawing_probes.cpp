/*
 * Draws outlines that keep one width on the screen, draws an arrow with its normal, and times the
 * packing of recorded strokes. The first two draw at once in init and again on a control or a
 * touch, while the third only registers controls. Its sample is a pair of layers, outlines first
 * and colours second, gathered from the part files of one character and used by both packing and
 * unpacking.
 */
#include "devtools/experiments/drawing_probes.h"

#include "devtools/experiments/helpers.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/math/geometry.h"
#include "lib/start/debug_overlay.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"
#include "skeleton/variants/role_files.h"
#include "strokes/drawing/wheel.h"

namespace ruxi::devtools {

// --- Outlines

namespace {

// A stroke is scaled along with its object, so the wanted width is divided by the object's scale
// in the world: 0.5 gives 32, and 2 gives 8. The scale must not be zero.
double getTargetStrokeWidth(const DisplayObject& object) {
    constexpr double widthOnScreen = 16;
    return widthOnScreen / object.worldXScale();
}

}  // namespace

void TestStroke::init(const std::any&) {
    const Ref<Group> group = createIn<Group>(layer(), screen().CX, screen().CY);
    const Ref<Wheel> wheel = createIn<Wheel>(*group, {.name = "034", .filename = res("034.png")});
    const Ref<Rect> frame = createIn<Rect>(*group, 0, 0, wheel->contentWidth(), wheel->contentHeight());
    frame->fill = Fill::none();
    frame->strokeColour = {1, 0, 0, 0.5};
    const auto setScale = [this, group, wheel, frame](double scale) {
        group->xScale = group->yScale = scale;
        // Both widths are worked out from the world scale, so the group must have its new scale
        // first.
        wheel->setStrokeWidth(getTargetStrokeWidth(*wheel));
        frame->strokeWidth = getTargetStrokeWidth(*frame);
        log("strokeWidth", frame->strokeWidth);
    };
    setScale(1);
    addControl("half size", [setScale] { setScale(0.5); });
    addControl("double size", [setScale] { setScale(2); });
}

// --- Vectors

void TestVectorNormal::init(const std::any&) {
    origin_ = {screen().CX - 300, screen().CY};
    drawWithNormal({screen().CX + 200, screen().CY - 100});
    backdrop().addTouchListener([this](TouchEvent& touch) {
        if (touch.phase == TouchPhase::began || touch.phase == TouchPhase::moved)
            drawWithNormal({touch.x, touch.y});
        return true;
    });
}

void TestVectorNormal::drawWithNormal(Vec2 end) {
    layer().removeChildren();
    // An arrow without length has no direction, and drawNormalVector would divide by zero. The
    // layer is already cleared, so nothing is shown.
    if (end == origin_) return;
    drawVector(origin_, end, Colour::fromHex("#eb9064"));
    drawNormalVector(origin_, end);
}

// Draws shaft and head as one line: to the tip, to one barb, across to the other and back. The
// barbs are the point at 0.9 of the way, turned about the start to either side, so the head grows
// with the arrow.
void TestVectorNormal::drawVector(Vec2 start, Vec2 end, const Colour& colour) {
    constexpr double lineWidth = 9, headStart = 0.9, headAngle = 3;
    const Vec2 neck = start + (end - start) * headStart;
    const Vec2 right = rotateAboutPoint(neck, start, headAngle),
               left = rotateAboutPoint(neck, start, -headAngle);
    createIn<Line>(layer(), {start, end, right, left, end}, lineWidth)->tint = colour;
}

void TestVectorNormal::drawNormalVector(Vec2 start, Vec2 end) {
    constexpr double normalLength = 200;
    // A quarter turn of the unit vector: (1, 0) becomes (0, -1), which is up on the screen, where
    // y grows downwards.
    const Vec2 unit = (end - start) * (1 / distance(start, end)), normal{unit.y, -unit.x};
    drawVector(start, start + normal * normalLength, red);
    log("normal", angleOf({}, normal));
}

// --- Packing

namespace {

// The strokes of all parts of the first animal.
DrawingLayers readSample() {
    const std::string folder = roleFolder("animal") + "/record_data";
    const std::vector<std::string> files = listFolder(folder, Folder::resource, ".json").value();
    DrawingLayers layers;
    for (const std::string& file : files) {
        if (file.find('@') != std::string::npos) continue;
        const PartRecording part =
            readPartRecording(Data.loadJson(folder + "/" + file, Folder::resource).value());
        layers[0].insert(layers[0].end(), part.outline.begin(), part.outline.end());
        layers[1].insert(layers[1].end(), part.color.begin(), part.color.end());
    }
    return layers;
}

void showTime(const std::string& what, const std::function<void()>& work) {
    logOnScreen(what + ": " + timeOf(work));
}

void writeOrThrow(const std::string& file, const std::string& bytes) {
    if (!writeFile(file, bytes)) throw ProgramError("Could not write " + file);
}

void compress() {
    const DrawingLayers layers = readSample();
    // The sample is read before the clock starts, so the time covers packing and writing.
    showTime("compress", [&] { writeOrThrow("test_draw_data_pack", pack(layers)); });
}

// A developer may put a file "pack" among the documents; otherwise the sample serves.
void unpackToJson() {
    std::string bytes = readFile("pack").value_or("");
    // A trial outside the timing. Bytes that do not unpack are replaced by the freshly packed
    // sample.
    if (!unpack(bytes)) bytes = pack(readSample());
    DrawingLayers layers;
    showTime("unpack", [&] { layers = unpack(bytes).value(); });
    writeOrThrow("unpack.json", encodeJson(Json::array({toJson(layers[0]), toJson(layers[1])})));
}

}  // namespace

void TestCompressData::init(const std::any&) {
    addControl("compress", compress);
    addControl("unpack", unpackToJson);
    addControl("jsonDecode", [] { showTime("jsonDecode", readSample); });
}

}  // namespace ruxi::devtools
