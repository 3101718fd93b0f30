#pragma once

#include <memory>
#include <string>

#include "engine/base/geometry.h"
#include "engine/display/text.h"

typedef struct _PangoLayout PangoLayout;

namespace ruxi {

// A text as pixels, premultiplied RGBA.
struct TextPixels {
    int width = 0, height = 0;
    std::string rgba;
    Bounds area;            // what they cover, in units from the text's top left
    bool hasEmoji = false;  // some of it keeps its own colours
};

// A text shaped and broken into lines, measured in units whatever the screen.
class TextLayout {
  public:
    explicit TextLayout(const TextOptions& options);

    double width() const { return width_; }
    double height() const { return height_; }
    // Draws it with so many pixels a unit, all but emoji in the colour.
    TextPixels draw(double scale, const Colour& colour) const;

  private:
    struct Release {
        void operator()(PangoLayout* layout) const;
    };
    std::unique_ptr<PangoLayout, Release> layout_;
    double width_ = 0, height_ = 0;
    Bounds ink_;  // what is painted may reach beyond the lines
};

}  // namespace ruxi
