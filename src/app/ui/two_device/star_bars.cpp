/*
 * Turns two scores into bars that fill together, then brings a cup to the better side. The
 * constructor fixes the shares and places the hidden cup, and play() animates towards them. A
 * drawing without a score gets no bar, not even the grey one.
 */
#include "app/ui/two_device/star_bars.h"

#include <algorithm>

#include "engine/display/image.h"

namespace ruxi::two_device {

namespace {

constexpr double bonus = 0.05, leastGap = 0.05, stepDelay = 200, stepTime = 300;

Ref<Container> createStars(Group& slot, const std::string& picture, Vec2 size) {
    createIn<Image>(slot, picture)->setFillColor(Colour::fromHex("#aeaeae"));
    // A window of no width at the left edge of the slot, with the gold picture set to lie over the
    // grey one; widening it uncovers the gold from left to right.
    const Ref<Container> bar = createIn<Container>(slot, -size.x / 2, 0.0, 0.0, size.y);
    bar->anchorX = 0;
    createIn<Image>(*bar, picture, size.x / 2, 0.0)->setFillColor(Colour::fromHex("#ffcc19"));
    return bar;
}

}  // namespace

std::array<double, 2> starShares(const Scores& scores) {
    const auto shown = [](std::optional<double> score) { return score ? std::min(*score + bonus, 1.0) : 0; };
    double a = shown(scores[0]), b = shown(scores[1]);
    double& smaller = a < b ? a : b;
    if (std::abs(a - b) < leastGap) smaller = std::max(smaller - leastGap, 0.0);
    return {a, b};
}

StarBars::StarBars(LayoutNode& card, const std::string& picture, const Scores& scores)
    : shares_(starShares(scores)), fullWidth_(card.info("stars1").width), reward_(card.require("reward")) {
    for (std::size_t i = 0; i < bars_.size(); ++i) {
        const std::string slot = "stars" + std::to_string(i + 1);
        if (scores[i])
            bars_[i] = createStars(*card.require<Group>(slot), picture, {fullWidth_, card.info(slot).height});
    }
    card.require<Group>(shares_[0] < shares_[1] ? "reward2" : "reward1")->insertNeutral(reward_);
    reward_->isVisible = false;
}

void StarBars::play(TransitionManager& transMgr, Callback<> done) const {
    const Ref<Container> first = bars_[0] ? bars_[0] : bars_[1];
    if (!first) return done();
    const auto showReward = [&transMgr, reward = reward_, done] {
        reward->isVisible = true;
        reward->alpha = 0;
        reward->xScale = reward->yScale = 2;
        transMgr.add(reward, {.time = stepTime,
                              .delay = stepDelay,
                              .transition = Easing::outExpo,
                              .xScale = 1,
                              .yScale = 1,
                              .alpha = 1,
                              .onComplete = [done] { done(); }});
    };
    for (std::size_t i = 0; i < bars_.size(); ++i) {
        if (!bars_[i]) continue;
        TransitionOptions filling{.time = stepTime, .delay = stepDelay, .width = fullWidth_ * shares_[i]};
        // Both bars take the same time, so the first one present brings the cup for both, and done
        // is called once.
        if (bars_[i] == first) filling.onComplete = showReward;
        transMgr.add(bars_[i], std::move(filling));
    }
}

}  // namespace ruxi::two_device
