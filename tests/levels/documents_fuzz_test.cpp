/*
 * Damages the trial level, and in some rounds its sheet, in ways that repeat for a given round
 * number, then loads, runs, paints and removes the result. A round passes if nothing crashes,
 * sprites keep finite places and nothing stays behind on the stage, in physics or among the frame
 * listeners. Whether the damaged text gives a level at all does not matter.
 */
#include "documents_fixture.h"
#include "engine/base/random.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/painter.h"
#include "engine/time/frames.h"
#include "lib/system/split.h"

namespace ruxi::levels {

namespace {

using DocumentsFuzzTest = DocumentsFixture;

const std::vector<std::string> nonsense = {"<dict>",
                                           "</dict>",
                                           "<array>",
                                           "</array>",
                                           "<array/>",
                                           "<dict/>",
                                           "<true/>",
                                           "<false/>",
                                           "<string></string>",
                                           "<string>\xff\xfe</string>",
                                           "<string>../..</string>",
                                           "<string>LHLayer</string>",
                                           "<real>nan</real>"};
const std::vector<std::string> numbers = {"0",  "1",      "2",      "3",      "4",       "5",    "7",
                                          "-1", "0.0001", "1e-300", "999999", "-999999", "1e300"};

std::string spoiled(std::vector<std::string> lines, Random& chance) {
    const auto anyOf = [&](auto& list) -> auto& {
        // Both ends count, so the list must not be empty. The result is a reference, by which a
        // line is changed in place.
        return list[chance.whole(0, static_cast<int>(list.size()) - 1)];
    };
    const auto anyPoint = [&] { return "{" + anyOf(numbers) + ", " + anyOf(numbers) + "}"; };
    // Three times in four only values change here and the tags stay whole. Picks that fall on
    // lines without such a value do nothing, so up to 600 are made instead of 8.
    const bool keepsStructure = chance.whole(0, 3) > 0;
    for (int changes = chance.whole(1, keepsStructure ? 600 : 8); changes > 0; --changes) {
        std::string& line = anyOf(lines);
        // Rectangles are tested before points, since "{{1, 2}, {3, 4}}" also contains a single
        // brace.
        if (!keepsStructure)
            line = chance.whole(0, 1) ? anyOf(nonsense) : anyOf(lines);
        else if (line.find("{{") != line.npos)
            line = "<string>{" + anyPoint() + ", " + anyPoint() + "}</string>";
        else if (line.find('{') != line.npos)
            line = "<string>" + anyPoint() + "</string>";
        else if (line.ends_with("</real>") || line.ends_with("</integer>"))
            line = "<real>" + anyOf(numbers) + "</real>";
        else if (line.ends_with("e/>"))
            line = chance.whole(0, 1) ? "<true/>" : "<false/>";
    }
    std::string text;
    for (const std::string& line : lines) text += line + "\n";
    // One text in ten is cut off anywhere, even to nothing.
    return chance.whole(0, 9) ? text : text.substr(0, chance.whole(0, static_cast<int>(text.size())));
}

// For a longer search, set RUXI_FUZZ_ROUNDS.
TEST_F(DocumentsFuzzTest, SpoiledDocumentsLoadRunAndGo) {
    const char* wanted = std::getenv("RUXI_FUZZ_ROUNDS");
    const std::vector<std::string> level = splitText(textOf("trials/nodes.plhs"), '\n');
    const std::string sheet = textOf("road/sprites/road.pshs");
    const Ref<Texture> decodedOnce = loadTexture("levels/sprites/road.png", Folder::documents);
    Random chance;
    for (int seed = 1; seed <= (wanted ? std::atoi(wanted) : 24); ++seed) {
        chance.seed(seed);
        // The sheet is spoiled in rounds 8, 16 and 24 and written whole again in the round after,
        // so the rounds between see a sound one. Without clearSheets the cached sheet would stay
        // in use.
        if (seed % 8 <= 1) {
            writeFile("levels/sprites/road.pshs", seed % 8 ? sheet : spoiled(splitText(sheet, '\n'), chance));
            clearSheets();
        }
        // The return inside leaves only this piece of work: the count below also runs when no
        // level came about.
        linesOf([&] {
            const Ref<VandemapLoader> piece = loadCopy(spoiled(level, chance));
            if (!piece) return;
            engine.advance(300);
            // One sum is enough, as a NaN or an infinity in any part makes it not finite.
            for (const Ref<DisplayObject>& sprite : piece->allLevelSprites())
                EXPECT_TRUE(std::isfinite(sprite->x + sprite->y + sprite->rotation))
                    << seed << " " << sprite->name;
            DrawList list;
            Painter painter(list, {});
            stage().paint(painter);
            piece->removeSelf();
        });
        ASSERT_EQ(stage().count() + physics::bodyCount() + enterFrame().count(), 0u) << seed;
    }
}

}  // namespace

}  // namespace ruxi::levels
