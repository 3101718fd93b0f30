/*
 * Keeps one stroke canvas for each layer, with a common brush, and turns saved records into canvas
 * records and back. build() has to run before the other methods, which use the canvases without a
 * check. restore() draws a saved layer, and toData() reads both layers again.
 */
#include "devtools/recorder/canvas_manager.h"

#include "strokes/records/placement_json.h"

namespace ruxi::recorder {

void CanvasManager::build() {
    DrawingSurface::build();
    // The colour canvas is made first, so that the outline comes to lie over it.
    for (const Layer layer : {colorLayer, outlineLayer})
        canvasList_[layer] = createIn<RecordCanvas>(body(), {size().x, size().y, brush()});
}

void CanvasManager::setBrush(std::shared_ptr<BaseBrush> brush) {
    for (const Ref<RecordCanvas>& canvas : canvasList_) canvas->setBrush(brush);
    DrawingSurface::setBrush(std::move(brush));
}

void CanvasManager::setDrawable(bool isDrawable) {
    // A change of layer only stores the new one, so this has to be called again before touches
    // move to its canvas.
    for (const Layer layer : layers)
        canvasList_[layer]->setDrawable(isDrawable && layer == getCurrentCanvasType());
}

std::vector<Record> CanvasManager::restore(Layer layer, const RecordList& records, std::string_view version) {
    RecordCanvas& canvas = getTargetCanvas(layer);
    std::vector<Record> restored;
    for (const StrokeSteps& steps : records) {
        // Records are drawn one at a time, and the count shows whether each was taken. The result
        // keeps a place for every input: if the second of three leaves nothing, it is {a, nullptr,
        // c}, and positions in the course still fit.
        const int before = canvas.recordCount();
        canvas.drawRecordData({steps}, version);
        restored.push_back(canvas.recordCount() > before ? canvas.getCurrentRecordSteps() : nullptr);
    }
    return restored;
}

Json CanvasManager::toData(const std::vector<BoneEntry>& partsData) {
    std::array<RecordList, 2> data;
    RecordList all;
    for (const Layer layer : layers) {
        // Open strokes are committed before the read, or they would be missing from both the data
        // and the bounds.
        canvasList_[layer]->record();
        data[layer] = canvasList_[layer]->getRecordData();
        all.insert(all.end(), data[layer].begin(), data[layer].end());
    }
    Json info = infoOf(getCurrentCanvas(), data);
    info["partsData"] = Json::array();
    for (const BoneEntry& entry : partsData) info["partsData"].push_back(toJson(entry));
    info["bounds"] = ruxi::toJson(boundsOf(all).value_or(Bounds{}));
    return info;
}

}  // namespace ruxi::recorder
