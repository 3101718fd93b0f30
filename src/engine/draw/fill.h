#pragma once

#include <utility>

#include "engine/base/colour.h"
#include "engine/draw/effect.h"
#include "engine/draw/sheet.h"

namespace ruxi {

// How a colour meets what lies below it.
enum class BlendMode { normal, add, multiply, screen, srcAtop, erase };

// What covers a shape: a colour, a picture, or two pictures joined by an
// effect. It can be replaced at any time; the object's tint multiplies it.
struct Fill {
    Colour colour;  // multiplies the picture; alone where there is none
    Picture picture;
    Picture second;  // for effects that join two
    double x = 0;    // shift, as a share of the object's size
    double y = 0;
    double scaleX = 1;    // share of the object that one copy of the picture covers;
    double scaleY = 1;    // a repeating texture fills the rest
    double rotation = 0;  // degrees, about the centre
    Effect effect;
    BlendMode blendMode = BlendMode::normal;

    Fill() = default;
    Fill(Colour colour) : colour(colour) {}
    Fill(Picture picture) : picture(std::move(picture)) {}
    static Fill none() { return Fill(Colour{0, 0, 0, 0}); }
    // Two pictures and the effect that joins them.
    static Fill composite(Picture first, Picture second, Effect effect = "composite.multiply");
};

}  // namespace ruxi
