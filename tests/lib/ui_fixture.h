/*
 * Drives a headless engine with scripted fingers: every step reports a touch at the current engine
 * time and then ticks once. moveBy and lift start from the finger's last place, so press has to
 * come first.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/display/shape.h"
#include "engine/display/touches.h"
#include "engine/time/clock.h"

// Fingers for tests, each a number. Every step takes one tick.
struct UiTest : testing::Test {
    ruxi::Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-ui"}};

    void press(long finger, ruxi::Vec2 place) {
        ruxi::touches().press(finger, place, ruxi::engineTime());
        engine.tick();
    }
    void move(long finger, ruxi::Vec2 place) {
        ruxi::touches().move(finger, place, ruxi::engineTime());
        engine.tick();
    }
    void moveBy(long finger, double dx, double dy) {
        move(finger, ruxi::touches().placeOf(finger) + ruxi::Vec2{dx, dy});
    }
    void lift(long finger) {
        ruxi::touches().release(finger, ruxi::touches().placeOf(finger), ruxi::engineTime());
        engine.tick();
    }
    // Uses finger 1, so it does not suit a test that is holding that finger down.
    void tap(ruxi::Vec2 place) {
        press(1, place);
        lift(1);
    }
};
