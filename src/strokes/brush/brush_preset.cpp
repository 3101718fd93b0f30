/*
 * Holds the built-in brush settings in one table and finds them by name. The table is built at the
 * first call and never changed, so references and spans into it stay good while the program runs.
 * One brush is special: when its size is set, BaseBrush::setSize calls crayonOrSpray, which loads
 * either the crayon or the spray into that same brush and returns the size of its dabs. Both
 * presets carry that function, so the choice is made anew for each size.
 */
#include "strokes/brush/brush_preset.h"

#include <algorithm>
#include <cmath>

#include "strokes/brush/base_brush.h"

namespace ruxi {

namespace {

// Two dabs at a time. The jitter is 8, 9 or 10 steps of 0.1, so 0.8, 0.9 or 1. With no size set,
// the push goes by half the dab: for dabs of 17 it is up to 2.9 * 8.5 = 24.65.
constexpr RandomSpread besideTheLine{.percentage = 2.9, .jitter = {8, 10, 0.1}, .amount = 2};

// The colouring brush: a crayon, and where that is wide a spray of fine flecks.
// It keeps its name and its own size whichever of the two it is.
const BrushPreset& colouringSpray() {
    // Made once, at the first wide size. It is a copy, so the table's own brush_test02 stays the
    // same kind of brush at any size.
    static const BrushPreset spray = [] {
        BrushPreset preset = findBrushPreset("brush_test02");
        // loadPreset replaces the brush's size function with the preset's. Without this line the
        // first wide size would drop it, and the brush would stay a spray when made small again.
        preset.sizeFunction = crayonOrSpray;
        return preset;
    }();
    return spray;
}

// The limit itself still belongs to the crayon: 60 gives crayon dabs of 60, 61 gives the spray
// with dabs of 10.
constexpr double widestCrayon = 60;

// Module and picture names are views, so they must point at text that outlives the table, as
// literals do.
const std::vector<BrushPreset>& table() {
    // Fields must stand in the order in which BrushPreset declares them. The order of rows counts
    // too: modules are unique, names are not, and a search by name takes the first row. "star"
    // finds brush12 and "fur" finds brush02, so moving rows can change what a record draws.
    // dabColour uses alphaValue just where alphaChange is true: brush_test01 has 0.9, yet its dabs
    // keep the opacity of the brush's colour.
    static const std::vector<BrushPreset> presets = {
        // clang-format off
        {.module = "brush01", .name = "brush01", .size = 40, .spacing = 0.25, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.9, .fills = {"brush_crayon.png"}},
        {.module = "brush02", .name = "fur", .size = 80, .spacing = 0.1, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.5, .fills = {"brush09.png"}},
        {.module = "brush03", .name = "Sampled Tip", .size = 58, .spacing = 0.17, .randomDirection = true,
         .alphaChange = false, .alphaValue = 1, .fills = {"brush03.png"}},
        {.module = "brush04", .name = "Sampled Tip 75", .size = 75, .spacing = 0.05,
         .fills = {"brush04.png"}},
        {.module = "brush05", .name = "Dry Brush Tip Light Flow", .size = 66, .spacing = 0.05,
         .randomDirection = true, .alphaChange = false, .alphaValue = 1, .fills = {"brush05.png"}},
        {.module = "brush06", .name = "ps1", .size = 50, .spacing = 0.1, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.8, .fills = {"ps1.png"}},
        {.module = "brush07", .name = "Arrow", .size = 104, .spacing = 0.1, .fills = {"brush07.png"}},
        {.module = "brush08", .name = "Dot Vertical 4", .size = 40, .spacing = 0.025,
         .fills = {"brush08.png"}},
        {.module = "brush09", .name = "fur", .size = 80, .spacing = 0.2, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.5, .fills = {"brush09.png"}},
        {.module = "brush10", .name = "Chain", .size = 100, .spacing = 0.73, .randomDirection = true,
         .alphaChange = true, .alphaValue = 0.5, .fills = {"brush10.png"}},
        {.module = "brush11", .name = "Chalk", .size = 64, .spacing = 0.02, .fills = {"brush11.png"}},
        {.module = "brush12", .name = "star", .size = 144, .spacing = 1, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.9, .totalAlpha = 0.9,
         .minimalSize = 60, .previewType = PreviewType::dot,
         .fills = {"brush_stars20.png", "brush_stars21.png"}},
        {.module = "brush13", .name = "star", .size = 144, .spacing = 1, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.9, .totalAlpha = 0.9,
         .minimalSize = 60, .previewType = PreviewType::dot,
         .fills = {"brush_stars.png", "brush_stars1.png"}},
        {.module = "brush34", .name = "brush34", .size = 102, .spacing = 0.03, .randomDirection = false,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.9, .totalAlpha = 1,
         .fills = {"ps34.png"}},
        {.module = "brushArrow", .name = "Arrow", .size = 84, .spacing = 1, .fills = {"brushArrow.png"}},
        {.module = "brushContour", .name = "brushContour", .size = 60, .spacing = 0.08,
         .randomDirection = false, .trackDirection = false, .alphaChange = false, .alphaValue = 1,
         .fills = {"brushEraser.png"}},
        {.module = "brushCrayon", .name = "Crayon", .size = 36, .spacing = 0.1, .randomDirection = true,
         .fills = {"ps80.png", "ps81.png", "ps82.png"}},
        {.module = "brushEraser", .name = "brushEraser", .size = 60, .spacing = 0.045,
         .randomDirection = false, .trackDirection = false, .alphaChange = false, .alphaValue = 1,
         .fills = {"brushEraser.png"}},
        {.module = "brush_3lines", .name = "3lines", .size = 250, .spacing = 0.004, .randomDirection = false,
         .trackDirection = true, .alphaChange = true, .alphaValue = 0.9, .totalAlpha = 0.9, .minimalSize = 10,
         .previewType = PreviewType::dot, .fills = {"brush_3lines.png"}},
        {.module = "brush_circles", .name = "brush_circles", .size = 250, .spacing = 0.5,
         .randomDirection = true, .trackDirection = false, .alphaChange = true, .alphaValue = 0.9,
         .totalAlpha = 0.6, .minimalSize = 100, .previewType = PreviewType::dot,
         .fills = {"brush_circles.png", "brush_circles1.png", "brush_circles2.png", "brush_circles4.png"}},
        {.module = "brush_dots", .name = "brush_dots", .size = 250, .spacing = 1, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.9, .totalAlpha = 0.9,
         .minimalSize = 100, .previewType = PreviewType::dot, .fills = {"brush_dots.png", "brush_dots1.png"}},
        {.module = "brush_hearts", .name = "brush_hearts", .size = 250, .spacing = 1,
         .randomDirection = false, .trackDirection = false, .alphaChange = true, .alphaValue = 1,
         .totalAlpha = 0.99, .minimalSize = 100, .previewType = PreviewType::dot,
         .fills = {"brush_hearts.png", "brush_hearts1.png"}},
        {.module = "brush_sand01", .name = "brush_sand01", .size = 128, .spacing = 0.08,
         .randomDirection = false, .trackDirection = true, .alphaChange = false, .alphaValue = 1,
         .totalAlpha = 1, .fills = {"sand_sprites/random_sand01.png"}, .randomFill = true,
         .randomSize = StepRange{6, 10, 0.1}},
        {.module = "brush_stars1", .name = "brush_stars1", .size = 250, .spacing = 1, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.9, .totalAlpha = 0.9,
         .minimalSize = 100, .previewType = PreviewType::dot,
         .fills = {"brush_stars.png", "brush_stars1.png"}},
        {.module = "brush_stars2", .name = "brush_stars2", .size = 200, .spacing = 1, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.9, .totalAlpha = 0.9,
         .minimalSize = 100, .previewType = PreviewType::dot,
         .fills = {"brush_stars20.png", "brush_stars21.png"}},
        {.module = "brush_test01", .name = "brush_test01", .size = 102, .spacing = 0.035,
         .randomDirection = false, .trackDirection = false, .alphaChange = false, .alphaValue = 0.9,
         .totalAlpha = 1, .fills = {"brush_test01.png"}, .randomSpread = besideTheLine},
        {.module = "brush_test02", .name = "brush_test02", .size = 102, .spacing = 0.035,
         .randomDirection = false, .trackDirection = false, .alphaChange = false, .alphaValue = 0.9,
         .totalAlpha = 1, .fills = {"brush_test01.png"}, .randomSpread = besideTheLine},
        {.module = "brush_test03", .name = "brush_test03", .size = 102, .spacing = 0.1,
         .randomDirection = false, .trackDirection = false, .alphaChange = false, .alphaValue = 0.9,
         .totalAlpha = 1, .fills = {"brush_test01.png"}, .randomSpread = besideTheLine},
        {.module = "brush_test04", .name = "brush_test04", .size = 128, .spacing = 0.225,
         .randomDirection = false, .trackDirection = true, .alphaChange = false, .alphaValue = 1,
         .totalAlpha = 1, .fills = {"sprites/brush_random_crayon02.png"}, .randomFill = true},
        {.module = "brush_test05", .name = "brush_test05", .size = 128, .spacing = 0.1,
         .randomDirection = false, .trackDirection = true, .alphaChange = false, .alphaValue = 1,
         .totalAlpha = 1, .fills = {"sprites/brush_random_crayon03.png"}, .randomFill = true},
        {.module = "brush_test06", .name = "brush_test06", .size = 64, .spacing = 0.15,
         .randomDirection = false, .trackDirection = true, .alphaChange = false, .alphaValue = 1,
         .totalAlpha = 1, .fills = {"sprites/brush_random_crayon06.png"}, .randomFill = true,
         .sizeFunction = crayonOrSpray},
        {.module = "default", .name = "default", .size = 60, .spacing = 0.1, .randomDirection = false,
         .trackDirection = false, .alphaChange = false, .alphaValue = 0.8},
        {.module = "ps1", .name = "ps1", .size = 50, .spacing = 0.5, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 1, .fills = {"ps1.png"}},
        {.module = "ps18", .name = "ps16", .size = 50, .spacing = 0.1, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.7, .fills = {"ps18.png"}},
        {.module = "ps20", .name = "ps20", .size = 50, .spacing = 0.2, .randomDirection = true,
         .trackDirection = false, .alphaChange = true, .alphaValue = 0.9, .fills = {"ps20.png"}},
        {.module = "ps25", .name = "ps25", .size = 50, .spacing = 0.2, .randomDirection = false,
         .trackDirection = true, .alphaChange = true, .alphaValue = 0.7, .fills = {"ps25.png"}},
        {.module = "ps55", .name = "ps55", .size = 50, .spacing = 0.8, .randomDirection = false,
         .trackDirection = true, .alphaChange = true, .alphaValue = 1, .fills = {"ps55.png"}},
        // clang-format on
    };
    return presets;
}

}  // namespace

// Changes the brush in place and runs inside setSize, so calling setSize from here would never
// end. Records keep the name and the size asked for: a brush of 90 is stored as brush_test06 with
// 90, and building it again from that leads here and to the same dabs of 15.
double crayonOrSpray(BaseBrush& brush, double size) {
    const bool isWide = size > widestCrayon;
    const BrushPreset& crayon = findBrushPreset("brush_test06");
    // Colour and mode survive this, as neither preset names a mode. The name and the default size
    // do not, so the next two lines must come after it.
    brush.loadPreset(isWide ? colouringSpray() : crayon);
    // Otherwise a spray would go into records as brush_test02 and come back as that plain brush.
    brush.name = crayon.name;
    // Scales count from 64 for both kinds. With the spray's own 102, setSizeScale(1) would ask for
    // 64 or 102, depending on what the brush was last.
    brush.defaultSize_ = crayon.size;
    // getDistance follows this result: a spray of 102 has dabs of 17, about 17 * 0.035 = 0.6
    // apart. Above 60 a sixth is at least 10 anyway; the lower bound starts to count if
    // widestCrayon is made smaller, as 48 / 6 = 8 would become 10.
    return isWide ? std::max(std::floor(size / 6), 10.0) : size;
}

// In the order of the rows. The span owns nothing and stays valid because the table does not
// change.
std::span<const BrushPreset> brushPresets() {
    return table();
}

const BrushPreset& findBrushPreset(std::string_view name) {
    const auto& presets = table();
    // Modules go first, since a name can be the module of another row: brush06 is named "ps1" too,
    // but a search for that finds the row with this module, whose spacing is 0.5 and not 0.1.
    auto found = std::ranges::find(presets, name, &BrushPreset::module);
    if (found == presets.end()) found = std::ranges::find(presets, name, &BrushPreset::name);
    // The result is read without a further check, so a row with this module must stay in the
    // table.
    if (found == presets.end()) found = std::ranges::find(presets, "brush_test04", &BrushPreset::module);
    return *found;
}

}  // namespace ruxi
