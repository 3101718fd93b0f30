/*
 * A small machine of three states is driven by named events, and its states write each call they
 * get into one string. Comparing that string checks the order of the calls, while the returned
 * results tell apart an event that succeeded, was refused, leads nowhere or is not allowed. The
 * states must all be registered before the machine starts.
 */
#include <gtest/gtest.h>

#include "lib/motion/state_machine.h"

namespace ruxi {

namespace {

// Shared by all states and tests. The start() of the fixture empties it, which also drops what
// starting the machine has written.
std::string told;

struct Told : BaseState {
    using BaseState::BaseState;
    // When set, this state turns down events that lead to it.
    bool isRefusing = false;

    bool before(const StateEvent& event) override {
        told += "before " + event.name + ", ";
        return !isRefusing;
    }
    void after(const StateEvent& event) override { told += "after " + event.name + ", "; }
    void enter(const StateEvent&) override { told += "+" + name + " "; }
    void leave(const StateEvent&) override { told += "-" + name + " "; }
    void onDestroy() override { told += "x" + name + " "; }
};

// A role that stands, runs and jumps; "run" is also the name of an event.
struct StateMachineTest : testing::Test {
    StateMachine machine;
    // Kept by the fixture so that a test can switch isRefusing after the machine has taken the
    // state.
    Ref<Told> run = new Told("run");

    StateMachineTest() {
        machine.addEvent("startup", {"none"}, "stand");
        machine.addEvent("run", {"stand"}, "run");
        machine.addEvent("jump", {"stand", "run"}, "air");
        machine.addEvent("land", {"air"}, "stand");
        machine.addEvent("reset", {StateMachine::any}, "stand");
        machine.registerStateObject(new Told("stand"));
        machine.registerStateObject(run);
    }
    // The "air" state is added only here, so that a test can first see the machine throw while one
    // state has no object.
    void start() {
        machine.registerStateObject(new Told("air"));
        machine.start("stand");
        told.clear();
    }
};

TEST_F(StateMachineTest, StatesHearOfTheirEventsInOrder) {
    EXPECT_THROW(machine.start("stand"), ProgramError);
    machine.removeSelf();
    start();
    machine.changed.add([](const StateEvent& event) { told += event.from + ">" + event.to + " "; });
    EXPECT_EQ(machine.doEvent("run"), StateResult::succeeded);
    // The target is asked first, then the old state is left and destroyed, the new one entered,
    // the signal sent, and the target told at the end.
    EXPECT_EQ(told, "before run, -stand xstand +run stand>run after run, ");
    told.clear();
    machine.removeSelf();
    // A second removal adds nothing: the run state is destroyed once.
    machine.removeSelf();
    EXPECT_EQ(told, "xrun ");
}

TEST_F(StateMachineTest, OnlyAllowedEventsChangeTheState) {
    start();
    EXPECT_EQ(machine.doEvent("land"), std::nullopt);
    EXPECT_EQ(told, "");
    // The event is allowed from everywhere, but the machine already stands, so there is no change
    // to make.
    EXPECT_EQ(machine.doEvent("reset"), StateResult::noTransition);
    run->isRefusing = true;
    EXPECT_EQ(machine.doEvent("run"), StateResult::cancelled);
    EXPECT_EQ(machine.getState(), "stand");
    // Force passes over the refusal, which is still switched on. It does not replace a missing
    // way, as the same call from "air" shows below.
    EXPECT_EQ(machine.doEventForce("run"), StateResult::succeeded);
    EXPECT_EQ(machine.doEvent("jump"), StateResult::succeeded);
    EXPECT_EQ(machine.doEventForce("run"), StateResult::noTransition);  // leads nowhere from here
    EXPECT_EQ(machine.doEvent("reset"), StateResult::succeeded);
    // Asking whether an unknown event can be done throws, while looking it up merely gives
    // nothing.
    EXPECT_THROW(machine.canDoEvent("fly"), ProgramError);
    EXPECT_EQ(machine.getEvent("jump")->to, "air");
    EXPECT_FALSE(machine.getEvent("fly"));
}

}  // namespace

}  // namespace ruxi
