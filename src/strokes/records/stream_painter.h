#pragma once

#include <array>
#include <vector>

#include "strokes/canvas/multitouch_canvas.h"
#include "strokes/records/draw_data_reader.h"

namespace ruxi {

// Paints the records of a drawing stream, one by one or all at once: on a canvas
// for each layer, or all layers on a single one. It remembers which finger draws
// where, each with its own brush.
class StreamPainter {
  public:
    // The outline canvas first. With `isFake` strokes are remembered, not painted.
    explicit StreamPainter(std::vector<Ref<MultitouchCanvas>> canvases, bool isFake = false);
    ~StreamPainter();

    // Points are only collected, and each stroke is painted in one pass at its end.
    bool paintsWholeStrokes = false;
    // Strokes of up to so many points end with a dab, even if they painted before.
    std::size_t longestWithDot = 0;

    void paint(const DrawRecord& record);
    // To the end, or to where it is damaged.
    void paintAll(DrawDataReader& reader);
    // Ends the strokes that the stream left open.
    void finish();

    // The canvas on which the latest stroke began.
    const Ref<MultitouchCanvas>& canvas() const { return current_; }

  private:
    struct Finger {
        Ref<MultitouchCanvas> canvas;
        Ref<CanvasStroke> stroke;
    };

    void begin(const DrawRecord& record);
    void end(Finger& finger);
    const Ref<MultitouchCanvas>& canvasOf(int layer) const;

    std::vector<Ref<MultitouchCanvas>> canvases_;
    Ref<MultitouchCanvas> current_;
    std::array<Finger, 256> fingers_;
    bool isFake_;
};

}  // namespace ruxi
