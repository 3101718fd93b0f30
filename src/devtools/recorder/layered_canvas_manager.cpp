/*
 * Draws both layers in a single canvas and limits the drawing time. The first stroke starts a
 * timer, which pauses while wheels are placed and goes on when drawing resumes. Removing the sheet
 * cancels it, so onTimeUp can't fire afterwards.
 */
#include "devtools/recorder/layered_canvas_manager.h"

#include "strokes/drawing/course_config.h"

namespace ruxi::recorder {

void LayeredCanvasManager::build() {
    constexpr double wheelX = 430, drawingTime = 5000;
    DrawingSurface::build();
    canvas_ = createIn<spare::RecordPlayerCanvas>(body(), {size().x, size().y, brush()});
    // The origin is the centre, so the wheels stand at 430 and -430 on the sheet's lower edge.
    for (const double place : {wheelX, -wheelX})
        createIn<Wheel>(car(), {"default", std::string(course::defaultWheelPath)})
            ->translate(place, size().y / 2);
    canvas_->drawBegan.add([this] {
        // exchange() returns the old value, so later strokes don't start a second timer.
        if (!std::exchange(hasBegun_, true)) timerMgr_.setTimeout(drawingTime, [this] { onTimeUp.emit(); });
    });
}

void LayeredCanvasManager::setBrush(std::shared_ptr<BaseBrush> brush) {
    canvas_->setBrush(brush);
    DrawingSurface::setBrush(std::move(brush));
}

void LayeredCanvasManager::setCurrentCanvas(Layer layer) {
    DrawingSurface::setCurrentCanvas(layer);
    // This canvas counts layers from 1: outline is 1 and colour 2.
    canvas_->setCurrentLayer(layer + 1);
}

void LayeredCanvasManager::prepareToDraw() {
    DrawingSurface::prepareToDraw();
    timerMgr_.resumeAll();
}

void LayeredCanvasManager::prepareToWheel() {
    DrawingSurface::prepareToWheel();
    timerMgr_.pauseAll();
}

Json LayeredCanvasManager::toData() {
    const std::vector<RecordList> data = canvas_->getRecordData();
    return infoOf(*canvas_, {data[outlineLayer], data[colorLayer]});
}

}  // namespace ruxi::recorder
