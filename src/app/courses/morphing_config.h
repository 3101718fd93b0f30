#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "strokes/brush/base_brush.h"
#include "strokes/drawing/course_config.h"

// What the morphing pages and the painted parts of a character are set to.
namespace ruxi::morphing {

// --- Parts

// For a part that has no setting of its own, nor one from its role.
struct ComponentDefaults {
    double min = 0, max = 1;
    double allowance = 3;  // how far a cut may stray from the outline
    double allowanceMax = 60;
    std::string material = "texture12";
    double scale = 1;
};
// A morphing page that is given an allowance writes it here.
inline ComponentDefaults componentDefaults;

enum class CutMode { Follow, Restrict, Free };
CutMode getCutMode(std::optional<double> allowance = {});

// A thin grey pen for the line along which a part is cut.
BaseBrush getContourBrush();

// --- Textures

inline constexpr std::string_view texturesBaseDir = "assets/images/textures/";
inline constexpr double textureWidth = 1024, textureHeight = 1024;

// "assets/images/textures/large/img_300.jpg" for "large/img_300".
std::string getTexturePath(std::string_view name);
// For names from data: that path, or the same with ".png", if the program has such a picture.
std::optional<std::string> findTexture(std::string_view name);

// --- Palettes

inline constexpr auto brushes = std::to_array<course::BrushButton>({{"brush0.png", "brush34"},
                                                                    {"brush1.png", "brush01"},
                                                                    {"brush2.png", "default"},
                                                                    {"brush3.png", "brush09"},
                                                                    {"brush4.png", "brush12"},
                                                                    {"brush5.png", "brush13"},
                                                                    {"brush5.png", "brush_3lines"}});

// The first swatch is the eraser; all others share one picture.
inline constexpr auto colors = std::to_array<std::string_view>(
    {"#ffffff", "#c53040", "#e5182e", "#f94e16", "#ff8920", "#fda520", "#ffdd28", "#fdef02", "#cbe764",
     "#76c50a", "#707e28", "#16a34c", "#1e9946", "#007040", "#8ff1ff", "#1c85d9", "#0060af", "#6454b7",
     "#9f3eaf", "#8b1c42", "#8b1c42", "#54080a", "#32080a", "#ffc38f", "#ffffff", "#bdb7b3"});
inline constexpr int eraserSwatch = 0, selectedSwatch = 3;
inline constexpr std::string_view swatchImage = "pen1.png";

// Patterned papers, in "large/" and "thumbnail/".
inline constexpr auto fillColors = std::to_array<std::string_view>(
    {"img_90",   "img_100",   "img_102",   "img_104",   "img_105",   "img_110",   "img_115",   "img_210",
     "img_300",  "img_305",   "img_310",   "img_320",   "img_350",   "img_400",   "img_410",   "img_500",
     "img_510",  "img_600",   "img_610",   "img_700",   "img_730",   "img_740",   "img_750",   "img_800",
     "img_1000", "img_1060",  "img_1100",  "img_1200",  "img_1250",  "img_1260",  "img_1400",  "img_1500",
     "img_1550", "img_1600",  "img_1650",  "img_1700",  "img_1705",  "img_1710",  "img_1715",  "img_1716",
     "img_1720", "img_1750",  "img_1800",  "img_1900",  "img_2200",  "img_2300",  "img_2350",  "img_2400",
     "img_2500", "img_2510",  "img_2620",  "img_2630",  "img_2650",  "img_2660",  "img_2700",  "img_2900",
     "img_3100", "img_3200",  "img_3300",  "img_3360",  "img_3400",  "img_3500",  "img_3540",  "img_3600",
     "img_3700", "img_13800", "img_13900", "img_14000", "img_14100", "img_14200", "img_14300", "img_14400"});
inline constexpr int selectedFill = 8;
// The first texture is too pale for the white selection marker.
inline constexpr std::string_view firstFillMarkerColor = "#9a9595";

inline constexpr auto wheels = std::to_array<std::string_view>(
    {"01.png",  "02.png",  "03.png",  "04.png",  "05.png",  "06.png",  "07.png",  "030.png",
     "031.png", "032.png", "033.png", "034.png", "035.png", "036.png", "037.png", "038.png",
     "039.png", "040.png", "041.png", "042.png", "043.png", "044.png", "045.png", "046.png",
     "047.png", "048.png", "020.png", "021.png", "022.png", "023.png", "024.png", "025.png",
     "026.png", "027.png", "028.png", "029.png", "050.png", "051.png"});

// The first is the default.
inline constexpr auto blendMode = std::to_array<std::string_view>(
    {"normal", "add", "multiply", "screen", "clear", "src", "dst", "srcOver", "dstOver", "srcIn", "dstIn",
     "srcOut", "dstOut", "srcAtop", "dstAtop", "xor"});

}  // namespace ruxi::morphing
