/*
 * Checks what the painter puts on the screen, pixel by pixel, against colours worked out by hand
 * or by a formula: blending, clips, masks, sheets and effects. Most of the drawing tests fill a
 * list through painted and read single pixels; the blending test goes through a canvas instead,
 * because it also needs the resulting alpha. One test compares the lists themselves, without
 * rendering them. The picture tests at the end feed the decoder files that are cut short or blown
 * up, which it must refuse by returning nothing.
 */
#include <cstdio>
#include <cstdlib>
// After <cstdio>, which it needs and does not include.
#include <jpeglib.h>

#include "engine/draw/effect_table.h"
#include "engine/draw_fixture.h"
#include "engine/time/clock.h"

namespace ruxi {
namespace {

TEST(Drawing, blendsPremultipliedColours) {
    struct Case {
        const char* name;
        BlendMode mode;
        Colour below, result;
    };
    // Over each lies (1, 0.5, 0) with a tint of alpha 0.5 on an object of alpha
    // 0.8: premultiplied (0.4, 0.2, 0, 0.4).
    const Colour solid{0.2, 0.4, 0.8, 1}, half{0.2, 0.4, 0.8, 0.5}, nothing{0, 0, 0, 0};
    // Results are given with alpha divided out again. Normal red is 0.4 + 0.2 * (1 - 0.4) = 0.52;
    // multiplied green is 0.4 * 0.2 + 0.4 * 0.6 = 0.32; screened green is 0.2 + 0.4 * 0.8 = 0.52.
    // For srcAtop over half, red is (0.4 * 0.5 + 0.1 * 0.6) / 0.5 = 0.52, and the alpha below
    // stays. Erasing scales colour and alpha alike by 0.6, so only alpha seems to change.
    const Case cases[] = {
        {"normal", BlendMode::normal, solid, {0.52, 0.44, 0.48, 1}},
        {"normal over nothing", BlendMode::normal, nothing, {1, 0.5, 0, 0.4}},
        {"add", BlendMode::add, solid, {0.6, 0.6, 0.8, 1}},
        {"multiply", BlendMode::multiply, solid, {0.2, 0.32, 0.48, 1}},
        {"screen", BlendMode::screen, solid, {0.52, 0.52, 0.8, 1}},
        {"srcAtop", BlendMode::srcAtop, half, {0.52, 0.44, 0.48, 0.5}},
        {"srcAtop of nothing", BlendMode::srcAtop, nothing, nothing},
        {"erase", BlendMode::erase, solid, {0.2, 0.4, 0.8, 0.6}},
    };
    for (const Case& example : cases) {
        SCOPED_TRACE(example.name);
        CanvasTexture* canvas = new CanvasTexture(4, 4);
        // holder owns the canvas; the plain pointer is for the calls below.
        const Ref<CanvasTexture> holder(canvas);
        canvas->draw(rect(0, 0, 4, 4, example.below));
        const Ref<Rect> above = rect(0, 0, 4, 4, {1, 0.5, 0, 0.5});
        above->alpha = 0.8;
        above->fill.blendMode = example.mode;
        canvas->draw(above);
        canvas->invalidate();
        expectColour(pixelAt(*capturePixels(*canvas), 2, 2), example.result);
    }
}

// Paints a square far larger than both clips, once as a box and once as two triangles, so that
// only the clips decide which pixels are white. The expected region is worked out apart from the
// painter, by taking each pixel back into the coordinates of either clip.
TEST(Drawing, turnedClipsCutTheSameRegionOutOfBoxesAndTriangles) {
    // The negative scale mirrors the inner clip, so its corners run the other way round.
    const Transform outer = Transform::place(50, 50, 30, 1, 1), inner = Transform::place(4, 0, 40, -1.2, 0.8);
    const Bounds outerBox{-30, -20, 30, 20}, innerBox{-25, -25, 25, 10};
    const auto paint = [&](bool asTriangles) {
        return painted(100, 100, [&](Painter& painter) {
            painter.push(outer, 1);
            painter.pushClip(outerBox);
            painter.push(inner, 1);
            painter.pushClip(innerBox);
            const PaintPoint points[] = {{-90, -90}, {90, -90}, {90, 90}, {-90, 90}};
            const std::uint32_t corners[] = {0, 1, 2, 0, 2, 3};
            if (asTriangles)
                painter.triangles(Fill(), {}, points, corners);
            else
                painter.box(Fill(), {}, {-90, -90, 90, 90});
            painter.popClip();
            painter.pop();
            painter.popClip();
            // Only the outer transform is still in force here. The box lies at y 43 to 47, beyond
            // the outer clip's edge at 20, so it shows only if both clips are really gone.
            painter.box(Fill(), {}, {-2, 43, 2, 47});  // clips end
            painter.pop();
        });
    };
    const Pixels boxes = paint(false), triangles = paint(true);
    const auto room = [](const Bounds& box, Vec2 point) {  // to the nearest edge, below 0 outside
        return std::min({point.x - box.xMin, box.xMax - point.x, point.y - box.yMin, box.yMax - point.y});
    };
    int inside = 0;
    for (int y = 0; y < 100; ++y) {
        for (int x = 0; x < 100; ++x) {
            const Vec2 place = outer.inverse().apply(Vec2{x + 0.5, y + 0.5});
            // The distance to the nearest edge of either clip: it is above 0 only for a point
            // inside both.
            const double least =
                std::min(room(outerBox, place), room(innerBox, inner.inverse().apply(place)));
            // Pixels close to an edge may be partly covered and have no exact value. Those with y
            // above 40 are left out because of the extra box, which is checked on its own at the
            // end.
            if (std::abs(least) < 1 || place.y > 40) continue;
            const double expected = least > 0;
            inside += least > 0;
            ASSERT_EQ(pixelAt(boxes, x, y).r, expected) << x << ", " << y;
            ASSERT_EQ(pixelAt(triangles, x, y).r, expected) << x << ", " << y;
        }
    }
    // Keeps the loop from passing with hardly a pixel inside the clips.
    EXPECT_GT(inside, 500);
    const Vec2 after = outer.apply(Vec2{0, 45});
    EXPECT_EQ(pixelAt(boxes, static_cast<int>(after.x), static_cast<int>(after.y)).r, 1);
}

TEST(Drawing, clipsThatOnlyTouchHideAll) {
    const Pixels pixels = painted(20, 20, [](Painter& painter) {
        painter.pushClip({0, 0, 10, 10});
        // The two clips share just the corner (10, 10). Their empty intersection must hide
        // everything and not count as having no clip; the places read lie in either clip and on
        // both sides of the corner.
        painter.pushClip({10, 10, 20, 20});
        painter.box(Fill(), {}, {0, 0, 20, 20});
        painter.popClip();
        painter.popClip();
    });
    for (const int place : {2, 9, 10, 15}) EXPECT_EQ(pixelAt(pixels, place, place).r, 0) << place;
}

TEST(Drawing, masksFadeHideOutsideAndNest) {
    // Both masks lie around the origin of the transform pushed below. Pixel (40, 20) is (-5, -5)
    // there, (60, 20) is (5, -5) and (40, 40) is (-5, 5). (20, 20) is (-15, -5), beyond the 10
    // units that left reaches to each side.
    const Mask left{greyTexture(20, 20, [](int x, int) { return x < 10 ? 1 : 0.5; }), 20, 20};
    const Mask upper{greyTexture(20, 20, [](int, int y) { return y < 10 ? 1 : 0; }), 20, 20, 0, 0, 2, 1};
    const Pixels pixels = painted(100, 60, [&](Painter& painter) {
        painter.box(Fill(Colour{0, 0, 1}), {}, {0, 0, 100, 60});
        // The alpha of 0.5 multiplies with the masks: under the grey half of left, red covers 0.5
        // * 0.5 = 0.25 and blue keeps 0.75.
        painter.push(Transform::place(50, 30, 0, 2, 2), 0.5);
        painter.pushMask(upper);
        painter.pushMask(left);
        painter.box(Fill(Colour{1, 0, 0}), {}, {-100, -100, 100, 100});
        painter.popMask();
        painter.popMask();
        painter.pop();
    });
    expectColour(pixelAt(pixels, 40, 20), {0.5, 0, 0.5, 1});    // white in both
    expectColour(pixelAt(pixels, 60, 20), {0.25, 0, 0.75, 1});  // grey in one
    expectColour(pixelAt(pixels, 40, 40), {0, 0, 1, 1});        // black in one
    expectColour(pixelAt(pixels, 20, 20), {0, 0, 1, 1});        // outside the smaller one
}

TEST(Drawing, framesOfASheetNeverBleed) {
    // A white frame among black ones, at any size and between pixels.
    const Ref<Texture> texture = greyTexture(48, 48, [](int x, int y) { return x / 16 == 1 && y / 16 == 1; });
    // The sheet is laid out as 96 by 96, twice the size of the texture, so a frame of 32 covers 16
    // texture pixels. Frame 4, counted from 0 along the rows, is the white one in the middle.
    const Ref<Sheet> sheet = Sheet::grid(texture, 32, 32, 9, 96, 96);
    for (const double size : {3.0, 5.5, 11.0, 16.0, 40.3}) {
        for (const bool hasEffect : {false, true}) {
            SCOPED_TRACE(size);
            Fill fill(sheet->picture(4));
            // Grayscale leaves white as it is, so the same result is expected with an effect as
            // without.
            if (hasEffect) fill.effect = "filter.custom.grayscale";
            const Pixels pixels = painted(50, 50, [&](Painter& painter) {
                painter.box(fill, {}, {2.3, 2.3, 2.3 + size, 2.3 + size});
            });
            // Only pixels wholly inside the box are read. For size 5.5 it runs from 2.3 to 7.8, so
            // i goes from 3 to 6. The comparison is exact, since a trace of a black neighbour
            // would darken the pixel.
            for (int i = 3; i < static_cast<int>(2 + size); ++i) EXPECT_EQ(pixelAt(pixels, i, i).r, 1) << i;
        }
    }
}

TEST(Drawing, tilingHasNoSeam) {
    // A wave that ends as it begins: no step between two pixels may be larger
    // at the wrap than elsewhere.
    const Ref<Texture> wave =
        greyTexture(16, 4, [](int x, int) { return 0.5 + 0.5 * std::cos((x + 0.5) * pi / 8); });
    Fill fill{Picture(wave)};
    fill.effect = "filter.custom.tiling";
    // Three tiles over 480 pixels are 160 each, and a tile holds one full wave, hence the division
    // by 80 below. The wraps at 160 and 320 lie within the range checked; the outer ends, which
    // have no neighbouring tile, are left out.
    fill.effect.set("tilingX", 3);
    const Pixels pixels = painted(480, 4, [&](Painter& painter) { painter.box(fill, {}, {0, 0, 480, 4}); });
    for (int x = 8; x < 470; ++x)
        EXPECT_NEAR(pixelAt(pixels, x, 2).r, 0.5 + 0.5 * std::cos((x + 0.5) * pi / 80), 0.03) << x;
}

TEST(Drawing, everyEffectPaints) {
    const Picture picture(greyTexture(8, 8, [](int x, int y) { return x * y / 49.0; }));
    // Each effect gets a picture for both inputs and need only paint without throwing; its colours
    // are not checked here. The assertion before it matters because an unknown name gives an
    // effect that tests false, as the last line shows.
    for (const EffectDefinition& definition : allEffects()) {
        Fill fill = Fill::composite(picture, picture,
                                    std::string("composite.custom.") + std::string(definition.name));
        ASSERT_TRUE(fill.effect) << definition.name;
        EXPECT_NO_THROW(painted(8, 8, [&](Painter& painter) { painter.box(fill, {}, {0, 0, 8, 8}); }));
    }
    EXPECT_FALSE(Effect("filter.custom.nothing_of_ours"));
}

TEST(Drawing, auraResizeAndEraseGiveTheirColours) {
    // 16 by 16: red in the left half, nothing in the right. It is painted on black.
    std::string rgba;
    // The length 4 is given because the bytes contain zeros, at which a plain literal would end.
    for (int i = 0; i < 256; ++i) rgba += i % 16 < 8 ? std::string("\xff\0\0\xff", 4) : std::string(4, '\0');
    const struct {
        const char* effect;
        int x;
        Colour result;
    } cases[] = {
        {"aura", 5, {1, 0, 0, 1}},   {"aura", 6, {1, 0.7, 0.3, 1}}, {"resize", 3, {1, 0, 0, 1}},
        {"resize", 5, {0, 0, 0, 1}}, {"erase", 8, {1, 1, 1, 1}},    {"erase", 1, {0.37, 0.37, 0.37, 1}},
    };
    for (const auto& [effect, x, result] : cases) {
        SCOPED_TRACE(effect + std::to_string(x));
        Fill fill{Picture(textureFromPixels(16, 16, rgba))};
        fill.effect = effect;
        fill.effect.set("scale_x", 1);
        const Pixels pixels = painted(16, 16, [&](Painter& painter) {
            painter.box(fill, {}, {0, 0, 16, 16});
        });
        // The rows of the source are all alike, so only x tells the cases apart. For resize, red
        // must end between 3 and 5, although it reaches 7 in the source.
        expectColour(pixelAt(pixels, x, 8), result);
    }
}

TEST(Drawing, aFaintCrunchyGradientKeepsItsColour) {
    Fill fill;
    fill.effect = "crunchy_gradient";
    fill.effect.set("color_r", 1);
    fill.effect.set("color_alpha", 0.25);
    const Pixels pixels = painted(64, 64, [&](Painter& painter) { painter.box(fill, {}, {0, 0, 64, 64}); });
    double red = 0;
    // The mean of 24 pixels evens out the pattern. They lie evenly around the middle of the 64, so
    // the slope cancels out as well. Colour scaled by the alpha of 0.25 would give about 0.125,
    // far outside the tolerance.
    for (int x = 20; x < 44; ++x) red += pixelAt(pixels, x, 32).r / 24;
    EXPECT_NEAR(red, 0.5, 0.06) << "half of it is left in the middle, whatever its alpha";
}

TEST(Drawing, aListIsTheSameOnlyWhenThePictureIs) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(8, 8));
    Fill fill{Picture(Ref<Texture>(canvas))};
    // Records the fill as it is at the time of the call, since fill is captured by reference. The
    // painter writes into a list on the heap, which stays where it is when it is returned.
    const auto list = [&] {
        auto made = std::make_unique<DrawList>();
        Painter painter(*made, {});
        painter.box(fill, {}, {0, 0, 8, 8});
        return made;
    };
    const auto before = list();
    EXPECT_TRUE(*before == *list());
    canvas->draw(rect(0, 0, 2, 2, {}));
    // The fill still points to the same canvas, so comparing textures by address alone would miss
    // this change.
    canvas->invalidate();
    const auto after = list();
    EXPECT_FALSE(*before == *after) << "the canvas changed";
    fill.effect = "filter.custom.rounded_rect";
    const auto rounded = list();
    EXPECT_FALSE(*rounded == *after);
    fill.effect.set("stroke_corner", {1, 2});
    EXPECT_FALSE(*rounded == *list()) << "a value changed";
    fill.effect = "filter.custom.colored_outline";
    // Nothing is altered between the two calls, so the difference has to come from the effect
    // itself.
    EXPECT_FALSE(*list() == *list()) << "the effect moves by itself";
    for (const char* still : {"crunchy_gradient", "loading1"}) {
        fill.effect = still;
        EXPECT_TRUE(*list() == *list()) << still;
    }
}

// Makes a square JPEG of one colour in memory. The order of calls is libjpeg's: the error handler
// before the creation, size and colour space before the defaults, and the progression after them,
// since the defaults would reset it.
std::string encodeJpeg(int side, const Colour& colour) {
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors{};
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    jpeg_mem_dest(&jpeg, &bytes, &size);
    jpeg.image_width = jpeg.image_height = static_cast<unsigned>(side);
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    // A progressive file holds several scans, one of which the last test repeats.
    jpeg_simple_progression(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    std::vector<unsigned char> line;
    for (int i = 0; i < side; ++i)
        for (const double channel : {colour.r, colour.g, colour.b})
            line.push_back(static_cast<unsigned char>(channel * 255));
    for (int i = 0; i < side; ++i) {
        // One line serves for all rows, as the colour is the same everywhere.
        unsigned char* row = line.data();
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    const std::string encoded(reinterpret_cast<char*>(bytes), size);
    // jpeg_mem_dest allocates the buffer with malloc and leaves it to the caller, so it is freed
    // here, after the copy.
    std::free(bytes);
    return encoded;
}

TEST(Pictures, damagedFilesAreNone) {
    const Pixels pixels{2, 2, {255, 0, 0, 255, 0, 255, 0, 128, 0, 0, 255, 1, 9, 8, 7, 255}};
    const std::string png = encodePng(pixels).value();
    // The bytes must come back exactly, also those under an alpha of 128 or 1.
    EXPECT_EQ(decodePicture(png)->rgba, pixels.rgba);
    // A PNG begins with 8 bytes of signature and a header chunk that ends at byte 33, so these
    // cuts fall before, within and after the header.
    for (const std::size_t length : {0, 3, 6, 20, 40, 60})
        EXPECT_FALSE(decodePicture(png.substr(0, length))) << length;

    const std::string jpeg = encodeJpeg(64, {1, 0.5, 0});
    expectColour(pixelAt(decodePicture(jpeg).value(), 63, 63), {1, 0.5, 0, 1}, 0.02);
    // libjpeg by itself takes an early end as a mere warning and fills in the rest, so a file that
    // lacks only its last 20 bytes is the hardest one to refuse.
    for (const std::size_t length : {std::size_t{4}, jpeg.size() / 2, jpeg.size() - 20})
        EXPECT_FALSE(decodePicture(jpeg.substr(0, length))) << length;
}

// A stranger's picture may ask for the same work again and again, with a few bytes each time.
TEST(Pictures, smallFilesThatTakeMinutesAreNone) {
    const std::string jpeg = encodeJpeg(64, {1, 0.5, 0}), png = encodePng({1, 1, {1, 2, 3, 255}}).value();
    // The length is given because the bytes contain zeros.
    const std::string note("\0\0\0\x0bzTXta\0\0\x78\x9c\x03\0\0\0\0\1\xcb\xf6\x23\xe1", 23);
    // 0xff 0xda starts a scan, and within the coded data 0xff is followed by other bytes, so the
    // last match is the last scan. A PNG chunk has 4 bytes of length before its name, hence the -
    // 4.
    const std::size_t lastPass = jpeg.rfind("\xff\xda"), firstData = png.find("IDAT") - 4;
    const auto repeated = [](const std::string& file, std::size_t from, const std::string& part, int times) {
        // The copies go in front of the part at from, which stays, so 10 times makes 11 scans.
        std::string all = file.substr(0, from);
        for (int i = 0; i < times; ++i) all += part;
        return decodePicture(all + file.substr(from)).has_value();
    };
    // Leaves out the last two bytes, the end marker, or the decoder would stop after the first
    // copy.
    const std::string pass = jpeg.substr(lastPass, jpeg.size() - 2 - lastPass);
    // Ten copies must still be accepted, which shows that the refusal of 1000 is due to their
    // number and not to their form.
    EXPECT_TRUE(repeated(jpeg, lastPass, pass, 10));
    EXPECT_FALSE(repeated(jpeg, lastPass, pass, 1000));
    EXPECT_TRUE(repeated(png, firstData, note, 10));
    EXPECT_FALSE(repeated(png, firstData, note, 1000));
}

}  // namespace
}  // namespace ruxi
