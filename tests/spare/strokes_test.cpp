/*
 * Checks how strokes are recorded, streamed as bytes, replayed and undone, and how values are
 * packed to MessagePack bytes and back. The canvas tests send finger events or finished records to
 * a canvas, which paints them, keeps them as records of one or more steps and writes them to a
 * packer; the stream is then unpacked and compared. The compress tests need no canvas. They
 * compare exact bytes as well as the value read back, since a round trip alone would not reveal a
 * changed format.
 */
#include <cmath>
#include <limits>

#include "lib/system/screen.h"
#include "spare/strokes/compress.h"
#include "spare/strokes/debug_marks.h"
#include "spare/strokes/record_player_canvas.h"
#include "spare/strokes/user_canvas.h"
#include "strokes/strokes_fixture.h"

namespace ruxi::spare {
namespace {

using Points = std::vector<StrokePoint>;

struct UserCanvasTest : StrokesTest {
    UserCanvasTest() {
        packer = packStream(StreamLayout::singleTouch);
        user = create<UserCanvas>({.brush = brush, .layerIndex = 2, .packer = packer});
        user->translate(screen().CX, screen().CY);
    }
    // The canvas has layerIndex 2, and its records are found at entry 1 of the unpacked stream.
    RecordList streamed() const { return unpack(stream()).value()[1]; }
    StrokeStep stroke(Points points) const { return {std::move(points), brush->look()}; }

    Ref<UserCanvas> user;
};

TEST_F(StrokesTest, ADebugMarkIsAsLargeOnAnyCanvas) {
    const auto page = create<BaseCanvas>({400, 400});
    page->translate(300, 300);
    page->scale(0.5, 0.5);
    drawDebugDot(*page, {310, 300});
    const auto dot = std::get<Ref<DisplayObject>>(page->texture()->entry(0));
    // The page maps 310, 300 to (310 - 300) / 0.5 = 20, 0. The dot reaches 16 to each side there,
    // which the scale of 0.5 turns into 8 on the stage.
    EXPECT_EQ(dot->contentBounds(), (Bounds{4, -16, 36, 16}));
}

TEST_F(UserCanvasTest, AStrokeIsCutAtTheRegionAndASecondFingerJoinsIt) {
    // The region is given by centre and size, so it spans 400 to 600 both ways, and the move to
    // 700 leaves it.
    user->addDrawingRegion(500, 500, 200, 200);
    press(1, {500, 500});
    move(1, {700, 500});
    move(1, {550, 500});
    press(2, {530, 540});
    move(2, {525, 540});
    user->drawMoved.add([](double dx, double) { EXPECT_EQ(dx, -5) << "since that finger's last move"; });
    move(2, {520, 540});
    release(2, {520, 540});
    // Lifting the second finger ended the stroke. This move adds no point and does not reach the
    // drawMoved check, where its dx of -100 would fail.
    move(1, {450, 450});
    release(1, {450, 450});

    EXPECT_EQ(stream()[0], 1);
    // 1 + 16 + 36 = 53 bytes: one leading byte, eight per brush and four per point.
    EXPECT_EQ(stream().size(), 1u + 2 * 8 + 9 * 4) << "two brushes, nine points and no finger end";
    const StrokeSteps steps = streamed().at(0);
    // Leaving at x = 600 closes the first step and coming back opens the second at the same place,
    // so the crossing point stands twice on each side of the cut. The second finger's points
    // continue the second step.
    EXPECT_EQ(steps.at(0).points, (Points{{500, 500}, {600, 500}, {600, 500}}));
    EXPECT_EQ(steps.at(1).points,
              (Points{{600, 500}, {600, 500}, {550, 500}, {530, 540}, {525, 540}, {520, 540}}));
    EXPECT_EQ(user->record()->size(), 2u);
}

TEST_F(UserCanvasTest, ReplayedStepsAreStreamedAgainAndUndoneStrokeByStroke) {
    const RecordList records{{stroke({{100, 100}}), stroke({{200, 200}})}, {stroke({{300, 300}})}};
    // The canvas offset must not leak into the stream; the replay still yields the records' own
    // coordinates.
    user->x += 50;
    int dabCount = 0;
    user->signals().onDraw.add([&] { ++dabCount; });
    user->drawRecordDataLocally(records);
    EXPECT_EQ(streamed(), records);
    EXPECT_EQ(dabCount, 3);

    const std::string before = stream();
    const std::vector<Vec2> painted = dabs(*user);
    // Record 0 loses its last stroke, the one at 200, 200, so dabs 0 and 2 remain. Index 2 finds
    // nothing because there are two records. The next call on 0 removes its only remaining stroke
    // and thereby the record.
    EXPECT_EQ(user->undoTargetStep(0), Undone::stroke);
    EXPECT_EQ(user->undoTargetStep(2), Undone::nothing);
    EXPECT_EQ(dabs(*user), (std::vector{painted[0], painted[2]}));
    EXPECT_EQ(user->undoTargetStep(0), Undone::record);
    // undoTargetStep leaves the stream as it was, whereas undo appends five bytes to it.
    EXPECT_EQ(stream(), before);
    EXPECT_EQ(user->undo(), Undone::record);
    // The length is passed because the bytes contain zeros, at which a plain C string would end.
    EXPECT_EQ(stream().substr(before.size()), std::string("\x8D\x02\x00\x00\x01", 5));

    user->drawRecordDataLocally(records, true);
    // The leading byte heads the stream and is not part of the records, so it is left out of the
    // comparison.
    EXPECT_TRUE(stream().ends_with(before.substr(1))) << "the same records as when they are painted";
    EXPECT_EQ(user->recordCount(), 2);
    EXPECT_TRUE(dabs(*user).empty());
}

using LayeredCanvasTest = StrokesTest;

TEST_F(LayeredCanvasTest, FingersAndUndoReachOnlyTheCurrentLayer) {
    const auto layered = create<RecordPlayerCanvas>({.brush = brush});
    layered->translate(768, 1024);
    draw(1, {100, 100}, {300, 100});
    const RecordCanvas& outline = layered->getCurrentLayer();
    layered->setCurrentLayer(2);
    draw(1, {100, 200}, {300, 200});
    draw(1, {100, 300}, {300, 300});
    // Layer 2 is current, so the stroke at y = 300 goes and the first layer keeps its own.
    layered->undo();

    const std::vector<RecordList> layers = layered->getRecordData();
    ASSERT_EQ(layers.size(), 2u);
    EXPECT_EQ(layers[0].at(0).back().points[0], (StrokePoint{100, 100}));
    EXPECT_EQ(layers[1].at(0).back().points[0], (StrokePoint{100, 200}));
    // outline was taken before the switch; choosing layer 2 must not move the first layer from its
    // place as last child.
    EXPECT_EQ(layered->children().back().get(), &outline);
    EXPECT_THROW(layered->setCurrentLayer(3), ProgramError);
}

using namespace compress;

std::string bytesOf(std::string_view hex) {
    std::string bytes;
    // Steps over two digits and one separator: "81 A1" is read at 0 and 3 and gives two bytes.
    for (std::size_t i = 0; i < hex.size(); i += 3)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

TEST(CompressTest, ValuesPackToTheirBytesAndBack) {
    using Arrays = PackOptions::Arrays;
    using Texts = PackOptions::Texts;
    // 32 is one more than the short MessagePack string header can count, so longText needs a
    // longer header. zeros also serves as 16 points of two bytes.
    const std::string longText(32, '\0'), zeros(32, '\0');
    // A list under the key p is packed as points: a list header, then two big-endian bytes per
    // number without a type byte. So 300 is 01 2C under p but CD 01 2C under q. Points are read
    // back as signed, which turns 40000 into 40000 - 65536 = -25536.
    const struct {
        Value value;
        std::string bytes;
        // Options change the form of the same value: 128 is CC 80 by default and D1 00 80 with
        // signedIntegers. With withHole, a table whose one key is 2 becomes a list with nil in
        // first place, and still reads back as key 2 alone.
        PackOptions options;
        std::optional<Value> unpacked;  // where it differs
    } cases[] = {
        {Table{{"p", listOf({10.0, -2.0, 300.0})}}, bytesOf("81 A1 70 93 00 0A FF FE 01 2C")},
        {Table{{"p", listOf({40000.0})}}, bytesOf("81 A1 70 91 9C 40"), {}, Table{{"p", listOf({-25536.0})}}},
        {Table{{"p", listOf(std::vector<Value>(16, 0.0))}}, bytesOf("81 A1 70 DC 00 10") + zeros},
        {listOf({Table{{"p", Table{}}, {"q", listOf({300.0})}}}),
         bytesOf("91 82 A1 70 90 A1 71 91 CD 01 2C")},
        {listOf({true, -32.0, -33.0, -129.0, 128.0, 65536.0}),
         bytesOf("96 C3 E0 D0 DF D1 FF 7F CC 80 CE 00 01 00 00")},
        {128.0, bytesOf("D1 00 80"), {.signedIntegers = true}},
        {9007199254740990.0, bytesOf("CF 00 1F FF FF FF FF FF FE")},
        {9007199254740991.0, bytesOf("CB 43 3F FF FF FF FF FF FF")},
        {0.1, bytesOf("CA 3D CC CC CC"), {.singleFloats = true}, 0x1.999998p-4},
        {0x1.8p-1023, bytesOf("CB 00 08 00 00 00 00 00 00")},
        {-std::numeric_limits<double>::infinity(), bytesOf("CA FF 80 00 00"), {.singleFloats = true}},
        {longText, bytesOf("DA 00 20") + zeros},
        {longText, bytesOf("D9 20") + zeros, {.texts = Texts::string}},
        {"a", bytesOf("C4 01 61"), {.texts = Texts::binary}},
        {Table{{2.0, false}}, bytesOf("81 02 C2")},
        {Table{{2.0, false}}, bytesOf("92 C0 C2"), {.arrays = Arrays::withHole}},
        {Table{}, bytesOf("80"), {.arrays = Arrays::alwaysAsMap}},
        {Table{{Value(), 1.0}}, bytesOf("81 C0 01"), {}, Table{}},
        {Extension{-1, "ab"}, bytesOf("D5 FF 61 62"), {}, Value()},
        {Extension{1, "abc"}, bytesOf("C7 03 01 61 62 63"), {}, Value()},
    };
    for (const auto& c : cases) {
        // The pointer distance is the index of the case, which works only while c is a reference
        // into the array.
        SCOPED_TRACE(&c - cases);
        EXPECT_EQ(compress::pack(c.value, c.options), c.bytes);
        EXPECT_TRUE(compress::unpack(c.bytes) == c.unpacked.value_or(c.value));
    }
    // Points must be a list of whole numbers that fit two bytes, so 40000 passes above and 65536
    // is refused here.
    for (const Value& points : std::vector<Value>{1.0, listOf({0.5}), listOf({65536.0}), Table{{"x", 1.0}}})
        EXPECT_THROW(compress::pack(Table{{"p", points}}), ProgramError);
}

TEST(CompressTest, DamagedBytesSayWhatIsWrong) {
    // The third case announces 4294967295 entries with two bytes behind them and must end like
    // other short input. The last opens 100 lists inside one another.
    const std::pair<std::string, std::string> cases[] = {
        {bytesOf("01 02"), "extra bytes"},
        {bytesOf("CD 01"), "missing bytes"},
        {bytesOf("81 A1 70 DD FF FF FF FF 00 00"), "missing bytes"},
        {bytesOf("C1"), "unpack '0xc1' is unimplemented"},
        {std::string(100, '\x91'), "nested too deeply"},
    };
    // The try is the loop's body, so one case's exception does not stop the next; an unpack that
    // returns is itself a failure.
    for (const auto& [bytes, message] : cases) try {
            compress::unpack(bytes);
            ADD_FAILURE() << message;
        } catch (const ProgramError& error) {
            EXPECT_EQ(error.what(), message);
        }
}

TEST(CompressTest, ValuesAreReadAcrossChunks) {
    std::string left = bytesOf("CD 01 2C 81 C0 D4 07 61");
    Unpacker unpacker(
        [&left]() -> std::optional<std::string> {
            if (left.empty()) return std::nullopt;
            // exchange returns the old text while left moves on, which yields chunks of two bytes.
            // The total must be even, since substr(2) throws on a single remaining byte.
            return std::exchange(left, left.substr(2)).substr(0, 2);
        },
        {.sentinel = "none", .buildExtension = [](Extension extension) { return extension.data; }});
    EXPECT_TRUE(unpacker.next() == Value(300.0));
    // 300 takes CD 01 2C and ends inside the second chunk; position counts the 3 bytes used, not
    // the 4 fetched.
    EXPECT_EQ(unpacker.position(), 3u);
    // The nil key is replaced by the sentinel, and the extension by what buildExtension returns,
    // its data.
    EXPECT_TRUE(unpacker.next() == Value(Table{{"none", "a"}}));
    EXPECT_TRUE(unpacker.isAtEnd());
}

}  // namespace
}  // namespace ruxi::spare
