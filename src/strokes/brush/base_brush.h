#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/colour.h"
#include "engine/base/random.h"
#include "engine/display/canvas_texture.h"
#include "strokes/brush/brush_preset.h"

namespace ruxi {

// What records keep of a brush.
struct BrushLook {
    std::string name;  // of the preset
    double size = 0;
    Colour color{0, 0, 0, 1};
    bool operator==(const BrushLook&) const = default;
};

// What dabs look like and how they lie along a line. A plain value: copies are independent. A new
// one is a soft black pen.
class BaseBrush {
  public:
    BaseBrush() = default;
    // The brush that a record names: in erase mode for "brushEraser", else drawing.
    explicit BaseBrush(const BrushLook& look);
    BrushLook look() const { return {name, getSize(), color_}; }

    // Applies a preset; colour and mode stay, unless it names a mode.
    void loadPreset(const BrushPreset& preset);

    const Colour& color() const { return color_; }
    void setColor(const Colour& color);
    void setColor(std::string_view hex) { setColor(Colour::fromHex(hex)); }

    // The size last asked for, which records keep. A preset may draw it with
    // dabs of another size.
    double getSize() const { return sizeFunction_ ? realSize_ : size_; }
    void setSize(double size);
    void setSizeScale(double scale);  // of the preset's own size
    double dabSize() const { return size_; }
    void setSpacingScale(double scale) { spacing_ = defaultSpacing_ * scale; }
    double spacingScale() const { return spacing_ / defaultSpacing_; }
    double getDistance() const;  // between dabs

    BrushMode mode() const { return mode_; }
    void setMode(BrushMode mode);
    bool isEraserMode() const { return mode_ == BrushMode::erase; }

    bool sizeChangeBySpeed() const { return sizeChange_.has_value(); }
    void setSizeChangeConfigScale(double scale);
    void setSizeChangeConfigScaleBySize(double size) { setSizeChangeConfigScale(size / defaultSize_); }
    // The size scale that fits a finger which moved this far.
    double getSizeChangeValue(double way) const;
    double thinnest() const;  // the size scale a stroke starts with

    // An empty batch of dabs in this brush's look.
    StampBatch newStamps(Random& random) const;
    // The colour of the next dab, or of all of them.
    Colour dabColour() const;

    std::string name = "default";
    PreviewType previewType = PreviewType::line;
    double minimalSize = 1;
    bool randomDirection = false;
    bool trackDirection = false;  // wins over a random one
    bool alphaChange = false;     // the opacity of each dab is alphaValue
    double alphaValue = 1;
    double totalAlpha = 1;  // of a whole stroke, on canvases that paint it apart first
    bool colorChange = false;
    double hardness = 1;
    std::optional<StepRange> randomSize;
    std::optional<RandomSpread> randomSpread;
    std::vector<BaseBrush> dual;

  private:
    friend double crayonOrSpray(BaseBrush& brush, double size);

    Colour color_{0, 0, 0, 1};
    double size_ = 30, realSize_ = 30, defaultSize_ = 30;
    double spacing_ = 0.02, defaultSpacing_ = 0.02;
    BrushMode mode_ = BrushMode::draw;
    std::vector<Ref<Sheet>> fills_;
    std::optional<SizeChange> sizeChange_;
    double (*sizeFunction_)(BaseBrush&, double) = nullptr;
};

}  // namespace ruxi
