/*
 * Feeds randomly damaged copies of valid documents, touch messages, packed data and a recorded
 * stream to the code that reads and plays them. The valid inputs are built once. Then 300 rounds
 * damage them afresh, let the engine run a little and remove the players again. The test holds if
 * nothing crashes or hangs, the unpacked data stays small and no remote finger is left on a
 * canvas.
 */
#include <gtest/gtest.h>

#include "damaged.h"
#include "engine/app/engine.h"
#include "engine/files/file.h"
#include "strokes/drawing/canvas_manager.h"
#include "strokes/replay/multitouch_canvas_player.h"
#include "strokes/replay/record_player.h"
#include "strokes/sharing/data_packer.h"
#include "strokes/sharing/touch_event_sender.h"

namespace ruxi {

namespace {

// Is itself the DrawingPage that the CanvasManager gets, so the drawing needs no page of its own.
struct FuzzTest : testing::Test, DrawingPage {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-fuzz"}};
    // Another one in each repetition with --gtest_shuffle.
    Random random{static_cast<std::uint64_t>(testing::UnitTest::GetInstance()->random_seed())};

    // The damage is done to the encoded text. The result is empty when that text can no longer be
    // decoded, and the caller then skips this part of the round.
    std::optional<Json> document(const Json& valid) {
        return decodeJson(damaged(encodeJson(valid), random)).value;
    }
};

TEST_F(FuzzTest, DamagedDocumentsAndMessagesDoNoHarm) {
    const RecordList records(3, {{{{300, 300}, {310, 320}, {330, 300}, {350, 310}}, {"brush_test06", 44}, 2},
                                 {{{500, 500}}, {"brushEraser", 30}}});
    const Json part = {{"outline", toJson(records)},
                       {"color", toJson(records)},
                       {"offset", {3, 4}},
                       {"bounds", {{"xMin", -60}, {"xMax", 60}, {"yMin", -60}, {"yMax", 60}}}};
    DrawingInfo info{.bounds = Bounds{1, 2, 3, 4}};
    info.attachments = {{.name = "a", .filename = "assets/images/scene/game/win/ribbon1.png"}};
    info.photos = {{.filename = "assets/images/layout.json"}};
    const std::string touch =
        encodeTouch({TouchPhase::began, {.text = "1-a"}, {300, 300}, BrushLook{"brush04", 20}, 2});

    // Whatever the page draws goes into the packer. The second stroke is undone before its
    // record(), so the stream holds an undo as well as strokes and steps.
    const Ref<DrawDataPacker> packer = packStream();
    const auto page = create<MultitouchCanvas>({.packer = packer});
    for (const double y : {300, 400, 500}) {
        const Ref<CanvasStroke> stroke = page->beginStroke(BaseBrush({"brush_test06", 44}), {300, y});
        for (int i = 1; i < 9; ++i) page->moveStroke(*stroke, {300.0 + i * 10, y});
        page->endStroke(*stroke);
        if (y == 400) page->undo();
        page->record();
    }
    const std::string stream = packer->stream();

    // Made once for all rounds, so whatever state a damaged message leaves behind meets the
    // messages of the next rounds.
    const auto drawing = create<CanvasManager>({}, static_cast<DrawingPage&>(*this));
    drawing->translate(768, 1024);
    for (int round = 0; round < 300; ++round) {
        if (const auto json = document(part)) {
            const PartRecording read = readPartRecording(*json);
            const auto player =
                create<RecordPlayer>({.width = 64, .height = 64, .drawSpeed = 100}, read.outline);
            player->play();
            engine.tick(), engine.tick();
            player->removeSelf();
        }
        if (const auto json = document(toJson(info))) encodeJson(toJson(readDrawingInfo(*json)));
        // One touch from beginning to end. The phase words all have five letters, so the swap
        // keeps the length of the text.
        for (const char* phase : {"began", "moved", "moved", "moved", "ended"}) {
            std::string text = touch;
            text.replace(text.find("began"), 5, phase);
            drawing->drawRemoteData(damaged(text, random));
            // The intact message follows the damaged one, so the drawing must still cope with good
            // input afterwards.
            drawing->drawRemoteData(text);
        }
        const auto scene = unpackSceneData(damaged(packSceneData({"{\"a\":1}", "\x02\x8e\x8e"}), random));
        const auto bytes =
            unpackMonitorBytesData(damaged(*packMonitorBytesData({"\x02\x8e", "\x02\x8e\x8e"}), random));
        // What was packed is a few bytes long, so a damaged length must not yield a large result.
        // Refused data counts as 0.
        EXPECT_LT((scene ? scene->drawing.size() : 0) + (bytes ? bytes->first.size() : 0), 1000u);
        const auto player = create<MultitouchCanvasPlayer>({.width = 64, .height = 64, .drawSpeed = 1000},
                                                           damaged(stream, random));
        player->play();
        engine.advance(200);
        player->removeSelf();
    }
    // The message that ends a touch may have been damaged, so fingers can still be down here. This
    // call must lift them on both canvases.
    drawing->endRemoteFingers();
    EXPECT_EQ(drawing->outlineCanvas().getFingerCount() + drawing->colorCanvas().getFingerCount(), 0);
}

}  // namespace

}  // namespace ruxi
