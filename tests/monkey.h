#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/base/random.h"
#include "engine/display/touches.h"
#include "engine/time/clock.h"
#include "lib/system/screen.h"

namespace ruxi {

struct MonkeyOptions {
    std::vector<std::string> targets;  // names of what half of all fingers aim at
    std::vector<std::string> goals;    // names of places that a drag would hardly reach by chance
    int fingers = 10;
};

// Fingers that press, drag, lift and get cancelled at random. The same seed plays the same way.
class Monkey {
  public:
    Monkey(Engine& engine, unsigned seed, MonkeyOptions options)
        : engine_(engine), chance_(seed), options_(std::move(options)) {}

    // Both lift all fingers in the end.
    void play(int steps) {
        for (int i = 0; i < steps; ++i) step();
        letGo();
    }
    void playUntil(const std::function<bool()>& isOver, double limit) {
        for (const double end = engineTime() + limit; engineTime() < end && !isOver();) step();
        letGo();
    }

    // One finger does one thing, and a tick or a longer while passes.
    void step() {
        const long finger = chance_.whole(1, options_.fingers);
        if (!touches().isPressed(finger))
            touches().press(finger, start(), engineTime());
        else if (oneIn(20))
            touches().cancel(finger);
        else if (oneIn(3))
            lift(finger);
        else
            touches().move(finger, wayOn(touches().placeOf(finger)), engineTime());
        engine_.advance(oneIn(20) ? chance_.whole(100, 1500) : 17);
    }

  private:
    bool oneIn(int count) { return chance_.whole(1, count) == 1; }
    static void lift(long finger) { touches().release(finger, touches().placeOf(finger), engineTime()); }
    void letGo() const {
        for (long finger = 1; finger <= options_.fingers; ++finger)
            if (touches().isPressed(finger)) lift(finger);
    }

    Vec2 near(Vec2 place, Vec2 reach) {
        return place + Vec2{chance_.between(-reach.x, reach.x), chance_.between(-reach.y, reach.y)};
    }
    Vec2 within(const Bounds& box, double share) {
        return near(box.centre(), Vec2{box.width(), box.height()} * (share / 2));
    }
    Vec2 anywhere() { return within(screen().bounds(), 1.06); }  // also just off the screen

    Vec2 start() {
        const Ref<DisplayObject> target = oneIn(2) ? findTouchable(chance_.pick(options_.targets)) : nullptr;
        return target ? within(target->contentBounds(), 0.6) : anywhere();
    }
    Vec2 wayOn(Vec2 from) {
        if (!options_.goals.empty() && oneIn(3))
            if (const Ref<DisplayObject> goal = findShown(chance_.pick(options_.goals)))
                return goal->worldPlace();
        return oneIn(6) ? anywhere() : near(from, {150, 150});
    }

    Engine& engine_;
    Random chance_;
    MonkeyOptions options_;
};

}  // namespace ruxi
