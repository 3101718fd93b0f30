#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "strokes/sharing/data_packer.h"
#include "strokes/sharing/event_sender.h"
#include "strokes/sharing/touch_event_sender.h"

namespace ruxi {

namespace {

using namespace std::string_literals;

TEST(Packets, TravelAndComeBack) {
    const SceneData bare{R"({"isRemote":true})", ""}, full{R"({"isRemote":true})", "\x02\x8e"};
    EXPECT_EQ(packSceneData(bare), bare.scene);
    EXPECT_EQ(packSceneData(full), "\xff\x00\x11"s + full.scene + "\x02\x8e");
    EXPECT_EQ(unpackSceneData(packSceneData(bare)), bare);
    EXPECT_EQ(unpackSceneData(packSceneData(full)), full);
    EXPECT_FALSE(unpackSceneData("\xff\x00\x11{"s));  // longer than it is
    EXPECT_FALSE(unpackSceneData(""));
    EXPECT_THROW(packSceneData({std::string(65536, ' '), "\x02\x8e"}), ProgramError);

    const struct {
        MonitorBytes drawings;
        std::string packet;
    } cases[] = {
        {{"\x02\x8e\x8e", "\x02\x8e"}, "\x00\x00\x00\x03\x02\x8e\x8e\x02\x8e"s},
        {{"", "\x02\x8e"}, "\x00\x00\x00\x00\x02\x8e"s},
        {{"\x02\x8e", ""}, "\x00\x00\x00\x02\x02\x8e"s},
    };
    for (const auto& [drawings, packet] : cases) {
        EXPECT_EQ(packMonitorBytesData(drawings), packet);
        EXPECT_EQ(unpackMonitorBytesData(packet), drawings);
    }
    EXPECT_FALSE(packMonitorBytesData({"\x02", "\x02"}));
    EXPECT_FALSE(unpackMonitorBytesData("\x00\x00\x00\x09\x02"s));
}

TEST(EventSender, MakesOneCallATickUntilItIsCleared) {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-sharing"}};
    std::string calls;
    EventSender sender;
    sender.start();
    sender.start();
    sender.addEvent([&] { calls += 'a'; });
    sender.addEvent([&] { calls += 'b', sender.clearSelf(); });
    sender.addEvent([&] { calls += 'c'; });
    engine.tick();
    EXPECT_EQ(calls, "a");
    engine.advance(100);
    EXPECT_EQ(calls, "ab");
}

TEST(TouchEventSender, SendsEveryThirdTickWhatHappenedSince) {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-sharing"}};
    std::vector<std::string> sent;
    TouchEventSender sender(
        [&](const std::string& id, const std::string& batch) { sent.push_back(id + batch); });
    const RemoteTouch touch{TouchPhase::moved,
                            {.text = "7-abcdefgh"},
                            {12.4, -3.6},
                            BrushLook{"brush_test06", 44, {1, 0.5, 0, 1}},
                            2};
    const std::string text = encodeTouch(touch);
    const std::optional<RemoteTouch> read = readRemoteTouch(text);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->id, touch.id);
    EXPECT_EQ(read->place, (Vec2{12, -4}));
    EXPECT_EQ(read->brush, touch.brush);
    EXPECT_EQ(read->layer, 2);

    sender.start();
    sender.start();
    sender.addEvent(touch);
    engine.advance(100);  // to nobody
    sender.setTargetDeviceId("tv");
    sender.setTargetDeviceId("");
    engine.tick(), engine.tick(), engine.tick();
    EXPECT_TRUE(sent.empty());
    sender.addEvent(touch);
    sender.addEvent(touch);
    engine.tick(), engine.tick(), engine.tick();
    EXPECT_EQ(sent, std::vector<std::string>({"tv" + text + ";" + text}));
    // A fast mouse while the program stood still for a moment.
    sent.clear();
    for (int i = 0; i < 1300; ++i) sender.addEvent(touch);
    sender.flush();
    std::size_t arrived = 0;
    for (const std::string& batch : sent) arrived += recordsOf(batch.substr(2)).size();
    EXPECT_EQ(arrived, 1300u);
    sent.clear();
    sender.addEvent(touch);
    sender.removeTargetDeviceId("tv");
    engine.advance(100);
    EXPECT_TRUE(sent.empty());
}

}  // namespace

}  // namespace ruxi
