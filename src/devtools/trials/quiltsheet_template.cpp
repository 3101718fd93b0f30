/*
 * Builds the text of a property list that describes one sheet with one sprite, both the size of
 * the whole image. captureSheetDocument nests the sprite in the sheet and the sheet in the
 * document, and returns the text without writing a file. The helpers before it turn numbers into
 * the "{a, b}" strings that the format uses and fill in the parts that hardly vary.
 */
#include "devtools/trials/quiltsheet_template.h"

#include <bit>
#include <cstdio>

#include "engine/files/property_list.h"

namespace ruxi::devtools {

namespace {

// A size of 600 by 400 becomes "{600, 400}". The parameters are unsigned, so callers must not pass
// a negative number, which would wrap to a huge one.
std::string sizeText(unsigned width, unsigned height) {
    return "{" + std::to_string(width) + ", " + std::to_string(height) + "}";
}

// Both axes get the same factor, with fourteen decimals: 0.5 gives "{0.50000000000000,
// 0.50000000000000}". snprintf cuts the text rather than write past the buffer.
std::string scaleText(double scale) {
    char text[80];
    std::snprintf(text, sizeof(text), "{%.14f, %.14f}", scale, scale);
    return text;
}

// Rounds up to a power of two, and to 2 at the least: 1 gives 2, 600 gives 1024, and 1024 stays.
// Zero and negative sides give 0 before the cast can wrap them. Even the largest int rounds to a
// value that still fits in unsigned, as bit_ceil requires.
unsigned powerOfTwo(int side) {
    return side > 0 ? std::bit_ceil(std::max(2u, static_cast<unsigned>(side))) : 0;
}

// The editor wants every key, although the program reads few of them.

Json noBody() {
    return {{"AngularDamping", 0.0},
            {"AngularVelocity", 0.0},
            {"CanSleep", true},
            {"FixedRot", false},
            {"GravityScale", 1.0},
            {"HandledBySH", true},
            {"IsBullet", false},
            {"LinearDamping", 0.0},
            {"LinearVelocity", "{0, 0}"},
            {"SH_ComplexShapes", Json::array()},
            {"Type", 3}};
}

// Only "Scale" carries the factor; the frames and sizes stay in the pixels of the image. The HD
// entries repeat the plain ones, so both name the same picture and the same frame.
Json textureProperties(const std::string& name, const std::string& image, const std::string& size,
                       double scale) {
    // A size of "{600, 400}" makes the frame "{{0, 0}, {600, 400}}": it starts in the corner and
    // leaves nothing out.
    const std::string frame = "{{0, 0}, " + size + "}";
    return {{"Angle", 0},
            {"Border", 0},
            {"CanBeTrimmed", true},
            {"Color", "{{1, 1}, {1, 1}}"},
            {"ConvertedFromOldFormat", false},
            {"CustomClassName", ""},
            {"FlipX", false},
            {"FlipY", false},
            {"Frame", frame},
            {"Frame-HD", frame},
            {"Image", image},
            {"Image-HD", image},
            {"IsCropped", false},
            {"IsDrawable", true},
            {"IsRotated", false},
            {"IsTrimmed", false},
            {"Name", name},
            {"Opacity", 1.0},
            {"OriginalImage", ""},
            {"OriginalImage_RelativePath", "../../../../../../res/images/captures/" + name + ".png/"},
            {"OriginalRect", frame},
            {"OriginalSize", size},
            {"Position", "{0, 0}"},
            {"Scale", scaleText(scale)},
            {"SpriteSize", size},
            {"SpriteWasBreaked", false},
            {"Tag", 0},
            {"TextureOffset", "{0, 0}"},
            {"UsesBatchRendering", true},
            {"ZOrder", 0}};
}

// The two suffixes also stand in the sheet, as "2HDSuffix" and "HDSuffix", so a change here needs
// the same change there.
Json saveSettings(const std::string& name) {
    return {{"Dither", false},      {"DocumentName", name},    {"HD2XSuffix", "-ipadhd"},
            {"HDSuffix", "-hd"},    {"ImageFormatId", 0},      {"Npot", true},
            {"PvrFormat", 0},       {"PvrRemoveParent", true}, {"ResamplingAlgorithm", 0},
            {"ResizingOptions", 0}, {"SaveStyle", 0}};
}

}  // namespace

std::string captureSheetDocument(const std::string& levelName, const std::string& imageName, double fit,
                                 int width, int height) {
    const std::string size = sizeText(width, height);
    // The scale is the inverse of fit: a level shrunk by 0.5 gets a sprite scaled by 2. Therefore
    // fit must not be zero.
    const Json sprite = {{"DocumentSecurityImageBookmark", nullptr},
                         {"IsSHSprite", true},
                         {"PhysicProperties", noBody()},
                         {"SHSheetName", levelName},
                         {"SHSpriteName", levelName},
                         {"SheetImage", imageName},
                         {"SheetImage-HD", imageName},
                         {"TextureProperties", textureProperties(levelName, imageName, size, 1 / fit)}};
    // "NpotSize" keeps the true size and "Size" the rounded one: an image of 600 by 400 gives
    // "{600, 400}" and "{1024, 512}". The sprite is filed under the level's name, which is also
    // its own name and the sheet's.
    const Json sheet = {{"2HDSuffix", "-ipadhd"},
                        {"AllowRotation", false},
                        {"Crop", false},
                        {"DropSprites", false},
                        {"HDSuffix", "-hd"},
                        {"IsRendable", true},
                        {"MaxSheetSize", 4096},
                        {"NpotSize", size},
                        {"Padding", 0},
                        {"PixelFormat", 0},
                        {"SheetImage", imageName},
                        {"SheetImage-HD", imageName},
                        {"SheetName", levelName},
                        {"SheetSceneImageName", ""},
                        {"Sheet_Sprites_Info", {{levelName, sprite}}},
                        {"Size", sizeText(powerOfTwo(width), powerOfTwo(height))},
                        {"Trim", false},
                        {"ZOrder", 0}};
    return writePropertyList({{"Author", "Temis Arkenor"},
                              {"CreatedWith", "Quiltsheet"},
                              {"SHEETS_INFO", Json::array({sheet})},
                              {"SH_ANIMATIONS_LIST", Json::array()},
                              {"SaveSettings", saveSettings(levelName)},
                              {"SceneFolderSandboxBookmark", nullptr},
                              {"Version", "1.8.307"}});
}

}  // namespace ruxi::devtools
