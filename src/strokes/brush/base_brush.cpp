/*
 * Turns a named preset into a brush that a stroke can ask for the distance between dabs, their
 * look and their colour. Loading comes first, since it sets the limits, the default size and the
 * size function that later calls read; setting a size may then load another preset from within.
 * The frames of tip pictures and the place in the rainbow are shared by all brushes.
 */
#include "strokes/brush/base_brush.h"

#include <algorithm>
#include <map>

#include "engine/files/file.h"
#include "lib/graphics/pictures.h"

namespace ruxi {

namespace {

constexpr std::string_view tipFolder = "assets/images/brushes/";

// Nothing where the program has no such picture: the brush is a soft disc then.
// Frames are read and kept once, since brushes are made for every stroke.
Ref<Sheet> tip(std::string_view fill, bool hasFrames) {
    struct Tip {
        Sheet::Frames frames;
        double width, height;
    };
    static const Tip whole{std::make_shared<const std::vector<Frame>>(1, Frame{0, 0, 1, 1}), 1, 1};
    static std::map<std::string, Tip, std::less<>> known;
    const std::string path = std::string(tipFolder).append(fill);
    auto found = known.find(path);
    // The first call for a path settles its frames, whatever hasFrames a later one brings. A
    // missing picture is not remembered and is looked for again.
    if (found == known.end()) {
        if (!fileExists(path, Folder::resource)) return nullptr;
        const std::optional<SheetFile> file = hasFrames ? readSheetFile(path) : std::nullopt;
        found = known.emplace(path, whole).first;
        if (file && !file->frames.empty())
            found->second = {std::make_shared<const std::vector<Frame>>(file->frames), file->width,
                             file->height};
    }
    const auto& [frames, width, height] = found->second;
    return new Sheet(loadTexture(path), frames, width, height);
}

// Six ramps of 43 colours from red through the rainbow and back.
Colour rainbowColour(int index) {
    constexpr int steps = 43;
    // Index 50 lies 7 steps into ramp 1: falling is (252 - 42) / 255 = 0.82, which gives {0.82, 1,
    // 0}.
    const double rising = index % steps * 6 / 255.0, falling = (252 - index % steps * 6) / 255.0;
    switch (index / steps) {
        case 0:
            return {1, rising, 0};
        case 1:
            return {falling, 1, 0};
        case 2:
            return {0, 1, rising};
        case 3:
            return {0, falling, 1};
        case 4:
            return {rising, 0, 1};
        default:
            return {1, 0, falling};
    }
}

Colour nextRainbowColour() {
    constexpr int colours = 258;
    static int next = 0;  // all brushes take turns through one rainbow
    const Colour colour = rainbowColour(next);
    next = (next + 1) % colours;
    return colour;
}

template <class T>
void take(T& field, const std::optional<T>& value) {
    if (value) field = *value;
}

}  // namespace

BaseBrush::BaseBrush(const BrushLook& look) {
    // The order matters: setSize needs the preset's least size and size function, the scale is a
    // share of its default size, and colour and mode must reach the parts made here. The mode
    // comes last, over any that the preset names.
    loadPreset(findBrushPreset(look.name));
    setSize(look.size);
    setSizeChangeConfigScaleBySize(look.size);
    setColor(look.color);
    setMode(name == "brushEraser" ? BrushMode::erase : BrushMode::draw);
}

void BaseBrush::loadPreset(const BrushPreset& preset) {
    dual.clear();
    for (const BrushPreset& each : preset.dual) dual.emplace_back().loadPreset(each);
    // A preset with parts leaves this brush's own name, size and tips alone.
    if (!dual.empty()) return;

    name = preset.name;
    size_ = defaultSize_ = preset.size;
    spacing_ = defaultSpacing_ = preset.spacing;
    take(randomDirection, preset.randomDirection);
    take(trackDirection, preset.trackDirection);
    take(alphaChange, preset.alphaChange);
    take(alphaValue, preset.alphaValue);
    take(totalAlpha, preset.totalAlpha);
    take(mode_, preset.mode);
    minimalSize = preset.minimalSize;
    previewType = preset.previewType;
    hardness = preset.hardness;
    randomSize = preset.randomSize;
    randomSpread = preset.randomSpread;
    colorChange = preset.colorChange;
    sizeChange_ = preset.sizeChange;
    // A preset without a size function clears the old one, so crayonOrSpray has to load presets
    // that carry it.
    sizeFunction_ = preset.sizeFunction;
    fills_.clear();
    for (const std::string_view fill : preset.fills)
        if (const Ref<Sheet> sheet = tip(fill, preset.randomFill)) fills_.push_back(sheet);
}

void BaseBrush::setColor(const Colour& color) {
    color_ = color;
    for (BaseBrush& brush : dual) brush.setColor(color);
}

void BaseBrush::setMode(BrushMode mode) {
    mode_ = mode;
    for (BaseBrush& brush : dual) brush.setMode(mode);
}

void BaseBrush::setSize(double size) {
    realSize_ = std::max(minimalSize, size);
    // The function may reload this brush while it runs; its result is stored afterwards, over the
    // size which that preset brought.
    size_ = sizeFunction_ ? sizeFunction_(*this, realSize_) : realSize_;
}

void BaseBrush::setSizeScale(double scale) {
    for (BaseBrush& brush : dual) brush.setSizeScale(scale);
    if (dual.empty()) setSize(defaultSize_ * scale);
}

double BaseBrush::getDistance() const {
    constexpr double least = 0.05;  // or a stroke would never end
    return std::max(size_ * spacing_, least);
}

void BaseBrush::setSizeChangeConfigScale(double scale) {
    if (sizeChange_) sizeChange_->scale = scale;
}

double BaseBrush::getSizeChangeValue(double way) const {
    if (!sizeChange_) return 1;
    // With delta 10, low 0.5, high 1.5 and scale 2, a way of 20 gives 2, is held to 1.5 and ends
    // as 3.
    return std::clamp(way / sizeChange_->delta, sizeChange_->low, sizeChange_->high) * sizeChange_->scale;
}

double BaseBrush::thinnest() const {
    return sizeChange_ ? sizeChange_->low * sizeChange_->scale : 1;
}

StampBatch BaseBrush::newStamps(Random& random) const {
    StampBatch batch;
    if (fills_.empty()) {
        Effect disc("filter.custom.circle");
        // Even a fully hard disc is a little soft, less so as it grows: 3 / 60 = 0.05. A hardness
        // of 0.4 gives 0.6 at any size.
        disc.set("softness", hardness < 1 ? 1 - hardness : 3 / size_);
        batch.effect = std::make_shared<const Effect>(disc);
    } else {
        batch.sheet = fills_.size() == 1 ? fills_[0] : random.pick(fills_);
    }
    // In the order of BrushMode, whose value is the index: a new mode needs its entry here.
    constexpr BlendMode blends[] = {BlendMode::normal, BlendMode::erase, BlendMode::add, BlendMode::multiply,
                                    BlendMode::screen};
    batch.blendMode = blends[static_cast<int>(mode_)];
    return batch;
}

// Though const, it moves the shared rainbow on by one at each call when colorChange is set.
Colour BaseBrush::dabColour() const {
    Colour colour = colorChange ? nextRainbowColour() : color_;
    if (alphaChange) colour.a *= alphaValue;
    return colour;
}

}  // namespace ruxi
