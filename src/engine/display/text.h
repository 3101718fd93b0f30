#pragma once

#include <string>

#include "engine/display/group.h"
#include "engine/draw/fill.h"

namespace ruxi {

enum class Font { system, systemBold, rounded, digits };
enum class TextAlign { left, centre, right };

struct TextOptions {
    std::string text;
    double x = 0, y = 0;
    double size = 32;
    Font font = Font::system;
    Colour colour;
    double width = 0;  // to wrap at; 0: only at line ends
    TextAlign align = TextAlign::centre;
};

// A text in any script, with emoji in their own colours. Width and height are
// right at once after every change; the anchor keeps its place.
class Text : public DisplayObject {
  public:
    using Options = TextOptions;
    explicit Text(TextOptions options);

    const std::string& text() const { return options_.text; }
    void setText(std::string text);
    void setFillColor(double r, double g, double b, double a = 1) { setFillColor({r, g, b, a}); }
    void setFillColor(const Colour& colour);
    double size() const { return options_.size; }
    void setFontSize(double size);

    double width() const override { return width_; }
    double height() const override { return height_; }
    void setSize(double, double) override {}
    const char* kind() const override { return "text"; }

  protected:
    void draw(Painter& painter) override;

  private:
    void measure();
    void prepare(double scale);

    // The text as a picture.
    struct Drawn {
        Ref<Texture> texture;   // nothing: to be drawn anew
        Bounds area;            // from the text's top left
        double scale = 0;       // pixels a unit
        bool hasEmoji = false;  // then the colour is in the picture
        double shownScale = 0;  // at which it was last shown, and when
        double shownTime = 0;
    };

    TextOptions options_;
    double width_ = 0, height_ = 0;
    std::optional<Drawn> drawn_;
};

// Throws when one of the program's fonts is not installed, naming it and its package.
void checkFonts();

}  // namespace ruxi
