/*
 * Checks withPalette on generated pictures of 200 by 200 pixels: one with few hues and a grainy
 * alpha must come back nearly the same, while one of random hues and a text that is no PNG must
 * give nothing. Both tests seed their own Random with 1, so the pictures don't differ between
 * runs.
 */
#include "palette.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "engine/display/capture.h"

namespace ruxi::pack {
namespace {

using Rgba = std::array<int, 4>;

Pixels pictureOf(const std::function<Rgba()>& pixel) {
    Pixels picture{200, 200};
    for (int i = 0; i < 200 * 200; ++i)
        for (const int channel : pixel()) picture.rgba.push_back(channel);
    return picture;
}

TEST(PaletteTest, CrayonGrainShrinksAndKeepsItsLookAndItsOutline) {
    Random chance(1);
    const Pixels grain = pictureOf([&] {
        // Clamping turns 51 of the 351 possible draws into 0 and 46 into 255, so fully clear and
        // fully opaque pixels occur among the others.
        return Rgba{200 + chance.whole(0, 2), 80, 40, std::clamp(chance.whole(-50, 300), 0, 255)};
    });
    const std::optional<std::string> packed = withPalette(*encodePng(grain));
    ASSERT_TRUE(packed);
    const Pixels shown = decodePicture(*packed).value();
    ASSERT_EQ(shown.rgba.size(), grain.rgba.size());
    for (std::size_t i = 0; i < grain.rgba.size(); i += 4) {
        const int alpha = grain.rgba[i + 3];
        // Alpha 0 and 255 must survive exactly, while 128 may come back as 122 to 134.
        ASSERT_NEAR(shown.rgba[i + 3], alpha, alpha == 0 || alpha == 255 ? 0 : 6);
        if (alpha > 0) {
            ASSERT_NEAR(shown.rgba[i], grain.rgba[i], 6);
        }
    }
}

TEST(PaletteTest, WhatHasTooManyHuesOrIsNoPictureIsLeftAlone) {
    Random chance(1);
    const auto anyHue = [&] {
        return Rgba{chance.whole(0, 255), chance.whole(0, 255), chance.whole(0, 255), 255};
    };
    EXPECT_FALSE(withPalette(*encodePng(pictureOf(anyHue))));
    EXPECT_FALSE(withPalette("rubbish"));
}

}  // namespace
}  // namespace ruxi::pack
