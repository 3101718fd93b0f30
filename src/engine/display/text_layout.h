#pragma once

#include <memory>
#include <string>
#include <vector>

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

// Some bytes of a text.
struct TextRange {
    std::size_t start = 0, end = 0;

    bool contains(std::size_t position) const { return position >= start && position < end; }
};

struct TextLine {
    int number = 0;
    std::size_t start = 0, end = 0;  // bytes of the text
    Bounds box;
};

// Broken bytes from outside become signs for "unreadable".
std::string validText(const std::string& text);

// A text shaped and broken into lines, measured in units whatever the screen.
class TextLayout {
  public:
    explicit TextLayout(const TextOptions& options, const std::vector<TextRange>& bold = {});

    double width() const { return width_; }
    double height() const { return height_; }
    // Draws it with so many pixels a unit, all but emoji in the colour.
    TextPixels draw(double scale, const Colour& colour) const;

    // For editing and links. Positions are bytes of the text, places units from its top left.
    std::vector<TextLine> lines() const;
    std::size_t positionAt(Vec2 place) const;
    Bounds caretAt(std::size_t position) const;  // without a width
    // The position one whole character before (-1) or after (1) another.
    std::size_t neighbour(std::size_t position, int direction) const;
    // What a range covers of one line: several boxes where the direction of writing changes.
    std::vector<Bounds> boxesOf(const TextLine& line, TextRange range) const;

  private:
    struct Release {
        void operator()(PangoLayout* layout) const;
    };
    std::unique_ptr<PangoLayout, Release> layout_;
    double width_ = 0, height_ = 0;
    Bounds ink_;  // what is painted may reach beyond the lines
};

}  // namespace ruxi
