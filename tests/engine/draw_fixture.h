/*
 * Lets a test paint something and read the result as numbers. painted records the calls of a
 * function in a DrawList and then renders that list; pixelAt picks a pixel from it and
 * expectColour compares the colour. greyTexture and rect make the usual inputs.
 */
#pragma once

#include <gtest/gtest.h>

#include <functional>

#include "engine/display/canvas_texture.h"
#include "engine/display/capture.h"
#include "engine/display/shape.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/painter.h"

namespace ruxi {

inline Colour pixelAt(const Pixels& pixels, int x, int y) {
    // Rows follow one another with four bytes a pixel: at a width of 20, (3, 2) starts at byte
    // 172. at() throws past the end, but an x beyond the width lands in a later row.
    const unsigned char* rgba = &pixels.rgba.at((static_cast<std::size_t>(y) * pixels.width + x) * 4);
    return {rgba[0] / 255.0, rgba[1] / 255.0, rgba[2] / 255.0, rgba[3] / 255.0};
}

// Equal but for rounding to 8 bits, twice.
inline void expectColour(const Colour& colour, const Colour& expected, double tolerance = 0.012) {
    EXPECT_NEAR(colour.r, expected.r, tolerance);
    EXPECT_NEAR(colour.g, expected.g, tolerance);
    EXPECT_NEAR(colour.b, expected.b, tolerance);
    EXPECT_NEAR(colour.a, expected.a, tolerance);
}

inline Pixels painted(int width, int height, const std::function<void(Painter&)>& paint) {
    DrawList list;
    Painter painter(list, {});
    paint(painter);
    return renderPixels(list, width, height);
}

inline Ref<Texture> greyTexture(int width, int height, const std::function<double(int x, int y)>& grey) {
    std::string rgba;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // Adding 0.5 rounds to the nearest byte: 0.25 gives 64.
            rgba.append(3, static_cast<char>(grey(x, y) * 255 + 0.5));
            rgba += '\xff';
        }
    }
    return textureFromPixels(width, height, rgba);
}

inline Ref<Rect> rect(double x, double y, double width, double height, const Colour& colour) {
    Ref<Rect> made(new Rect(x, y, width, height));
    made->tint = colour;
    return made;
}

}  // namespace ruxi
