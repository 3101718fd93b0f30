/*
 * Checks animation at two levels, with skeletons read from JSON in the test itself. The first
 * tests apply single timelines to a pose and compare the resulting numbers, including how a value
 * blends with the setup pose or with what is already there. The later ones drive an
 * AnimationState, which plays entries on numbered tracks, queues them and fades one into the next.
 * There update moves the time and apply writes the pose, and both are needed for a step. Callbacks
 * write starts, ends, rounds and events into one string, so that their order can be checked as
 * well.
 */
#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "skeleton/animation/animation_state.h"
#include "skeleton/data/skeleton_json.h"
#include "skeleton/pose/skeleton.h"

namespace ruxi {

namespace {

// One of everything that can be animated, all away from zero, and an animation
// "a" with the given timelines.
Skeleton skeletonWith(const std::string& timelines) {
    // The timelines are pasted in as they are and must form a complete JSON object. Tests use the
    // positions of these entries: bone b is number 1, and the slots s, s2, s3 and way are 0 to 3.
    return Skeleton(SkeletonJson().readSkeletonData(R"({
        "bones":[{"name":"root"},{"name":"b","parent":"root","x":5,"y":5,"rotation":10,"scaleX":2,"scaleY":2,"length":1},
                 {"name":"t","parent":"root"}],
        "slots":[{"name":"s","bone":"b","color":"ff000080","attachment":"one"},{"name":"s2","bone":"b"},
                 {"name":"s3","bone":"b"},{"name":"way","bone":"root"}],
        "ik":[{"name":"i","bones":["b"],"target":"t","mix":0.5}],
        "transform":[{"name":"f","bones":["b"],"target":"t","rotateMix":0.5}],
        "path":[{"name":"p","bones":["b"],"target":"way","position":0.5,"spacing":8}],
        "skins":{"default":{"s":{"one":{},"two":{},
            "net":{"type":"mesh","uvs":[0,0,1,0],"triangles":[],"vertices":[0,0,10,0]},
            "twin":{"type":"linkedmesh","parent":"net"},
            "loner":{"type":"linkedmesh","parent":"net","deform":false}}}},
        "events":{"e":{"int":3,"string":"word"}},
        "animations":{"a":)" + timelines + "}}"));
}

// Applies the timelines without any track. With the default blend they work at full weight and
// start from the setup pose.
void apply(Skeleton& skeleton, double time, const Blend& blend = {}) {
    for (const auto& timeline : skeleton.data().findAnimation("a")->timelines)
        timeline->apply(skeleton, time, blend);
}

// Each kind from 1 s to 3 s, seen half way, at half weight from the setup pose, and
// before its first key.
TEST(AnimationTest, EveryKindDrivesItsProperty) {
    struct Case {
        std::string timelines;
        std::function<double(Skeleton&)> value;
        double setup, halfWay, halfWeight;
    };
    // Makes a reader for one field of bone b.
    const auto bone = [](auto field) { return [field](Skeleton& s) { return s.bones[1].pose.*field; }; };
    // Rotation, translation and shear are added to the setup value and scale multiplies it, while
    // colours and constraint values replace it. The angle goes the short way from 170 to -170, so
    // half way it is 180, plus the setup's 10 is 190, and at half weight 10 + 180 / 2 = 100. Scale
    // gives 2 * 3 = 6. The mix of "i" gives 0.2 and, at half weight, (0.5 + 0.2) / 2 = 0.35.
    const Case cases[] = {
        {R"({"bones":{"b":{"rotate":[{"time":1,"angle":170},{"time":3,"angle":-170}]}}})",
         bone(&BonePose::rotation), 10, 190, 100},
        {R"({"bones":{"b":{"translate":[{"time":1,"x":10},{"time":3,"x":30}]}}})", bone(&BonePose::x), 5, 25,
         15},
        {R"({"bones":{"b":{"scale":[{"time":1,"y":2},{"time":3,"y":4}]}}})", bone(&BonePose::scaleY), 2, 6,
         4},
        {R"({"bones":{"b":{"shear":[{"time":1,"x":10},{"time":3,"x":30}]}}})", bone(&BonePose::shearX), 0, 20,
         10},
        {R"({"slots":{"s":{"color":[{"time":1,"color":"00ff0080"},{"time":3,"color":"ffff0080"}]}}})",
         [](Skeleton& s) { return s.slots[0].colour.r; }, 1, 0.5, 0.75},
        {R"({"ik":{"i":[{"time":1,"mix":0},{"time":3,"mix":0.4}]}})",
         [](Skeleton& s) { return s.ikConstraints[0].mix; }, 0.5, 0.2, 0.35},
        {R"({"transform":{"f":[{"time":1,"rotateMix":0},{"time":3,"rotateMix":0.4}]}})",
         [](Skeleton& s) { return s.transformConstraints[0].mix.rotate; }, 0.5, 0.2, 0.35},
        {R"({"paths":{"p":{"position":[{"time":1},{"time":3,"position":0.4}]}}})",
         [](Skeleton& s) { return s.pathConstraints[0].position; }, 0.5, 0.2, 0.35},
        {R"({"paths":{"p":{"spacing":[{"time":1},{"time":3,"spacing":8}]}}})",
         [](Skeleton& s) { return s.pathConstraints[0].spacing; }, 8, 4, 6},
        {R"({"paths":{"p":{"mix":[{"time":1,"translateMix":0},{"time":3,"translateMix":0.4}]}}})",
         [](Skeleton& s) { return s.pathConstraints[0].mix.translate; }, 1, 0.2, 0.6},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.timelines);
        Skeleton skeleton = skeletonWith(test.timelines);
        apply(skeleton, 2);
        EXPECT_NEAR(test.value(skeleton), test.halfWay, 1e-9);
        // Before the first key, without starting from the setup pose, the value of the previous
        // step must stay as it is. The check therefore depends on the apply before it.
        apply(skeleton, 0.5, {.fromSetup = false});
        EXPECT_NEAR(test.value(skeleton), test.halfWay, 1e-9);
        apply(skeleton, 2, {.weight = 0.5});
        EXPECT_NEAR(test.value(skeleton), test.halfWeight, 1e-9);
        // The same moment starting from the setup pose brings the setup value back.
        apply(skeleton, 0.5);
        EXPECT_NEAR(test.value(skeleton), test.setup, 1e-9);
    }
}

TEST(AnimationTest, KindsAndPropertiesHaveTheirNumbers) {
    EXPECT_EQ(static_cast<int>(TimelineType::attachment), 4);
    EXPECT_EQ(static_cast<int>(TimelineType::pathConstraintMix), 13);
    // For the same index 7 the two kinds lie 2^24 apart, so the kind is counted above the index
    // and the two cannot be confused.
    EXPECT_EQ(ValueTimeline(TimelineType::translate, 7, 1).getPropertyId(),
              ValueTimeline(TimelineType::rotate, 7, 1).getPropertyId() + 16777216);
}

TEST(AnimationTest, CurvesLeadFromKeyToKey) {
    // Four keys have three stretches between them: 0 stays linear, 1 is stepped and 2 gets a
    // curve.
    ValueTimeline timeline(TimelineType::translate, 0, 4);
    timeline.setStepped(1);
    // With both control points at (0, 1) the curve is x = t^3 and y = 1 - (1 - t)^3.
    timeline.setCurve(2, {0, 1}, {0, 1});  // quick at first
    EXPECT_DOUBLE_EQ(timeline.getCurvePercent(0, 0.3), 0.3);
    // A share beyond the end of the stretch is held at 1.
    EXPECT_DOUBLE_EQ(timeline.getCurvePercent(0, 7), 1);
    // A stepped stretch keeps the value of its first key right up to the next key.
    EXPECT_EQ(timeline.getCurvePercent(1, 0.9), 0);
    // At t = 0.5 the curve is at (0.125, 0.875).
    EXPECT_NEAR(timeline.getCurvePercent(2, 0.125), 0.875, 1e-9);
    EXPECT_DOUBLE_EQ(timeline.getCurvePercent(2, 1), 1);
}

TEST(AnimationTest, WhatCannotBeMixedSteps) {
    // In the draw order s moves from place 0 to 2 and way from 3 to 1; s2 and s3 fill the free
    // places 0 and 3 in their old order, which gives 1, 3, 0, 2. The key at 2 s has no offsets and
    // so restores the setup order.
    Skeleton skeleton = skeletonWith(R"({
        "slots":{"s":{"attachment":[{"time":1,"name":"two"},{"time":2,"name":null}]}},
        "ik":{"i":[{"time":1,"bendPositive":false}]},
        "drawOrder":[{"time":1,"offsets":[{"slot":"s","offset":2},{"slot":"way","offset":-2}]},{"time":2}]})");
    const auto shown = [&] { return skeleton.slots[0].attachment ? skeleton.slots[0].attachment->name : ""; };
    // Even a tenth of the weight switches attachment, bend direction and draw order completely, as
    // there is nothing in between.
    apply(skeleton, 1.5, {.weight = 0.1});
    EXPECT_EQ(shown(), "two");
    EXPECT_FALSE(skeleton.ikConstraints[0].bendPositive);
    EXPECT_EQ(skeleton.drawOrder, (std::vector{1, 3, 0, 2}));
    // Mixing out without starting from the setup pose leaves what is shown alone.
    apply(skeleton, 1.5, {.weight = 0.9, .fromSetup = false, .mixingOut = true});
    EXPECT_EQ(shown(), "two");
    apply(skeleton, 2);
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(skeleton.drawOrder, (std::vector{0, 1, 2, 3}));
    // Mixing out from the setup pose goes back to the setup at once, whatever the weight: "one" is
    // shown again although the key at 2 s names no attachment.
    apply(skeleton, 2, {.weight = 0.9, .mixingOut = true});
    EXPECT_EQ(shown(), "one");
    EXPECT_TRUE(skeleton.ikConstraints[0].bendPositive);
}

TEST(AnimationTest, MeshesBendAndShareTheirBending) {
    // The offset of 2 counts single numbers and so skips the first vertex; 8 and 4 move the second
    // one. The key at 0 s has no vertices and means no bending.
    Skeleton skeleton = skeletonWith(
        R"({"deform":{"default":{"s":{"net":[{"time":0},{"time":2,"offset":2,"vertices":[8,4]}]}}}})");
    const Timeline& bend = *skeleton.data().findAnimation("a")->timelines[0];
    // A linked mesh bends along with its parent unless "deform" is false, and an attachment that
    // is no mesh is not touched.
    const std::pair<const char*, bool> cases[] = {
        {"net", true}, {"twin", true}, {"loner", false}, {"one", false}};
    for (const auto& [name, isActive] : cases) {
        skeleton.setAttachment("s", name);
        EXPECT_EQ(bend.isActive(skeleton), isActive) << name;
    }
    skeleton.setAttachment("s", "net");
    apply(skeleton, 1);
    EXPECT_EQ(skeleton.slots[0].deform, (std::vector<Vec2>{{0, 0}, {4, 2}}));
    // Half way from the present (4, 2) to the key's (8, 4) is (6, 3).
    apply(skeleton, 2, {.weight = 0.5, .fromSetup = false});
    EXPECT_EQ(skeleton.slots[0].deform, (std::vector<Vec2>{{0, 0}, {6, 3}}));
    // The offsets belong to the mesh they were made for, so another attachment must not inherit
    // them.
    skeleton.setAttachment("s", "two");
    EXPECT_TRUE(skeleton.slots[0].deform.empty());
}

// --- Tracks

// "right" goes from 0 to 10 in one second, "up" the same along y, "far" stands at x = 20.
class AnimationStateTest : public testing::Test {
  protected:
    // A key without a time stands at 0. "up" takes scaleX from 1 to 3, so its share can be read
    // apart from the x that the other two move.
    Skeleton skeleton{SkeletonJson().readSkeletonData(R"({
        "bones":[{"name":"b"}],
        "events":{"start":{},"middle":{},"end":{}},
        "animations":{
            "right":{"bones":{"b":{"translate":[{"x":0},{"time":1,"x":10}]}},
                     "events":[{"name":"start"},{"time":0.5,"name":"middle"},{"time":1,"name":"end"}]},
            "up":{"bones":{"b":{"scale":[{"x":1},{"time":1,"x":3}]}}},
            "far":{"bones":{"b":{"translate":[{"x":20},{"time":1,"x":20}]}}}}})")};
    AnimationState state;
    // The log of the callbacks in the order of their calls: +name for a start, -name for an end,
    // "round" for a completed round, and the bare names of events.
    std::string heard;

    AnimationStateTest() {
        state.onStart = [this](TrackEntry& entry) { heard += "+" + entry.animation->name + " "; };
        state.onEnd = [this](TrackEntry& entry) { heard += "-" + entry.animation->name + " "; };
        state.onComplete = [this](TrackEntry&) { heard += "round "; };
        state.onEvent = [this](TrackEntry&, const Event& event) { heard += event.name + " "; };
    }
    std::shared_ptr<const Animation> animation(const char* name) {
        return skeleton.data().findAnimation(name);
    }
    double x() { return skeleton.bones[0].pose.x; }
    // One frame: first the time moves, then the pose is written. pass(0) applies a new entry
    // without letting time go by.
    void pass(double seconds) {
        state.update(seconds);
        state.apply(skeleton);
    }
    // Empties the log as it reads it, so each check sees only what came since the last one.
    std::string said() { return std::exchange(heard, ""); }
};

TEST_F(AnimationStateTest, AOneShotEndsInTheSetupPoseAndLeavesItsTrack) {
    state.setAnimation(0, animation("right"), false);
    pass(0);
    EXPECT_EQ(said(), "+right start ");
    pass(0.5);
    EXPECT_EQ(x(), 5);
    // At exactly 1 s the last key still holds and its event fires, but the round counts as
    // finished only once the time has gone beyond it.
    pass(0.5);
    EXPECT_EQ(x(), 10);
    EXPECT_EQ(said(), "middle end ");
    pass(0.1);
    EXPECT_EQ(x(), 0);
    EXPECT_EQ(said(), "round -right ");
    EXPECT_FALSE(state.getCurrent(0));
}

TEST_F(AnimationStateTest, ALoopSaysEverythingOncePerRound) {
    state.setAnimation(0, animation("right"), true);
    pass(0.75);
    EXPECT_EQ(said(), "+right start middle ");
    // The time is now 1.25 s, which is 0.25 s into the second round, hence x = 2.5. The events
    // come in the order they are crossed: the end, the round, the new start.
    pass(0.5);
    EXPECT_NEAR(x(), 2.5, 1e-9);
    EXPECT_EQ(said(), "end round start ");
    // Reversing mirrors the event times too: "end" now lies at 0, "middle" at 0.5 and "start" at
    // 1.
    state.setAnimation(0, reversed(*animation("right")), true);
    pass(0.25);
    EXPECT_NEAR(x(), 7.5, 1e-9);
    EXPECT_EQ(said(), "+right_reverse -right end ");
    // A loop that reaches 1 s exactly is already at the start of its next round, so "end" at 0
    // fires right after the round.
    pass(0.75);
    EXPECT_EQ(said(), "middle start round end ");
}

TEST_F(AnimationStateTest, AnAnimationByItselfTellsWhatHasFired) {
    std::vector<Event> fired;
    // From 0.75 s to 2.25 s in a loop is taken as going from 0.75 over the end to 0.25. That gives
    // "end" and "start" once each, although more than a whole round lies between.
    animation("right")->apply(skeleton, 0.75, 2.25, true, &fired);
    EXPECT_EQ(x(), 2.5);
    // Without a loop the time stops at the last key: x is 10 and only "end" lies ahead.
    animation("right")->apply(skeleton, 0.75, 2.25, false, &fired);
    EXPECT_EQ(x(), 10);
    for (const Event& event : fired) heard += event.name + " ";
    EXPECT_EQ(said(), "end start end ");
}

TEST_F(AnimationStateTest, OneAnimationFadesIntoAnother) {
    state.setMix(*animation("far"), *animation("up"), 1);
    state.setMix(*animation("up"), *animation("right"), 2);
    state.setAnimation(0, animation("far"), true);
    pass(0.1);
    state.setAnimation(0, animation("up"), true);
    pass(0.25);
    // A quarter of the one-second fade has passed. "up" does not move x, so the 20 of "far" sinks
    // towards the setup's 0, to 15. scaleX has reached 1.5 and counts for a quarter of its growth.
    EXPECT_DOUBLE_EQ(x(), 15);
    EXPECT_DOUBLE_EQ(skeleton.bones[0].pose.scaleX, 1 + 0.25 * 0.5);
    // A third one: both go on fading below it, without a jump.
    state.setAnimation(0, animation("right"), true);
    // The newest entry has no weight yet, so the pose must be the one from before it was set.
    pass(0);
    EXPECT_DOUBLE_EQ(x(), 15);
    EXPECT_DOUBLE_EQ(skeleton.bones[0].pose.scaleX, 1 + 0.25 * 0.5);
    // By now both fades are over, and "right" has looped twice and stands at 0 again.
    pass(2);
    EXPECT_DOUBLE_EQ(skeleton.bones[0].pose.scaleX, 1);
    EXPECT_DOUBLE_EQ(x(), 0);
    EXPECT_EQ(said(), "+far +up +right start -far -up middle end round start ");
}

TEST_F(AnimationStateTest, HigherTracksGoOnTopOfLowerOnes) {
    // The upper track is set first on purpose: tracks are applied by number, not in the order in
    // which they were set.
    state.setAnimation(1, animation("far"), true)->alpha = 0.5;
    state.setAnimation(0, animation("right"), true);
    pass(0.4);
    // The lower track gives 4, and the upper one pulls that half way towards 20.
    EXPECT_DOUBLE_EQ(x(), 4 + (20 - 4) * 0.5);
    state.setEmptyAnimation(1, 0.5);
    pass(0.25);
    EXPECT_TRUE(state.getCurrent(1));
    // Half of the half-second fade is over, so half of the upper track's alpha of 0.5 is left,
    // 0.25.
    EXPECT_DOUBLE_EQ(x(), 6.5 + (20 - 6.5) * 0.25);
    pass(0.25);
    // When its fade is done, the empty entry leaves the track by itself.
    EXPECT_FALSE(state.getCurrent(1));
    EXPECT_DOUBLE_EQ(x(), 9);
    state.clearTracks();
    pass(1);
    // Clearing the tracks does not reset the pose; the bone stays where it was last put.
    EXPECT_DOUBLE_EQ(x(), 9);
}

TEST_F(AnimationStateTest, TheQueueWaitsForTheEndOfTheRound) {
    state.setMix(*animation("right"), *animation("up"), 0.2);
    state.setAnimation(0, animation("right"), true);
    pass(1.5);
    // Without a delay of its own the entry starts so that the fade ends with the round: the round
    // ends at 2 s, the fade takes 0.2 s, so the change comes at 1.8 s.
    state.addAnimation(0, animation("up"), false);
    const Ref<TrackEntry> last = state.addAnimation(0, animation("far"), true, 0.25);
    pass(0.25);
    EXPECT_EQ(state.getCurrent(0)->animation->name, "right");
    pass(0.1);
    EXPECT_EQ(state.getCurrent(0)->animation->name, "up");
    // The time is 1.85 s, and the 0.05 s beyond the change go to the new entry rather than being
    // lost.
    EXPECT_NEAR(state.getCurrent(0)->time, 0.05, 1e-9);
    pass(0.25);
    // The delay of 0.25 s counts from the start of "up", which has now played for 0.3 s.
    EXPECT_EQ(state.getCurrent(0), last);
    // What is put in between comes at once; the next one waits for its end.
    state.addAnimation(0, animation("up"), true);
    state.insertAnimation(0, animation("right"), false);
    pass(0.7);
    EXPECT_EQ(state.getCurrent(0)->animation->name, "right");
    // "right" has played for 0.85 s, past the 0.8 s at which its 0.2 s fade into "up" begins.
    pass(0.15);
    EXPECT_EQ(state.getCurrent(0)->animation->name, "up");
}

// At half weight the bone turns from 50 degrees upwards, 4 per step. When the animation passes
// 180, taking the short way afresh each time would throw the bone to the other side, so the
// direction has to be remembered between calls. The hold up to 1.1 s keeps the twenty steps, which
// end at 0.95 s, clear of the jump back to 100.
TEST_F(AnimationStateTest, ATurnKeepsItsWayWhileItIsMixed) {
    Skeleton wheel(SkeletonJson().readSkeletonData(R"({"bones":[{"name":"b"}],"animations":{
        "turn":{"bones":{"b":{"rotate":[{"angle":100},{"time":1,"angle":260},{"time":1.1,"angle":260}]}}}}})"));
    state.setAnimation(0, wheel.data().findAnimation("turn"), true)->alpha = 0.5;
    double last = 50;
    for (int i = 0; i < 20; ++i) {
        state.apply(wheel);
        EXPECT_NEAR(wheel.bones[0].pose.rotation, last, 5) << i;
        last = wheel.bones[0].pose.rotation;
        state.update(0.05);
    }
    EXPECT_GT(last, 110);
}

}  // namespace

}  // namespace ruxi
