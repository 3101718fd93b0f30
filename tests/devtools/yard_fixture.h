#pragma once

#include <gtest/gtest.h>

#include "devtools/trials/yard_host.h"
#include "engine/app/engine.h"
#include "engine/app/options.h"
#include "engine/display/touches.h"
#include "levels/runtime/helper.h"
#include "lib/start/set_up.h"
#include "test_run.h"

namespace ruxi::devtools {

// The host of the trial page, with a level in it.
struct YardFixture : testing::Test {
    const Options options{.headless = true, .home = testing::TempDir() + "ruxi-yards"};
    Engine engine{options};
    Ref<YardHost> host;

    YardFixture() { setUpApp(options); }
    ~YardFixture() override { close(); }

    // "trials/joints" or "export/breaking.json", in place of the level that is open. No tick has run.
    void open(const std::string& levelName) { openRoad({{levelName}}); }
    void openRoad(YardOptions road) {
        close();
        host = create<YardHost>(std::move(road));
    }
    void close() {
        if (host) std::exchange(host, {})->removeSelf();
    }

    levels::LevelContext& ctx() const { return host->context(); }
    levels::Cart& cart() const { return host->cart(); }
    Vec2 cartPlace() const { return {cart().getBody()->x, cart().getBody()->y}; }
    const Value& variable(const std::string& name) const { return ctx().variables[name]; }
    // In any piece; of several, in the last. Empty when there is none, or it was removed.
    Ref<DisplayObject> object(const std::string& name) const {
        Ref<DisplayObject> last;
        for (const Ref<levels::LevelPiece>& piece : ctx().host->levelLoader->loaders())
            if (Ref<DisplayObject> found = piece->getSpriteByUniqueName(name)) last = found;
        return last;
    }

    void wait(double time) { engine.advance(time); }
    void run(const std::string& orders, const std::string& target = "start") {
        levels::runActions(ctx(), orders, object(target));
    }
    // Puts the cart on the ground at an object, or beside it, and lets its triggers fire.
    void driveTo(const std::string& name, double beside = 0) {
        cart().stopImmediately();
        cart().setPosition({object(name)->x + beside, groundY - cart().bodyH() / 2 - 2});
        wait(100);
    }
    // Holds the button "left" (-1) or "right" (1).
    void hold(int direction, double time) { press(direction < 0 ? "left" : "right", time); }
    // A finger on the middle of a level object, or of anything else with that name.
    void press(const std::string& name, double time = 50) {
        const Ref<DisplayObject> pressed = object(name) ? object(name) : shown(name, stage());
        const Vec2 place = pressed->contentBounds().centre();
        touches().press(1, place, 0);
        wait(time);
        touches().release(1, place, 0);
        engine.tick();
    }
    // Waits for the kite's sheet to be ready, dabs each part and confirms.
    void paintKite() {
        wait(2500);
        for (const char* part : {"top-left", "top-right", "bottom-left", "bottom-right", "bow"}) press(part);
        press("next");
        press("confirm");
    }
    static Ref<DisplayObject> shown(const std::string& name, const Group& group = stage()) {
        for (const Ref<DisplayObject>& child : group.children()) {
            if (!child->isVisible) continue;
            if (child->name == name) return child;
            if (const Ref<Group> inner = child.as<Group>())
                if (Ref<DisplayObject> found = shown(name, *inner)) return found;
        }
        return {};
    }

    double groundY = 1400;
};

}  // namespace ruxi::devtools
