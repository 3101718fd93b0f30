/*
 * Stacks record canvases of which one at a time can be drawn on, and passes their drawing signals
 * on as its own. build() makes the layers, so it must have run before the current layer is used.
 */
#include "spare/strokes/record_player_canvas.h"

#include <string>
#include <utility>

namespace ruxi::spare {

RecordPlayerCanvas::RecordPlayerCanvas(LayeredCanvasOptions options) : options_(std::move(options)) {
    if (options_.layerCount < 1) throw ProgramError("a layered canvas needs a layer");
}

void RecordPlayerCanvas::build() {
    for (int layer = 1; layer <= options_.layerCount; ++layer) {
        const Ref<RecordCanvas> canvas =
            createIn<RecordCanvas>(*this, CanvasOptions{options_.width, options_.height, options_.brush});
        // Each layer goes in at index 0, below the earlier ones, while layers_ keeps layer 1
        // first.
        insert(0, canvas);
        canvas->setDrawable(layer == current_);
        canvas->drawBegan.add([this] { drawBegan.emit(); });
        canvas->drawMoved.add([this](double dx, double dy) { drawMoved.emit(dx, dy); });
        canvas->drawReleased.add([this] { drawReleased.emit(); });
        layers_.push_back(canvas);
    }
}

void RecordPlayerCanvas::setBrush(const std::shared_ptr<BaseBrush>& brush) {
    for (const Ref<RecordCanvas>& layer : layers_) layer->setBrush(brush);
}

void RecordPlayerCanvas::setCurrentLayer(int layer) {
    if (layer < 1 || layer > options_.layerCount)
        throw ProgramError("the canvas has no layer " + std::to_string(layer));
    if (layer == current_) return;
    // Strokes end while their layer is still the current one. Choosing the same layer again
    // returns earlier and interrupts nothing.
    getCurrentLayer().endAllFingers();
    getCurrentLayer().setDrawable(false);
    current_ = layer;
    getCurrentLayer().setDrawable(true);
}

std::vector<RecordList> RecordPlayerCanvas::getRecordData() {
    std::vector<RecordList> lists;
    for (const Ref<RecordCanvas>& layer : layers_) {
        // Pending strokes must be committed before the list is read.
        layer->record();
        lists.push_back(layer->getRecordData());
    }
    return lists;
}

}  // namespace ruxi::spare
