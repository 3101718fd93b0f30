#include "strokes/brush/brush_preset.h"

#include <algorithm>
#include <cmath>

#include "strokes/brush/base_brush.h"

namespace ruxi {

namespace {

constexpr RandomSpread besideTheLine{.percentage = 2.9, .jitter = {8, 10, 0.1}, .amount = 2};

// The colouring brush: a crayon, and where that is wide a spray of fine flecks.
// It keeps its name and its own size whichever of the two it is.
const BrushPreset& colouringSpray() {
    static const BrushPreset spray = [] {
        BrushPreset preset = findBrushPreset("brush_test02");
        preset.sizeFunction = crayonOrSpray;
        return preset;
    }();
    return spray;
}

constexpr double widestCrayon = 60;

// In the order of the fields: names, size, spacing; random direction, along the
// line, changed opacity, opacity of a dab and of a stroke; least size, preview, tips; and where they
// are wanted: frames of the tip, random size, dabs beside the line, size rule.
const std::vector<BrushPreset>& table() {
    using enum PreviewType;
    constexpr std::nullopt_t keep = std::nullopt, none = std::nullopt;
    static const std::vector<BrushPreset> presets = {
        // clang-format off
        {"brush01",       "brush01",                  40,  0.25,  true,  false, true,  0.9,  keep, 1,   line, {"brush_crayon.png"}},
        {"brush02",       "fur",                      80,  0.1,   true,  false, true,  0.5,  keep, 1,   line, {"brush09.png"}},
        {"brush03",       "Sampled Tip",              58,  0.17,  true,  keep,  false, 1,    keep, 1,   line, {"brush03.png"}},
        {"brush04",       "Sampled Tip 75",           75,  0.05,  keep,  keep,  keep,  keep, keep, 1,   line, {"brush04.png"}},
        {"brush05",       "Dry Brush Tip Light Flow", 66,  0.05,  true,  keep,  false, 1,    keep, 1,   line, {"brush05.png"}},
        {"brush06",       "ps1",                      50,  0.1,   true,  false, true,  0.8,  keep, 1,   line, {"ps1.png"}},
        {"brush07",       "Arrow",                    104, 0.1,   keep,  keep,  keep,  keep, keep, 1,   line, {"brush07.png"}},
        {"brush08",       "Dot Vertical 4",           40,  0.025, keep,  keep,  keep,  keep, keep, 1,   line, {"brush08.png"}},
        {"brush09",       "fur",                      80,  0.2,   true,  false, true,  0.5,  keep, 1,   line, {"brush09.png"}},
        {"brush10",       "Chain",                    100, 0.73,  true,  keep,  true,  0.5,  keep, 1,   line, {"brush10.png"}},
        {"brush11",       "Chalk",                    64,  0.02,  keep,  keep,  keep,  keep, keep, 1,   line, {"brush11.png"}},
        {"brush12",       "star",                     144, 1,     true,  false, true,  0.9,  0.9,  60,  dot,  {"brush_stars20.png", "brush_stars21.png"}},
        {"brush13",       "star",                     144, 1,     true,  false, true,  0.9,  0.9,  60,  dot,  {"brush_stars.png", "brush_stars1.png"}},
        {"brush34",       "brush34",                  102, 0.03,  false, false, true,  0.9,  1,    1,   line, {"ps34.png"}},
        {"brushArrow",    "Arrow",                    84,  1,     keep,  keep,  keep,  keep, keep, 1,   line, {"brushArrow.png"}},
        {"brushContour",  "brushContour",             60,  0.08,  false, false, false, 1,    keep, 1,   line, {"brushEraser.png"}},
        {"brushCrayon",   "Crayon",                   36,  0.1,   true,  keep,  keep,  keep, keep, 1,   line, {"ps80.png", "ps81.png", "ps82.png"}},
        {"brushEraser",   "brushEraser",              60,  0.045, false, false, false, 1,    keep, 1,   line, {"brushEraser.png"}},
        {"brush_3lines",  "3lines",                   250, 0.004, false, true,  true,  0.9,  0.9,  10,  dot,  {"brush_3lines.png"}},
        {"brush_circles", "brush_circles",            250, 0.5,   true,  false, true,  0.9,  0.6,  100, dot,  {"brush_circles.png", "brush_circles1.png", "brush_circles2.png", "brush_circles4.png"}},
        {"brush_dots",    "brush_dots",               250, 1,     true,  false, true,  0.9,  0.9,  100, dot,  {"brush_dots.png", "brush_dots1.png"}},
        {"brush_hearts",  "brush_hearts",             250, 1,     false, false, true,  1,    0.99, 100, dot,  {"brush_hearts.png", "brush_hearts1.png"}},
        {"brush_sand01",  "brush_sand01",             128, 0.08,  false, true,  false, 1,    1,    1,   line, {"sand_sprites/random_sand01.png"}, true, StepRange{6, 10, 0.1}},
        {"brush_stars1",  "brush_stars1",             250, 1,     true,  false, true,  0.9,  0.9,  100, dot,  {"brush_stars.png", "brush_stars1.png"}},
        {"brush_stars2",  "brush_stars2",             200, 1,     true,  false, true,  0.9,  0.9,  100, dot,  {"brush_stars20.png", "brush_stars21.png"}},
        {"brush_test01",  "brush_test01",             102, 0.035, false, false, false, 0.9,  1,    1,   line, {"brush_test01.png"}, false, none, besideTheLine},
        {"brush_test02",  "brush_test02",             102, 0.035, false, false, false, 0.9,  1,    1,   line, {"brush_test01.png"}, false, none, besideTheLine},
        {"brush_test03",  "brush_test03",             102, 0.1,   false, false, false, 0.9,  1,    1,   line, {"brush_test01.png"}, false, none, besideTheLine},
        {"brush_test04",  "brush_test04",             128, 0.225, false, true,  false, 1,    1,    1,   line, {"sprites/brush_random_crayon02.png"}, true},
        {"brush_test05",  "brush_test05",             128, 0.1,   false, true,  false, 1,    1,    1,   line, {"sprites/brush_random_crayon03.png"}, true},
        {"brush_test06",  "brush_test06",             64,  0.15,  false, true,  false, 1,    1,    1,   line, {"sprites/brush_random_crayon06.png"}, true, none, none, crayonOrSpray},
        {"default",       "default",                  60,  0.1,   false, false, false, 0.8,  keep, 1,   line, {}},
        {"ps1",           "ps1",                      50,  0.5,   true,  false, true,  1,    keep, 1,   line, {"ps1.png"}},
        {"ps18",          "ps16",                     50,  0.1,   true,  false, true,  0.7,  keep, 1,   line, {"ps18.png"}},
        {"ps20",          "ps20",                     50,  0.2,   true,  false, true,  0.9,  keep, 1,   line, {"ps20.png"}},
        {"ps25",          "ps25",                     50,  0.2,   false, true,  true,  0.7,  keep, 1,   line, {"ps25.png"}},
        {"ps55",          "ps55",                     50,  0.8,   false, true,  true,  1,    keep, 1,   line, {"ps55.png"}},
        // clang-format on
    };
    return presets;
}

}  // namespace

double crayonOrSpray(BaseBrush& brush, double size) {
    const bool isWide = size > widestCrayon;
    const BrushPreset& crayon = findBrushPreset("brush_test06");
    brush.loadPreset(isWide ? colouringSpray() : crayon);
    brush.name = crayon.name;
    brush.defaultSize_ = crayon.size;
    return isWide ? std::max(std::floor(size / 6), 10.0) : size;
}

std::span<const BrushPreset> brushPresets() {
    return table();
}

const BrushPreset& findBrushPreset(std::string_view name) {
    const auto& presets = table();
    auto found = std::ranges::find(presets, name, &BrushPreset::module);
    if (found == presets.end()) found = std::ranges::find(presets, name, &BrushPreset::name);
    if (found == presets.end()) found = std::ranges::find(presets, "brush_test04", &BrushPreset::module);
    return *found;
}

}  // namespace ruxi
