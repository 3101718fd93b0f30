#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>

#include "strokes/records/stream_painter.h"

namespace ruxi {

// Paints a long drawing over many ticks, each with about the same amount of work. Strokes that were taken
// back are never painted, so the canvases need no undo.
class StreamLoader {
  public:
    // One for each layer, the outline first.
    explicit StreamLoader(std::vector<Ref<MultitouchCanvas>> canvases) : canvases_(std::move(canvases)) {}
    StreamLoader(const StreamLoader&) = delete;

    // Adds strokes behind those that still wait. With `isPictured` they are only remembered, since a
    // picture of them is there already.
    void add(const std::string& stream, bool isPictured = false);
    // Paints the strokes and calls `done`, for a short drawing at once. `done` may destroy the loader. It is
    // not called once the loader or the canvases are gone.
    void paint(std::function<void()> done);

  private:
    struct Stretch {
        DrawDataReader reader;
        bool isPictured;
    };

    void paintOneTick();
    void queueRecords();
    void queueOneRecord();

    std::vector<Ref<MultitouchCanvas>> canvases_;
    std::deque<Stretch> stretches_;         // still to be painted
    std::optional<StreamPainter> painter_;  // of the first of them
    std::function<void()> done_;
    Subscription everyTick_;
};

}  // namespace ruxi
