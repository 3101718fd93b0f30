/*
 * Repeats on its own canvases what is drawn on another device. The mode decides how many canvases
 * there are and where they lie, and their order in canvasList_ is what later calls use to pick
 * one. start paints an opening drawing, drawTouches adds live strokes, and obey handles undo and
 * whole drawings that come with a signal. Live touches, signalled drawings and undos must first
 * pass the shared budget_, and what it refuses is not painted.
 */
#include "app/ui/scene_monitor/mirror.h"

#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "strokes/sharing/data_packer.h"

namespace ruxi::monitor {

using connect::Mode;

// A game can send both drawings at any time, and they are painted at once. A sheet's drawing is painted
// before it is followed, and keeps no strokes: nothing is taken back there.
PaintBudget::Capacity Mirror::capacity() const {
    // This runs as the initialiser of budget_, so it can rely on params_, which is declared before
    // it, but on no later member. A canvasScale of 0.5 halves the allowance to 50 ticks, while a
    // scale of 2 leaves it at 100.
    if (params_.sceneName == Mode::drawTogether)
        return {100 * paint_work::tick * std::min(1.0, params_.canvasScale)};
    return {2400 * paint_work::tick, PaintBudget::Keeps::strokes, 120e6};
}

void Mirror::build() {
    const Bounds all = screen().bounds();
    switch (params_.sceneName) {
        case Mode::drawTogether:
            addCanvas(all, 1);
            addCanvas(all, 2);
            // The second layer goes behind the first on the screen only. The list stays in layer
            // order, because drawTouches finds a canvas by layer - 1.
            sendToBack(canvasList_[1]);
            for (const Ref<MirrorCanvas>& canvas : canvasList_) canvas->endUndo();
            return;
        case Mode::cooperation:
            // Both canvases fill the screen and lie on top of each other: the first for the page's
            // own drawing, the second for the partner's.
            addCanvas(all);
            return addCanvas(all);
        case Mode::tutorial:
        case Mode::vs:
            return addHalves();
        default:
            return addCanvas(all);
    }
}

void Mirror::addHalves() {
    const Screen area = screen();
    const Vec2 middle = area.bounds().centre();
    Bounds first = area.bounds(), second = first;
    // A wide screen is split into left and right, any other into upper and lower halves.
    if (area.RW > area.RH)
        first.xMax = second.xMin = middle.x;
    else
        first.yMax = second.yMin = middle.y;
    addCanvas(first);
    addCanvas(second);
    // The same two corners fit both splits. On a screen of 1000 by 600 counted from 0, the halves
    // meet in a line from (500, 0) to (500, 600); in an upright split the line runs across at
    // middle.y.
    createIn<Line>(*this, {{second.xMin, second.yMin}, {first.xMax, first.yMax}}, 3)
        ->setFillColor(Colour::fromHex("5a5858aa"));
}

void Mirror::addCanvas(const Bounds& place, int layer) {
    const bool isTogether = params_.sceneName == Mode::drawTogether;
    const Ref<MirrorCanvas> canvas =
        createIn<MirrorCanvas>(*this, params_.screenWH, isTogether ? params_.canvasPos : params_.centre,
                               isTogether ? params_.canvasScale : 1, layer);
    const Vec2 factor = getObjectScaleValue({canvas->width(), canvas->height()},
                                            {place.width(), place.height()}, ZoomMode::clamp);
    canvas->scale(factor.x, factor.y);
    canvas->translate(place.centre().x, place.centre().y);
    canvas->name = "canvas-" + std::to_string(canvasList_.size() + 1);
    canvasList_.push_back(canvas);
}

void Mirror::start(std::function<void()> done) {
    // The other modes have nothing to load and call done at once, before start returns. The caller
    // must be ready for that.
    if (params_.sceneName != Mode::drawTogether) return done();
    loader_.emplace(std::vector<Ref<MultitouchCanvas>>(canvasList_.begin(), canvasList_.end()));
    // The bytes are moved out of params_, so the drawing is not held there as well.
    loader_->add(std::exchange(params_.bytesData, {}));
    loader_->paint(std::move(done));
}

// --- What the page sends

void Mirror::drawTouches(std::string_view batch) {
    // A leading 'M' marks the partner's batch, and only in modes with two canvases. As a number
    // the flag is 0 or 1: it skips that one character below, and later picks the canvas.
    const bool isPartners = hasTwoCanvases(params_.sceneName) && batch.starts_with('M');
    for (const std::string_view record : recordsOf(batch.substr(isPartners))) {
        std::optional<RemoteTouch> touch = readRemoteTouch(record);
        if (touch && params_.sceneName != Mode::drawTogether) touch->layer = 1;
        // The budget is asked before the empty touch is skipped, so it also gets to see records
        // that could not be read.
        if (!budget_.allows(touch, isPartners) || !touch) continue;
        if (params_.sceneName == Mode::drawTogether) {
            canvasList_[touch->layer - 1]->mirror(*touch);
        } else {  // the games count from the middle of their canvas
            // The canvas was created with this centre as its origin, and toCanvas subtracts it
            // again. A game's (10, 5) therefore ends up at (10, 5) from the middle of the canvas.
            touch->place = touch->place + params_.centre;
            canvasList_[isPartners]->mirror(*touch);
        }
    }
}

void Mirror::obey(const std::string& signal, const std::string& bytes) {
    const auto is = [&](const char* event) { return signal == tvSignalOf(params_.sceneName, event); };
    if (params_.sceneName == Mode::pingpong) {
        if (is("undo")) undo(0);
        if (is("bytes_data")) drawStream(bytes);
    }
    if (!hasTwoCanvases(params_.sceneName)) return;
    if (is("canvas_undo")) undo(0);
    if (is("other_canvas_undo")) undo(1);
    // The bytes are unpacked only for the matching signal. If they can't be unpacked, both
    // canvases stay as they are.
    if (const auto drawings = is("bytes_data") ? unpackMonitorBytesData(bytes) : std::nullopt) {
        drawInBlack(canvasList_[0], drawings->first);
        drawInBlack(canvasList_[1], drawings->second);
    }
}

void Mirror::undo(std::size_t canvas) {
    if (budget_.allowsUndo()) canvasList_[canvas]->undo();
}

void Mirror::drawStream(const std::string& stream) {
    if (!budget_.allows(stream)) return;
    DrawDataReader reader(stream);
    StreamPainter(std::vector<Ref<MultitouchCanvas>>(canvasList_.begin(), canvasList_.end()))
        .paintAll(reader);
}

void Mirror::drawInBlack(const Ref<MirrorCanvas>& canvas, const std::string& stream) {
    if (!budget_.allows(stream)) return;
    DrawDataReader reader(stream);
    StreamPainter painter({canvas});
    // An error ends the loop just as the end does, so a damaged stream keeps the records painted
    // before the damage. Each brush is turned to opaque black, whatever colour was sent.
    for (DrawRecord record = reader.read();
         record.kind != DrawRecord::Kind::end && record.kind != DrawRecord::Kind::error;
         record = reader.read()) {
        record.brush.color = {0, 0, 0, 1};
        painter.paint(record);
    }
}

void Mirror::endStrokes() {
    for (const Ref<MirrorCanvas>& canvas : canvasList_) canvas->endRemoteFingers();
}

void Mirror::redraw() {
    for (const Ref<MirrorCanvas>& canvas : canvasList_) canvas->texture()->redraw();
}

}  // namespace ruxi::monitor
