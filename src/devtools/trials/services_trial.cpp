/*
 * Puts up a grid of controls, each of which tries one service and shows the outcome on a shelf or
 * in a line of text. Every action empties both through clearedShelf before it shows anything, so
 * results do not pile up. Requests to the server answer later, through callbacks that write the
 * line or fill the shelf. The transfers behind them live from onCreate until the scene is about to
 * hide.
 */
#include "devtools/trials/services_trial.h"

#include "engine/dialogs/house_look.h"
#include "engine/files/file.h"
#include "lib/config/app.h"
#include "lib/scenes/loading.h"
#include "lib/storage/data_manager.h"
#include "lib/ui/component/button.h"
#include "services/feedback/local_rate.h"
#include "services/promotion/advertisement.h"
#include "services/promotion/badge.h"
#include "services/promotion/banners.h"
#include "services/server/audit_buttons.h"
#include "strokes/records/draw_data_pack.h"

namespace ruxi::devtools {

using services::Ads, services::Advertisement, services::Badge, services::BadgeKind, services::BaseRateView,
    services::Listing, services::createAuditButtons;

namespace {

// Only passes the text it is given to the callback, so that a press on the rate button ends in a
// line on this scene.
class RateView : public BaseRateView {
  public:
    explicit RateView(Callback<const std::string&> onRate) : onRate_(std::move(onRate)) {}

  private:
    void rateApp(const std::string& where) override { onRate_(where); }
    Callback<const std::string&> onRate_;
};

}  // namespace

void ServicesTrial::onCreate() {
    // Set before the transfers and the controls are made, so that they already find test mode on.
    app().config.testMode = true;
    transfers_.emplace();
    transfers_->setLoadingParams(view(), {768, 1500});
    controls_ = createIn<Group>(view());
    said_ = createIn<Text>(view(),
                           {.x = 768, .y = 1300, .size = 64, .font = Font::rounded, .colour = house::ink});
    shelf_ = createIn<Group>(view());
    addControl("prompt", [this] {
        // The press is made in code right after the view is created, so the control shows the
        // outcome without a second touch.
        createIn<RateView>(clearedShelf(), [this](const std::string& text) {
            say(text);
        })->onRateButtonPressed("liked");
    });
    addControl("ad", [this] { showAd(); });
    addControl("banner", [this] { showBanner(); });
    addControl("moreapps", [this] { showBadge(false); });
    addControl("rate", [this] { showBadge(true); });
    addControl("audit", [this] {
        withNewest([this](const Listing& listing) {
            // The shelf is cleared again because the answer comes later, when another control may
            // have filled it. front needs no test here: withNewest passes on only listings that
            // have items.
            createAuditButtons(*createIn<Group>(clearedShelf(), 768, 1500), 0, listing.items.front());
        });
    });
    addControl("older-upload", [this] { uploadNewest(); });
    addControl("older-download", [this] {
        withNewest([this](const Listing& listing) {
            transfers_->requestJson(
                listing.thumbUrl, listing.items.front(), [this] { say("downloaded"); },
                [this] { say("failed"); });
        });
    });
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void ServicesTrial::onHide(ScenePhase phase) {
    // The callbacks given to the transfers capture this scene, so the transfers end before it
    // does.
    if (phase == ScenePhase::will) transfers_.reset();
}

void ServicesTrial::addControl(const std::string& name, Callback<> onRelease) {
    // The controls made so far give the place of the next, so nothing else may be put in this
    // group. Index 0 lands at (478, 440), 1 at (1058, 440), 2 at (478, 650) and 7 at (1058, 1070).
    const int index = controls_->count();
    const Ref<Group> control =
        createIn<Group>(*controls_, 768 + (index % 2 ? 290 : -290), 440 + index / 2 * 210);
    control->name = name;
    const Ref<Rect> plate = createIn<Rect>(*control, 0, 0, 520, 150, 60);
    plate->setFillColor(house::sunflower);
    plate->strokeWidth = 8;
    plate->strokeColour = house::ink;
    createIn<Text>(*control, {.text = name, .size = 56, .font = Font::rounded, .colour = house::ink});
    component::add<component::Button>(*control, {.onRelease = [onRelease] { onRelease(); }});
}

Group& ServicesTrial::clearedShelf() {
    say("");
    shelf_->removeChildren();
    return *shelf_;
}

// The very first ad shows only when the icon is next refreshed.
void ServicesTrial::showAd() {
    const Ref<Advertisement> icon = createIn<Advertisement>(clearedShelf(), {.x = 768, .y = 1550});
    icon->updateOpenTimes();
    // Tries twice a second until the icon shows. The test for removal matters as well: clearing
    // the shelf takes the icon away, and it might then never become visible. The captured Ref
    // keeps the icon alive between the checks.
    timerMgr.peroidCheck(
        500,
        [icon] {
            icon->updateIcon();
            return icon->isVisible || icon->isRemoved();
        },
        [] {});
}

void ServicesTrial::showBanner() {
    createIn<Ads>(
        clearedShelf(),
        {.rate = 1, .repeatTimes = 1'000'000, .advertisements = {{"sample", app().settings.website}}});
}

void ServicesTrial::showBadge(bool isRate) {
    // The odds are stored before the badge is created, so that they are in place by the time it is
    // shown. The file and the kind must be chosen by the same flag. Whatever was saved under that
    // name is replaced.
    Data.save(isRate ? "rate.data" : "moreapps.data", {{"rate", 1}, {"tryTimes", 10}});
    createIn<Badge>(clearedShelf(), {.kind = isRate ? BadgeKind::rate : BadgeKind::moreApps})->show();
}

void ServicesTrial::withNewest(Callback<const Listing&> then) {
    clearedShelf();
    transfers_->requestNewest([this, then](const Listing& listing) {
        // An empty listing ends here, so the callers may take the first item without asking.
        listing.items.empty() ? say("nothing is shared") : then(listing);
    });
}

void ServicesTrial::uploadNewest() {
    clearedShelf();
    const SavedDrawings drawings;
    // Leaves before front is called, which an empty list does not allow.
    if (drawings.all().empty()) return say("nothing is drawn");
    const SavedDrawing& drawing = drawings.all().front();
    std::vector<std::string> extras;
    // Only files that exist are sent along: a drawing without 2.png goes with the other two.
    for (const char* name : {streamFile, "1.png", "2.png"})
        if (fileExists(drawing.dataDir + name)) extras.push_back(drawing.dataDir + name);
    transfers_->upload(
        drawing, extras, [this] { say("uploaded"); }, [this] { say("failed"); });
}

}  // namespace ruxi::devtools
