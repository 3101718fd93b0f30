/*
 * Turns the canvases of a finished game into pictures and saved documents. A GameDrawing paints
 * its picture once, when it is built, and a missing picture marks it as empty from then on.
 * saveToFile() builds every document before the first write starts, then writes them one after
 * another from a shared queue.
 */
#include "app/ui/two_device/game_result.h"

#include <deque>

#include "app/drawings/document_writer.h"
#include "app/drawings/drawing_picture.h"
#include "lib/system/screen.h"
#include "strokes/records/drawing_info.h"

namespace ruxi::two_device {

namespace {

Ref<CanvasTexture> createPicture(const std::vector<Ref<GameCanvas>>& canvases) {
    constexpr double margin = 64;
    std::optional<Bounds> all;
    for (const Ref<GameCanvas>& canvas : canvases)
        if (const std::optional<Bounds> own = canvas->getRecordBound()) all = own->united(all.value_or(*own));
    if (!all) return nullptr;
    // Strokes of 300.2 by 200 give a picture of 365 by 264, so 32 or a little more is free on each
    // side unless largestCanvas cuts it down.
    const Ref<CanvasTexture> picture(
        new CanvasTexture(std::min(std::ceil(all->width()) + margin, largestCanvas),
                          std::min(std::ceil(all->height()) + margin, largestCanvas)));
    // Moves the textures the opposite way, so that the middle of the strokes lands in the middle
    // of the picture. Strokes centred 100 to the right shift them 100 to the left.
    const Vec2 offset = Vec2{screen().CX, screen().CY} - all->centre();
    for (const Ref<GameCanvas>& canvas : canvases) {
        const Ref<CanvasTexture>& texture = canvas->texture();
        picture->draw(
            Ref<Image>(new Image(Picture(texture), texture->width(), texture->height(), offset.x, offset.y)));
    }
    picture->invalidate();
    return picture;
}

Json toData(const GameCanvas& canvas, const std::string& type) {
    const std::optional<Bounds> bounds = canvas.getRecordBoundWithTransform();
    return toJson(DrawingInfo{.canvasSize = {canvas.texture()->width(), canvas.texture()->height()},
                              .canvasTransform = Placement::of(canvas),
                              .hasCourseSize = false,
                              .bounds = bounds,
                              .paintBounds = bounds,
                              .type = type});
}

std::string joinedStreams(const GameDrawing& drawing) {
    if (drawing.canvases.size() == 1) return drawing.canvases.front()->packer()->stream();
    // Loaded in the order of the canvases, so the first one's strokes come first in the stream.
    const Ref<DrawDataPacker> joined = packStream();
    for (const Ref<GameCanvas>& canvas : drawing.canvases) joined->load(canvas->packer()->stream());
    return joined->stream();
}

std::optional<Document> documentOf(const GameDrawing& drawing, const std::string& type) {
    // An empty drawing still takes its place in the queue, where writeNext() stops at it.
    if (!drawing.picture) return std::nullopt;
    Document document{.entry = SavedDrawing::makeNew(type), .isSigned = true};
    document.files.push_back({"thumb.png", captureThumbnail(drawing.picture)});
    // The info describes the first canvas alone, also when the stream joins two.
    document.files.push_back(
        {"data.json", encodeJson({{"info", toData(*drawing.canvases.front(), type)}, {"version", 1}})});
    document.files.push_back({streamFile, joinedStreams(drawing)});
    return document;
}

using Queue = std::shared_ptr<std::deque<std::optional<Document>>>;

// Each write starts the next from its callback, and the captured pointer keeps the queue alive
// meanwhile. With a document, an empty entry and another document, the first is written, `empty`
// is reported and the third is never tried. An empty queue counts as saved.
void writeNext(const Queue& queue, const std::function<void(SaveOutcome)>& done) {
    if (queue->empty()) return done(SaveOutcome::saved);
    if (!queue->front()) return done(SaveOutcome::empty);
    writeDocument(std::move(*queue->front()), [queue, done](bool isSafe) {
        queue->pop_front();
        isSafe ? writeNext(queue, done) : done(SaveOutcome::failed);
    });
}

}  // namespace

// `this->canvases` is needed because the parameter of the same name has been moved from.
GameDrawing::GameDrawing(std::vector<Ref<GameCanvas>> canvases, std::optional<double> score)
    : canvases(std::move(canvases)), score(score), picture(createPicture(this->canvases)) {}

void saveToFile(const std::vector<GameDrawing>& drawings, const std::string& type,
                std::function<void(SaveOutcome)> done) {
    const Queue queue = std::make_shared<Queue::element_type>();
    for (const GameDrawing& drawing : drawings) queue->push_back(documentOf(drawing, type));
    writeNext(queue, done);
}

}  // namespace ruxi::two_device
