/*
 * Checks the rules of the mini game's machines without showing a scene: which part lists go onto
 * reels and how a figure is put together from them, and how a light runs round its fields and
 * stops. Random choices come from a fixed seed, so a test either repeats its draws exactly or
 * draws often enough to see every outcome.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "app/ui/scene_mini_game/light_run.h"
#include "app/ui/scene_mini_game/reel_plan.h"

namespace ruxi::mini_game {
namespace {

// "eye" with 3 is {"eye", "eye@1", "eye@2"}.
PartLists partLists(std::initializer_list<std::pair<std::string, int>> types) {
    PartLists lists;
    for (const auto& [type, count] : types) {
        lists.push_back({type});
        for (int i = 1; i < count; ++i) lists.back().push_back(type + "@" + std::to_string(i));
    }
    return lists;
}

TEST(Reels, carryTheFirstListsButNotTheBodyOfALargerRole) {
    // The name doubles as the role and as the failure text. Up to three lists all become reels,
    // body included. Of five lists without a body the first four are taken if four have three
    // parts, otherwise the first three, even when these are short. With two bodies the later one
    // is set aside.
    const struct {
        const char* role;
        PartLists lists;
        std::vector<int> reels;
        std::optional<int> body;
    } cases[] = {
        {"three lists", partLists({{"body", 8}, {"eye", 8}, {"mouth", 8}}), {0, 1, 2}, {}},
        {"the body is not counted", partLists({{"a", 3}, {"body", 8}, {"b", 3}, {"c", 3}}), {0, 2, 3}, 1},
        {"photo", partLists({{"a", 3}, {"body", 8}, {"b", 3}, {"c", 3}}), {0, 1, 2, 3}, {}},
        {"three long lists", partLists({{"a", 2}, {"b", 1}, {"c", 3}, {"d", 3}, {"e", 3}}), {0, 1, 2}, {}},
        {"four long lists", partLists({{"a", 2}, {"b", 3}, {"c", 3}, {"d", 3}, {"e", 3}}), {0, 1, 2, 3}, {}},
        {"two bodies", partLists({{"body", 3}, {"a", 3}, {"bodyb", 3}, {"b", 3}, {"c", 3}}), {0, 1, 3}, 2},
        {"too few lists", partLists({{"a", 3}, {"b", 3}}), {0, 1}, {}},
    };
    for (const auto& [role, lists, reels, body] : cases) {
        const ReelPlan plan = planReels(lists, role);
        EXPECT_EQ(plan.reelLists, reels) << role;
        EXPECT_EQ(plan.bodyIndex, body) << role;
    }
}

TEST(Reels, giveWhatTheyShowTheFirstBodyAndAnyOfTheRest) {
    const PartLists lists = partLists({{"a", 3}, {"body", 3}, {"b", 3}, {"c", 3}, {"d", 2}});
    Random random(1);
    // The result follows the order of the lists, not of the reels. Only "d" is left to chance, so
    // fifty rounds must yield exactly two figures.
    std::set<std::vector<std::string>> keys;
    for (int i = 0; i < 50; ++i)
        keys.insert(combineReels(lists, planReels(lists, "human"), {"a@2", "b", "c@1"}, random));
    EXPECT_EQ(keys, (std::set<std::vector<std::string>>{{"a@2", "body", "b", "c@1", "d"},
                                                        {"a@2", "body", "b", "c@1", "d@1"}}));
}

// The ticks before each field was lit.
std::vector<int> runToEnd(LightRun& run, Random& random) {
    std::vector<int> waits;
    // Each wait includes the tick that lit the field, as the counter restarts at 1. The limit
    // stops a run that lights nothing for 1000 ticks.
    for (int ticks = 1; !run.isOver() && ticks < 1000; ++ticks)
        if (run.tick(random)) waits.push_back(std::exchange(ticks, 0));
    return waits;
}

TEST(LightRuns, speedUpSlowDownAndEndAfterTheirLength) {
    const struct {
        LightRun::Start start;
        int length, end;
        std::vector<int> firstWaits, slowingWaits;
    } cases[] = {
        {{}, 41, restingPlace, {1, 42, 36, 30, 24, 18, 12, 6, 3, 3}, {9, 15, 21, 27}},
        {{}, 60, 18, {1, 42}, {9, 15, 21, 27}},
        {{2, 1, LightRun::rocket, LightRun::rocket}, 44, 5, {1, 2, 2}, {8, 14, 20, 26}},
        {{9, -1, LightRun::fastest, LightRun::fastest}, 57, 13, {1, 3, 3}, {9, 15, 21, 27}},
    };
    Random random(1);
    for (const auto& [start, length, end, firstWaits, slowingWaits] : cases) {
        SCOPED_TRACE(length);
        std::set<long> slowSteps;
        for (int round = 0; round < 100; ++round) {
            LightRun run(start, length);
            const std::vector<int> waits = runToEnd(run, random);
            // Must come before the comparison below, which would read past the end of a shorter
            // list.
            ASSERT_EQ(std::ssize(waits), length);
            ASSERT_EQ(run.place(), end);
            ASSERT_TRUE(std::equal(firstWaits.begin(), firstWaits.end(), waits.begin()));
            // Counts the waits from the start of the slowing to the end. A run that never slows
            // would add 0 and fail the check.
            slowSteps.insert(waits.end() - std::ranges::search(waits, slowingWaits).begin());
        }
        EXPECT_EQ(slowSteps, (std::set<long>{4, 5, 6}));
    }
}

TEST(LightRuns, endAlsoWhenShortenedBelowWhatTheyHaveRun) {
    Random random(1);
    LightRun run({}, 60);
    // tick() adds 1 only when a field is lit, so 50 fields have been lit, already more than the
    // new length.
    for (int steps = 0; steps < 50;) steps += run.tick(random);
    run.length = 41;
    EXPECT_EQ(runToEnd(run, random).size(), 2u);
}

TEST(LightRuns, endOnAnItemTwiceAsOftenAsOnACharacter) {
    Random random(1);
    std::map<int, int> counts;
    // Six lengths with weight 2 and fourteen with weight 1 make 26 shares, so 26000 draws give
    // about 1000 for each share.
    for (int i = 0; i < 26000; ++i) ++counts[RunLengths::draw(random)];
    EXPECT_EQ(counts.size(), 20u);
    const std::set<int> toItems{41, 44, 47, 51, 57, 59};
    for (int length = 41; length <= 60; ++length)
        EXPECT_NEAR(counts[length], toItems.contains(length) ? 2000 : 1000, 150) << length;
}

}  // namespace
}  // namespace ruxi::mini_game
