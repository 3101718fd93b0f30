/*
 * Raises errors of several kinds, on the main thread and in file work, and collects what the
 * listener is told. It then checks the number of reports and looks up the addresses in their
 * stacks to see that they lead back to this source.
 */
#include <gtest/gtest.h>

#include <cstdio>
#include <set>

#include "engine/base/error.h"
#include "engine/base/ref.h"
#include "engine/files/file_work.h"
#include "engine/files/json.h"
#include "test_run.h"

namespace ruxi {

namespace {

// What the tool for reading addresses says of this program.
std::string linesAt(const std::string& stack) {
    // Without " 0x" in the text substr would throw, so the caller first asserts how the stack
    // begins.
    std::string addresses = stack.substr(stack.find(" 0x")), lines;
    // The process number is spelled out because /proc/self would mean the process that popen
    // starts.
    const std::string command = "addr2line -Ci -e /proc/" + std::to_string(getpid()) + "/exe" + addresses;
    FILE* const output = popen(command.c_str(), "r");
    for (char piece[256]; std::fgets(piece, sizeof piece, output);) lines += piece;
    pclose(output);
    return lines;
}

TEST(ErrorTest, EveryErrorTellsWhereItWasThrownAndIsReportedOnce) {
    expectUnhandledErrors();
    std::vector<ErrorEvent> events;
    setErrorListener([&](const ErrorEvent& event) { events.push_back(event); });
    const Ref<RefCounted> nothing;
    const std::function<void()> faults[] = {
        [&] { static_cast<void>(*nothing); },
        [&] { nothing.operator->(); },
        [] { throw ProgramError("a wrong call"); },
        [] { static_cast<void>(std::vector<int>().at(1)); },
        [] { Json("text").get<int>(); },
        [] { throw 7; },
        [] { reportError("told without throwing"); },
    };
    for (int round = 0; round < 2; ++round) {
        for (const auto& fault : faults) guarded(fault);
        doFileWork([] { throw ProgramError("beside the main thread"); }, [] {});
        finishFileWork();
    }
    // The listener holds a reference to the local list, so it has to go before the list does.
    setErrorListener(nullptr);

    // Two rounds raise 16 errors, yet 7 + 1 = 8 reports are due. The first two share a message and
    // still count separately, so repeats can't be told by message alone.
    ASSERT_EQ(events.size(), std::size(faults) + 1);
    EXPECT_EQ(events[0].message, events[1].message);
    for (const ErrorEvent& event : events) {
        ASSERT_TRUE(event.stack.starts_with("\nat 0x")) << event.message;
        EXPECT_EQ(event.stack.find('/'), event.stack.npos) << "no path";
        EXPECT_NE(linesAt(event.stack).find("error_test.cpp:"), std::string::npos) << event.message;
    }
}

}  // namespace

}  // namespace ruxi
