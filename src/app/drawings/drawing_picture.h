#pragma once

#include <functional>
#include <optional>

#include "app/drawings/drawing_loader.h"
#include "engine/display/capture.h"

namespace ruxi {

// A saved drawing with stickers and all, and a little room around it, one pixel a unit.
struct DrawingPicture {
    Ref<CanvasTexture> texture;  // nothing when there is nothing to be seen
    Vec2 place;                  // of its middle, from the middle of the sheet that it was drawn on
};

// Makes that picture off the screen, over as many ticks as it takes.
class DrawingPainter {
  public:
    // `done` comes in a later tick, unless the painter is destroyed before. It may destroy it.
    DrawingPainter(const SavedDrawing& drawing, std::function<void(const DrawingPicture&)> done);
    ~DrawingPainter();

  private:
    void finish();

    struct PlainPage : DrawingPage {};
    PlainPage page_;
    Ref<CanvasManager> canvasLayer_;
    std::optional<DrawingLoader> loader_;
    std::function<void(const DrawingPicture&)> done_;
    Subscription nextTick_;
};

// The thumbnail of a drawing: its path, and whether it shows the latest changes.
std::string thumbnailPath(const SavedDrawing& drawing);
bool hasCurrentThumbnail(const SavedDrawing& drawing);
inline constexpr double thumbnailWidth = 896;  // at most
// Its pixels, from the picture of the whole drawing. Nothing without one.
std::optional<Pixels> captureThumbnail(const Ref<CanvasTexture>& picture);
// The same from any object, as large as it is on the screen.
std::optional<Pixels> captureThumbnail(DisplayObject& object);

}  // namespace ruxi
