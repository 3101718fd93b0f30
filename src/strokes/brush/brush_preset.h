#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ruxi {

class BaseBrush;
double crayonOrSpray(BaseBrush& brush, double size);

enum class BrushMode { draw, erase, add, multiply, screen };
enum class PreviewType { line, dot };

// Whole numbers from low to high, each worth a step.
struct StepRange {
    int low = 0, high = 0;
    double step = 1;
};

// Dabs beside the line: so many of each, pushed across it by up to `percentage`
// of half the size (or of `size`).
struct RandomSpread {
    double percentage = 1;
    StepRange jitter;
    int amount = 1;
    std::optional<double> size;
};

// How the size follows the finger: its distance from the last point over `delta`,
// held between `low` and `high`, times `scale`.
struct SizeChange {
    double delta = 1;
    double low = 1, high = 1;
    double scale = 1;
};

// The settings of a brush.
struct BrushPreset {
    std::string_view module;  // what others call it …
    std::string name;         // … and what it calls itself in records
    double size = 60;
    double spacing = 0.1;  // between dabs, as a share of the size
    // Unset, these and `mode` stay as the last brush had them. A brush for children sets the first four.
    std::optional<bool> randomDirection, trackDirection, alphaChange;
    std::optional<double> alphaValue, totalAlpha;
    double minimalSize = 1;
    PreviewType previewType = PreviewType::line;
    std::vector<std::string_view> fills;  // pictures of the tip, one for each movement; none: a soft disc
    bool randomFill = false;              // each dab shows a frame of the picture
    std::optional<StepRange> randomSize;
    std::optional<RandomSpread> randomSpread;
    double (*sizeFunction)(BaseBrush&, double size) = nullptr;
    double hardness = 1;
    std::optional<BrushMode> mode;
    bool colorChange = false;  // each dab takes the next colour of the rainbow
    std::optional<SizeChange> sizeChange;
    std::vector<BrushPreset> dual;  // brushes that all follow the same line, in place of this one
};

std::span<const BrushPreset> brushPresets();

// By the name others call it, then by its own; "brush_test04" when there is none.
const BrushPreset& findBrushPreset(std::string_view name);

}  // namespace ruxi
