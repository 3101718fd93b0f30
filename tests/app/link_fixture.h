#pragma once

#include <gtest/gtest.h>

#include <sstream>

#include "app/connect/connect_service.h"
#include "app/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/link/memory_link.h"
#include "lib/link/bridge.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "strokes/sharing/touch_event_sender.h"

namespace ruxi {

// Another device, played by the test.
struct FarEnd : MemoryLink {
    using MemoryLink::MemoryLink;
    std::vector<LinkMessage> messages;  // all that story() has told of

    void signal(const std::string& text) { send("near", {Command::signal, text}); }
    void ask(connect::SceneRequest request) {
        request.originalDeviceId = ownIdOf(id());
        send("near", {Command::gotoSceneWithBytes, encodeRequest(request), request.bytesData});
    }
    // A finger goes from left to right, and stays down if it is told to.
    void stroke(double y, const std::string& mark = "", bool isLifted = true) {
        std::string batch = mark;
        for (int i = 0; i <= 8; ++i) {
            const TouchPhase phase = i == 0               ? TouchPhase::began
                                     : i == 8 && isLifted ? TouchPhase::ended
                                                          : TouchPhase::moved;
            batch += encodeTouch({phase,
                                  {.text = std::to_string(y)},
                                  {400.0 + i * 50, y},
                                  BrushLook{"brush_test04", 40}}) +
                     ";";
        }
        send("near", {Command::touches, batch});
    }

    // What came since the last time: signals and tags as they are, "request", "lost", and
    // "touches" once for a run of them.
    std::string story() {
        std::string text;
        for (std::vector<LinkEvent> events; !(events = takeEvents()).empty();) {
            for (const auto& [kind, sender, message] : events) {
                if (kind == LinkEvent::Kind::lost) text += "lost ";
                if (kind != LinkEvent::Kind::message) continue;
                messages.push_back(message);
                if (message.command != Command::touches)
                    text += (message.isSceneRequest() ? "request" : message.data) + " ";
                else if (!text.ends_with("touches "))
                    text += "touches ";
            }
        }
        return text;
    }
};

// The program on its home screen as the device "near", with two pads and a TV around it. The other pad
// calls itself like the first, from another address.
struct LinkFixture : testing::Test {
    std::optional<Engine> engine;
    std::optional<connect::Service> service;
    std::optional<FarEnd> far, other, tv;

    LinkFixture() { start(); }
    void start(Options options = {.link = Reach::machine}) {
        service.reset();
        engine.reset();
        options.headless = true;
        options.home = testing::TempDir() + "home";
        engine.emplace(options);
        enterLibScenes();
        enterScenes();
        setUpApp(options);
        service.emplace(options);
        auto near = std::make_unique<MemoryLink>("near");
        far.emplace("far", *near);
        other.emplace("far@10.0.0.2", *near);
        tv.emplace("tv", *near, DeviceType::tv);
        bridge().open(std::move(near));
        gotoScene(scene_info::home());
        wait(100);
    }

    void wait(double milliseconds) { engine->advance(milliseconds); }
    void play(const std::string& text) {
        std::istringstream lines(text);
        ASSERT_EQ(Play(*engine).run(lines), 0);
    }
    // Waits for the dialog to stand, and for what the tap sets off.
    void tap(const std::string& name) { play("wait 550ms\ntap \"" + name + "\"\nwait 100ms"); }
};

}  // namespace ruxi
