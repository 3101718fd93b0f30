/*
 * Checks which listeners a signal still calls when it is changed, emitted again or destroyed in
 * the middle of things, and then how errors come out: as one escaped line in the log and as the
 * result of a played file.
 */
#include "engine/base/signal.h"

#include <gtest/gtest.h>

#include <sstream>

#include "engine/app/engine.h"
#include "engine/display/object.h"
#include "engine/time/frames.h"
#include "test_run.h"

namespace ruxi {
namespace {

TEST(SignalTest, ClearingDuringAnEmitStopsOnlyLaterEmits) {
    Signal<> signal;
    std::string heard;
    Subscription ended;
    ListenerId removed = 0;
    // The first listener changes the signal while it is emitting. A removed listener and an ended
    // subscription fall silent at once, but those dropped by clear() are still called in this
    // round, so "last " is heard once and the second emit finds nobody.
    signal.add([&] {
        signal.remove(removed);
        signal.clear();
        ended.reset();
    });
    removed = signal.add([&] { heard += "removed "; });
    ended = signal.subscribe([&] { heard += "ended "; });
    signal.add([&] { heard += "last "; });
    signal.emit();
    signal.emit();
    EXPECT_EQ(heard, "last ");
}

TEST(SignalTest, AOneShotListenerDoesNotHearItsOwnEmit) {
    Signal<int> signal;
    int sum = 0;
    // The listener has to be gone before it is called: otherwise the inner emit would reach it
    // again and add 10.
    signal.registerOnce([&](int value) {
        sum += value;
        signal.emit(10);
    });
    signal.remove(signal.registerOnce([&](int) { sum += 100; }));
    signal.emit(1);
    EXPECT_EQ(sum, 1);
    EXPECT_TRUE(signal.isEmpty());
}

TEST(SignalTest, ASubscriptionAndItsSignalMayEndInEitherOrder) {
    Subscription survivor;
    {
        Signal<> signal;
        int calls = 0;
        {
            const Subscription brief = signal.subscribe([&] { calls += 100; });
        }
        survivor = signal.subscribe([&] { calls += 10; });
        // Assigning ends the subscription that was held before, so of 100, 10 and 1 only the 1 is
        // counted.
        survivor = signal.subscribe([&] { calls += 1; });
        signal.emit();
        EXPECT_EQ(calls, 1);
        EXPECT_TRUE(survivor.isActive());
    }
    EXPECT_FALSE(survivor.isActive());
}

TEST(ErrorTest, WhateverIsLoggedStaysInItsLineAndLeavesTheTerminalAlone) {
    // Valid UTF-8 passes, while control characters and broken sequences become escapes. \xc2\x9b
    // is well-formed but encodes a control character, so it is escaped too. Long text is cut after
    // 4000 characters.
    const std::pair<std::string, std::string> cases[] = {
        {"drawn: 画 é ✓", "drawn: 画 é ✓"},
        {"a\n[ERROR]b\r\t", "a\\n[ERROR]b\\x0d\\x09"},
        {"\x1b[2J\x7f", "\\x1b[2J\\x7f"},
        {"\xc2\x9b"
         "2J \x9b \xe7\x94",
         "\\xc2\\x9b"
         "2J \\x9b \\xe7\\x94"},
        {std::string(50'000'000, 'x'), std::string(4000, 'x') + " ..."},
    };
    for (const auto& [text, line] : cases) {
        testing::internal::CaptureStderr();
        logLine(text);
        // EXPECT_EQ would print the captured text on a failure.
        EXPECT_TRUE(testing::internal::GetCapturedStderr() == line + "\n") << line;
    }
}

TEST(ErrorTest, AnErrorInAListenerFailsAPlayedFile) {
    expectUnhandledErrors();
    Engine engine({.headless = true, .home = testing::TempDir() + "home"});
    // Calling through an empty Ref raises an error in the listener; the wait lets frames pass in
    // which that happens.
    enterFrame().add([](const FrameEvent&) { Ref<DisplayObject>()->removeSelf(); });
    std::istringstream lines("wait 100ms");
    EXPECT_EQ(engine.play(lines), 1);
}

}  // namespace
}  // namespace ruxi
