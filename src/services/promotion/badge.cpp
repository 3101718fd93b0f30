/*
 * Decides by a saved record and by chance whether a badge appears, and carries out what a tap on
 * it leads to. build reads the record and, if isDue agrees, addView places the badge beyond the
 * right edge, where it waits for show. A tap goes through the gate to act, which visits an address
 * or asks for an opinion first. countUse then saves the use and hides the badge.
 */
#include "services/promotion/badge.h"

#include "engine/app/facts.h"
#include "engine/device/desktop.h"
#include "engine/display/image.h"
#include "lib/layout/layout_node.h"
#include "lib/popups/calculater.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"
#include "services/feedback/local_rate.h"
#include "services/promotion/rules.h"

namespace ruxi::services {

namespace {

constexpr int triesBeforeRating = 10, mostRatings = 4;

struct Traits {
    std::string name;  // of its folder and its record
    double firstChance;
};

Traits traitsOf(BadgeKind kind) {
    return kind == BadgeKind::rate ? Traits{"rate", 0.3} : Traits{"moreapps", 0.4};
}

}  // namespace

void Badge::build() {
    if (app().pf.isMacOS) return;
    const Traits traits = traitsOf(options_.kind);
    const Json record = loadObject(traits.name + ".data");
    times_ = countOf(record, "times");
    rate_ = numberOf(record, "rate", traits.firstChance);
    if (options_.kind == BadgeKind::rate) {
        // This is saved before the draw, so a construction counts even when no badge comes of it.
        tryTimes_ = countOf(record, "tryTimes") + 1;
        save();
    }
    if (isDue()) addView();
}

bool Badge::isDue() const {
    const ServiceConfig& switches = app().config.serviceCommon;
    if (options_.kind == BadgeKind::moreApps) return !switches.adDisabled && isLucky(rate_);
    // times_ is saved, so the fourth use ends the rate badge for good. The more-apps badge has no
    // such limit.
    return !switches.rateDisabled && tryTimes_ > triesBeforeRating && times_ < mostRatings && isLucky(rate_);
}

bool Badge::checkCanShowMoreApps() const {
    // tryTimes_ grows only for a rate badge, so the answer is false for the other kind.
    return !isShowed() && tryTimes_ > triesBeforeRating && arePromotionsEnabled();
}

void Badge::addView() {
    const std::string kind = traitsOf(options_.kind).name, folder = "extlib/ruxi_services/" + kind + "/";
    const Ref<LayoutNode> layout = createIn<LayoutNode>(*this, folder + "layout.json");
    layout->name = kind + "-badge";
    layout->centering();
    const std::string word = folder + "images/" + languageCode() + ".png";
    createIn<Image>(*layout->getChild("group/word").as<Group>(),
                    recordedSize(word) ? word : folder + "images/default.png");
    const Screen area = screen();
    layout->scale(area.W / 2048, area.W / 2048);
    // The left edge starts 0.05 of the width outside the screen. show moves the centre to 0.48
    // inside, which leaves 0.02 beyond the edge.
    layout->x = area.R + 0.55 * layout->contentWidth();
    layout->y = area.T + 3 * layout->contentHeight();
    const auto openGate = [this] { create<Calculater>([self = Ref(this)] { self->act(); }); };
    component::add<component::Button>(
        *layout, {.overScale = 0.99, .onPress = [this] { ctx_.sndMgr.tap(); }, .onRelease = openGate});
    view_ = layout;
}

void Badge::show() {
    if (view_) ctx_.transMgr.add(view_, {.time = 300, .x = screen().R - 0.48 * view_->contentWidth()});
}

void Badge::act() {
    const Ref<Badge> self = this;
    const auto visit = [self] {
        openAddress(self->options_.url.empty() ? app().settings.website : self->options_.url);
        self->countUse();
    };
    if (options_.kind == BadgeKind::moreApps) return visit();
    // A dislike counts as a use too, but opens no address.
    LocalRate::create({.onLike = visit, .onDislikeCompelte = [self] { self->countUse(); }});
}

void Badge::countUse() {
    ++times_;
    // This is half of the first chance, not of the present one: 0.3 becomes 0.15 and stays there.
    // view_ is set by now, since only its own button leads here.
    rate_ = traitsOf(options_.kind).firstChance / 2;
    save();
    view_->isVisible = false;
}

void Badge::save() const {
    Json record{{"times", times_}, {"rate", rate_}};
    if (options_.kind == BadgeKind::rate) record["tryTimes"] = tryTimes_;
    Data.save(traitsOf(options_.kind).name + ".data", record);
}

}  // namespace ruxi::services
