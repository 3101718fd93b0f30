/*
 * Puts two drawing canvases on one page, each with a caption that counts its strokes. Releasing a
 * stroke sets isUserLast_, which tells "undo" which canvas to act on, and refreshes both captions.
 * The upper canvas packs its strokes into a stream and is counted from there; the lower one has
 * two layers and is counted from its records. "compress" packs the records of the current layer
 * and compares what comes back.
 */
#include "devtools/trials/old_canvases_trial.h"

#include "engine/dialogs/house_look.h"
#include "spare/strokes/compress.h"

namespace ruxi::devtools {

namespace {

constexpr Vec2 userPlace{768, 640}, layeredPlace{768, 1390}, paperSize{1320, 600}, regionSize{900, 400};
const BrushLook userLook{"brush_test04", 26, Colour::fromHex("#3566C9")};
// Indexed by layer number less one, so the entries must match the layers that "layer" switches
// between.
const BrushLook layerLooks[] = {{"brush_test04", 26, house::ink},
                                {"brush_test04", 90, Colour::fromHex("#FF9B3D")}};

void addSheet(Group& group, Vec2 place, Vec2 size, const Colour& colour) {
    const Ref<Rect> paper = createIn<Rect>(group, place.x, place.y, size.x, size.y, 12);
    paper->fill = colour;
    paper->strokeWidth = 8;
    paper->strokeColour = house::ink;
}

// 55 below the lower edge of the paper: for the upper canvas 640 + 300 + 55 = 995.
Ref<Text> addCaptionBelow(Group& group, Vec2 paperPlace) {
    const double y = paperPlace.y + paperSize.y / 2 + 55;
    return createIn<Text>(group, {.x = paperPlace.x, .y = y, .size = 48, .colour = house::ink});
}

// Adds up the sizes of the records: two that hold 3 and 2 give 5.
std::string strokeCount(const RecordList& records) {
    std::size_t count = 0;
    for (const StrokeSteps& steps : records) count += steps.size();
    return std::to_string(count);
}

}  // namespace

void OldCanvasesTrial::init(const std::any&) {
    addUserCanvas();
    addLayeredCanvas();
    // Comes after both canvases, because it updates both captions. It also makes the layered
    // canvas the one that "undo" acts on at first.
    chooseLayer(1);
    // Three less the current number swaps 1 and 2.
    addControl("layer", [this] { chooseLayer(3 - layered_->getCurrentLayerIndex()); });
    addControl("undo", [this] {
        isUserLast_ ? user_->undo() : layered_->undo();
        updateCaptions();
    });
    addControl("compress", [this] { compress(); });
}

void OldCanvasesTrial::addUserCanvas() {
    addSheet(layer(), userPlace, paperSize, Colour::fromHex("#E1DED8"));
    addSheet(layer(), userPlace, regionSize, {1, 1, 1});
    user_ = createIn<spare::UserCanvas>(layer(), {.width = paperSize.x,
                                                  .height = paperSize.y,
                                                  .brush = std::make_shared<BaseBrush>(userLook),
                                                  .packer = packStream(StreamLayout::singleTouch)});
    user_->translate(userPlace.x, userPlace.y);
    // The same middle and size as the inner sheet, which shows where the region is. Change the two
    // together.
    user_->addDrawingRegion(userPlace.x, userPlace.y, regionSize.x, regionSize.y);
    user_->drawReleased.add([this] {
        isUserLast_ = true;
        updateCaptions();
    });
    userCaption_ = addCaptionBelow(layer(), userPlace);
}

void OldCanvasesTrial::addLayeredCanvas() {
    addSheet(layer(), layeredPlace, paperSize, {1, 1, 1});
    layered_ = createIn<spare::RecordPlayerCanvas>(layer(), {paperSize.x, paperSize.y, layerBrush_});
    layered_->translate(layeredPlace.x, layeredPlace.y);
    layered_->drawReleased.add([this] {
        isUserLast_ = false;
        updateCaptions();
    });
    layeredCaption_ = addCaptionBelow(layer(), layeredPlace);
}

void OldCanvasesTrial::chooseLayer(int layer) {
    // The brush is then overwritten in place, since the canvas was given this very object.
    // Pointing layerBrush_ at a new brush would not reach the canvas.
    layered_->setCurrentLayer(layer);
    *layerBrush_ = BaseBrush(layerLooks[layer - 1]);
    isUserLast_ = false;
    updateCaptions();
}

void OldCanvasesTrial::compress() {
    namespace packing = spare::compress;
    // Layers count from 1, their records from 0.
    const RecordList records = layered_->getRecordData()[layered_->getCurrentLayerIndex() - 1];
    const packing::Value value = packing::toValue(records);
    const std::string bytes = packing::pack(value);
    log(std::to_string(bytes.size()) + " bytes", std::to_string(toJson(records).dump().size()) + " as JSON");
    showLine(packing::unpack(bytes) == value ? "unpacked the same" : "unpacked differently");
}

void OldCanvasesTrial::updateCaptions() {
    // A release may still be reported once the trial is removed.
    if (isRemoved()) return;
    // Unpacking the stream for the count shows that it can be read back. A stream that can't be is
    // replaced by empty layers.
    const DrawingLayers streamed = unpack(user_->packer()->stream()).value_or(DrawingLayers());
    userCaption_->setText("strokes in the stream: " + strokeCount(streamed[0]));
    const int layer = layered_->getCurrentLayerIndex();
    layeredCaption_->setText("strokes on layer " + std::to_string(layer) + ": " +
                             strokeCount(layered_->getRecordData()[layer - 1]));
}

}  // namespace ruxi::devtools
