/*
 * Checks texts by their sizes, by painted pixels and by the draw lists they produce. Sizes have to
 * be right as soon as a field changes, without a frame in between. The pixel tests compare whole
 * pictures or sums of colours, since exact letter shapes depend on the fonts. The last test
 * watches which texture a text hands to the painter as its scale changes, and needs the engine's
 * clock because a sharper texture may come only after a rest.
 */
#include "engine/display/text.h"

#include <set>

#include "draw_fixture.h"
#include "engine/app/engine.h"
#include "engine/device/viewport.h"
#include "engine/display/group.h"

namespace ruxi {
namespace {

struct DisplayTextTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-text"}};

    // Paints at a scale of its own, without touching the object's, and returns the list undrawn,
    // so that its texture and corners can be read.
    DrawList listAt(DisplayObject& object, double scale) {
        DrawList list;
        Painter painter(list, {scale, 0, 0, scale, 0, 0});
        object.paint(painter);
        return list;
    }
    // How many texture pixels lie on one of the screen.
    double density(const DrawList& list) {
        return list.batches.at(0).look.texture->pixelWidth() /
               (list.vertices.at(1).x - list.vertices.at(0).x);
    }
};

TEST_F(DisplayTextTest, SizeIsRightAtOnce) {
    const auto text = create<Text>({.text = "8", .x = 100, .y = 50, .size = 40, .font = Font::digits});
    const double digit = text->width(), line = text->height();
    EXPECT_GT(digit, 20);
    text->setText("1111");
    EXPECT_NEAR(text->width(), 4 * digit, 0.01) << "unlit segments lie under lit ones";
    // A longer text spreads to both sides of its x.
    EXPECT_NEAR(text->contentBounds().centre().x, 100, 1e-9);
    text->setText("1\n1\n1");
    EXPECT_NEAR(text->height(), 3 * line, 0.1);
    text->setText("8");
    text->setFontSize(400);
    // Ten times the size of 40 gives ten times the width.
    EXPECT_NEAR(text->width(), 10 * digit, 0.1);

    const std::string words = "Once upon a time there was a snail that drew a house.";
    const auto wrapped = create<Text>({.text = words, .size = 30, .width = 200});
    // A given width is kept as it is, not shrunk to the longest line, and the text grows downwards
    // instead.
    EXPECT_EQ(wrapped->width(), 200);
    EXPECT_GT(wrapped->height(), 100);
    EXPECT_EQ(create<Text>({.text = ""})->width(), 0);
    // Bytes that no UTF-8 text can hold must not lose the words around them. The space after \xfe
    // is needed: the "b" that follows is a hex digit and would join the escape.
    EXPECT_GT(create<Text>({.text = "broken \xff\xfe bytes"})->width(), 100);
}

TEST_F(DisplayTextTest, EveryScriptHasItsLetters) {
    // A font without the letter would show the same box for both.
    for (const auto& [one, other] : std::vector<std::pair<const char*, const char*>>{{"я", "ш"},
                                                                                     {"Ω", "λ"},
                                                                                     {"م", "س"},
                                                                                     {"ש", "א"},
                                                                                     {"न", "म"},
                                                                                     {"ส", "ด"},
                                                                                     {"你", "好"},
                                                                                     {"あ", "の"},
                                                                                     {"안", "녕"}}) {
        const auto pixels = [&](const char* letter) {
            const auto text = create<Text>({.text = letter, .x = 40, .y = 40, .size = 40});
            return painted(80, 80, [&](Painter& painter) { text->paint(painter); }).rgba;
        };
        EXPECT_NE(pixels(one), pixels(other)) << one << other;
    }
}

TEST_F(DisplayTextTest, EmojiKeepTheirColoursUnderATint) {
    // Returns whether red outweighs blue, whether there is any red, and the strongest value to one
    // decimal. Under a pure blue tint red can only be the emoji's own.
    const auto coloursOf = [&](const char* text, const Colour& tint) {
        const auto object = create<Text>({.text = text, .x = 50, .y = 50, .size = 60});
        object->setFillColor(tint);
        const Pixels pixels = painted(100, 100, [&](Painter& painter) { object->paint(painter); });
        double red = 0, blue = 0, strongest = 0;
        for (std::size_t i = 0; i < pixels.rgba.size(); i += 4) {
            red += pixels.rgba[i];
            blue += pixels.rgba[i + 2];
            strongest = std::max({strongest, pixels.rgba[i] / 255.0, pixels.rgba[i + 2] / 255.0});
        }
        return std::tuple(red > blue, red > 0, std::round(strongest * 10) / 10);
    };
    EXPECT_EQ(coloursOf("a", {0, 0, 1, 1}), std::tuple(false, false, 1.0));
    EXPECT_EQ(coloursOf("😀", {0, 0, 1, 1}), std::tuple(true, true, 1.0));
    // Of the tint only the alpha works on an emoji.
    EXPECT_EQ(coloursOf("😀", {0, 0, 1, 0.5}), std::tuple(true, true, 0.5));
}

TEST_F(DisplayTextTest, IsSharpAtRestAndCheapWhileItGrows) {
    const auto text = create<Text>({.text = "Play", .size = 50});
    std::set<const Texture*> drawn;
    // Keeps each texture until the end; a freed one could leave its address to the next, and the
    // set of pointers would count two as one.
    std::vector<Ref<Texture>> alive;
    for (int tick = 1; tick <= 30; ++tick) {
        engine.tick();
        // The scale is a double and is multiplied first, so tick / 30 is no whole-number division.
        const DrawList list = listAt(*text, viewport().scale * tick / 30);
        alive.push_back(list.batches.at(0).look.texture);
        drawn.insert(alive.back().get());
    }
    EXPECT_LE(drawn.size(), 2u);
    for (const double scale : {0.3, 1.0, 2.7}) {
        // The first painting tells the text its new scale, the pause lets it come to rest, and the
        // second painting is measured.
        listAt(*text, scale);
        engine.advance(200);
        EXPECT_NEAR(density(listAt(*text, scale)), 1, 0.001) << scale;
    }
    // A text far larger than the screen must not ask for more than a texture holds.
    text->setFontSize(300);
    // At 300 * 50 a letter would be some 15,000 pixels high.
    EXPECT_LE(listAt(*text, 50).batches.at(0).look.texture->pixelWidth(), 4200);
}

}  // namespace
}  // namespace ruxi
