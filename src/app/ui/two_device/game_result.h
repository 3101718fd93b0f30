#pragma once

#include <functional>

#include "app/ui/two_device/game_canvas.h"

namespace ruxi::two_device {

// One drawing that a game ends with: the strokes of one canvas, or of two on top of each other.
struct GameDrawing {
    explicit GameDrawing(std::vector<Ref<GameCanvas>> canvases, std::optional<double> score = {});

    std::vector<Ref<GameCanvas>> canvases;
    std::optional<double> score;  // 0 to 1, in the contest
    // The strokes and a margin, unscaled and opaque however the canvases are shown.
    // Nothing without strokes.
    Ref<CanvasTexture> picture;
};

struct GameResult {
    std::string layout;                 // of the card, below "connect/"
    std::vector<GameDrawing> drawings;  // the own one first
    bool celebratesUnsaved = false;     // the ribbons fall also when not all was saved
};

enum class SaveOutcome { saved, empty, failed };

// Writes a document of that type for each drawing, in their order, up to the first one that is
// empty or can't be written. It goes on when the screen is left.
void saveToFile(const std::vector<GameDrawing>& drawings, const std::string& type,
                std::function<void(SaveOutcome)> done);

}  // namespace ruxi::two_device
