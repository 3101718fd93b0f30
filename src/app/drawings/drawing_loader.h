#pragma once

#include <functional>
#include <optional>

#include "app/drawings/saved_drawings.h"
#include "strokes/drawing/canvas_manager.h"
#include "strokes/records/stream_loader.h"

namespace ruxi {

// Restores a saved drawing in an empty canvas manager: from its pictures as far as they
// show it, and from its strokes. None of them can be taken back after that.
class DrawingLoader {
  public:
    // Restores all but the strokes.
    DrawingLoader(CanvasManager& canvasLayer, const SavedDrawing& drawing);
    // A drawing that is nothing but a stream, such as another device's.
    DrawingLoader(CanvasManager& canvasLayer, std::string stream);
    DrawingLoader(const DrawingLoader&) = delete;

    // The stream up to its last whole stroke, so that others can follow. Empty when there are no strokes.
    const std::string& stream() const { return stream_; }
    std::size_t picturedBytes() const { return picturedBytes_; }  // see DrawingInfo

    // Paints the strokes and calls `done`, as StreamLoader does.
    void paint(std::function<void()> done) { strokes_.paint(std::move(done)); }

  private:
    explicit DrawingLoader(CanvasManager& canvasLayer);

    std::string stream_;
    std::size_t picturedBytes_ = 0;
    StreamLoader strokes_;
};

}  // namespace ruxi
