#pragma once

#include <deque>
#include <functional>
#include <optional>

#include "app/drawings/saved_drawings.h"
#include "strokes/drawing/canvas_manager.h"
#include "strokes/records/stream_painter.h"

namespace ruxi {

// Restores a saved drawing in an empty canvas manager: from its pictures as far as they
// show it, and from its strokes. A long drawing is painted over many ticks, each with
// about the same amount of work.
class DrawingLoader {
  public:
    // Restores all but the strokes.
    DrawingLoader(Ref<CanvasManager> canvasLayer, const SavedDrawing& drawing);
    // A drawing that is nothing but a stream, such as another device's.
    DrawingLoader(Ref<CanvasManager> canvasLayer, std::string stream);
    DrawingLoader(const DrawingLoader&) = delete;

    // The stream up to its last whole stroke, so that others can follow. Empty when there are no strokes.
    const std::string& stream() const { return stream_; }
    std::size_t picturedBytes() const { return picturedBytes_; }  // see DrawingInfo

    // Paints the strokes and calls `done`, for a short drawing at once. `done` may destroy
    // the loader. It is not called once the loader or the canvas manager is gone.
    void paint(std::function<void()> done);

  private:
    struct Stretch {
        DrawDataReader reader;
        bool isPictured;  // its strokes are only remembered
    };

    void paintOneTick();
    void queueRecords();
    double queueOneRecord();

    Ref<CanvasManager> canvasLayer_;
    std::string stream_;
    std::size_t picturedBytes_ = 0;
    std::deque<Stretch> stretches_;         // still to be painted
    std::optional<StreamPainter> painter_;  // of the first of them
    std::function<void()> done_;
    Subscription everyTick_;
};

}  // namespace ruxi
