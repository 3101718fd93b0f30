/*
 * Spins the reels of a character mixer and reads off the combination they stop on. Setup builds
 * one reel for each list in the plan, and the reels get the picture of a variant through
 * createPart. The trigger gives each reel its own stop timer, while a timer that renews itself
 * repeats the spin sound at a shrinking interval. The last reel ends that sound and, once it has
 * stopped, starts the blinking that leads to showResult.
 */
#include "app/ui/scene_mini_game/slot_machine.h"

#include "app/courses/spine_partial_render.h"
#include "lib/graphics/display.h"

namespace ruxi::mini_game {

namespace {

constexpr double widthBetweenReels = 210, heightBetweenParts = 40;
constexpr double mostPartZoom = 2;
constexpr double leastGapInPair = 20;

// In ms. A random range is the most tenths of a second that are added to its minimum.
constexpr double scrollTimeMin = 5000, startScrollTimeMin = 300;
constexpr int scrollTimeRandomRange = 10, startScrollTimeRandomRange = 7;
constexpr double spinUpLag = 100, stopLag = 300;  // of each reel behind the one before it
constexpr double spinTimeMin = 80, spinTimeMax = 200;

constexpr int blinkRounds = 3;

double randomTime(double least, int range) {
    // With a minimum of 300 and a range of 7 this gives 400 to 1000 ms, in steps of 100.
    return least + 100 * random().whole(1, range);
}

// Two hands lie a whole body apart, and would have to be tiny to fit a cell. The parts of a pair
// move together as far as it takes to fit the width.
void narrowPair(const SpineRole& role, double width) {
    const std::vector<RolePart> parts = role.parts();
    if (parts.size() != 2) return;
    Ref<DisplayObject> left = parts[0].object, right = parts[1].object;
    if (left->x > right->x) std::swap(left, right);
    const auto inRole = [&](const DisplayObject& part) {
        return part.parent()->contentTransform().inverse().apply(part.contentBounds());
    };
    const double gap = inRole(*right).xMin - inRole(*left).xMax;
    // A role 500 wide in a cell of 210, with a gap of 260, moves its right part by min(290, 240) =
    // 240, which leaves the least gap of 20. The lower bound of 0 keeps a pair that already fits,
    // or whose parts are closer than that, from being pushed apart.
    right->x -= std::max(0.0, std::min(role.width() - width, gap - leastGapInPair));
}

}  // namespace

void SlotMachine::init() {
    const Ref<LayoutNode> layout = addLayout();
    indicator_ = layout->getChild("indicator");
    initPickerWheel(*layout);
    initTrigger(layout->getChild("trigger"), 90, [this] { startScroll(); });
}

void SlotMachine::initPickerWheel(LayoutNode& layout) {
    const std::size_t reelCount = plan_.reelLists.size();
    const Ref<LayoutNode> window = layout.getChild(reelCount > 3 ? "mouth2" : "mouth").as<LayoutNode>();
    // With up to three reels this is the chosen window itself, so it has to be hidden before the
    // window is shown.
    layout.getChild("mouth")->isVisible = false;
    window->isVisible = true;
    clipWithMask(*window, imagePath("mouth_mask"));

    const LayoutRecord& paper = window->info("mouth");
    // The reels share one allowance for the space between them: paper 1110 wide gives three reels
    // cells of (1110 - 210) / 3 = 300.
    const Vec2 cellSize{(paper.width - widthBetweenReels) / reelCount, paper.height / Reel::visibleCells};
    const Vec2 room = cellSize - Vec2{0, heightBetweenParts};
    const auto render = [this, room](Group& cell, const std::string& variant) {
        createPart(cell, variant, room);
    };
    for (std::size_t i = 0; i < reelCount; ++i) {
        // The layout names its slots from "1", the reels count from 0.
        Group& slot = *window->getChild(std::to_string(i + 1)).as<Group>();
        reels_.push_back(createIn<Reel>(slot, {role_.data().bones[plan_.reelLists[i]], render, cellSize},
                                        scene_.transMgr));
    }
}

void SlotMachine::createPart(Group& cell, const std::string& variant, Vec2 room) const {
    const auto part =
        createIn<SpinePartialRender>(cell, variantSkeletonFile(typeName_, variant),
                                     PartialRenderOptions{getTargetPartials(role_, variantType(variant))});
    // The pair is narrowed before the part is centred and measured, since both depend on how far
    // its halves lie apart.
    narrowPair(*part, room.x);
    part->centreContents();
    const double zoom = std::min(mostPartZoom, getObjectScaleValue({part->width(), part->height()}, room).x);
    part->scale(zoom, zoom);
}

void SlotMachine::startScroll() {
    const double spinUpTime = randomTime(startScrollTimeMin, startScrollTimeRandomRange);
    const double scrollTime = randomTime(scrollTimeMin, scrollTimeRandomRange);
    for (std::size_t i = 0; i < reels_.size(); ++i) {
        reels_[i]->spin(spinUpTime + i * spinUpLag);
        // Reel 2 gets a spin-up 200 ms longer than reel 0 and stops 600 ms later. The earliest
        // stop, at 5100 ms, comes well after the longest first spin-up of 1000 ms, and stopLag is
        // larger than spinUpLag, so this holds for the later reels too.
        scene_.timerMgr.setTimeout(scrollTime + i * stopLag, [this, i] { stopScroll(*reels_[i]); });
    }
    spinTime_ = spinTimeMax;
    // The interval shrinks from 200 to 80 ms while the reels gain speed. repeatSpinSound reads the
    // current value each time it sets its timer, so the sounds close up gradually.
    scene_.transMgr.add(this, {.time = spinUpTime, .values = {{&spinTime_, spinTimeMin}}});
    repeatSpinSound();
}

void SlotMachine::repeatSpinSound() {
    playSpinSound();
    // The handle is replaced on every round, so stopScroll clears the timer that is pending now
    // and the chain ends there.
    spinSound_ = scene_.timerMgr.setTimeout(spinTime_, [this] { repeatSpinSound(); });
}

void SlotMachine::stopScroll(Reel& reel) {
    playSound("select");
    // The last reel has the latest timer. The others stop without a callback, so complete runs
    // once for a spin.
    if (&reel != reels_.back().get()) return reel.stop({});
    scene_.timerMgr.clearTimer(spinSound_);
    reel.stop([this] { complete(); });
}

void SlotMachine::complete() {
    indicator_->isVisible = true;
    playSound("stop");
    // One stop sound has already been played above. A round numbered blinkRounds or higher stays
    // silent.
    const auto ring = [this](int round) {
        if (round < blinkRounds) playSound("stop");
    };
    blink(indicator_, 800, blinkRounds, ring, [this] {
        scene_.timerMgr.setTimeout(500, [this] { showResult({typeName_, getCurrentCombinationKey()}); });
    });
}

CombinationKey SlotMachine::getCurrentCombinationKey() const {
    std::vector<std::string> shown;
    // reels_ was filled in the order of plan_.reelLists, so the variants shown here line up with
    // the plan.
    for (const Ref<Reel>& reel : reels_) shown.push_back(reel->current());
    return combineReels(role_.data().bones, plan_, shown, random());
}

}  // namespace ruxi::mini_game
