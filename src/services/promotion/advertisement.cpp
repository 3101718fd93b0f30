/*
 * Shows an icon for a cached ad and opens that ad behind a gate. build reads the cache,
 * updateOpenTimes now and then asks the server through get, and take stores a valid answer. A tap
 * runs openGate, which counts the pass, saves it, shows the ad and lets updateIcon decide whether
 * the icon stays. The counters and the ad share one record, so save writes them together.
 */
#include "services/promotion/advertisement.h"

#include <algorithm>

#include "engine/app/facts.h"
#include "engine/display/image.h"
#include "engine/net/address.h"
#include "engine/widgets/text_edit.h"
#include "lib/config/app.h"
#include "lib/config/store.h"
#include "lib/graphics/display.h"
#include "lib/motion/animation.h"
#include "lib/popups/calculater.h"
#include "lib/storage/data_manager.h"
#include "lib/system/logger.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"
#include "services/json_fields.h"
#include "services/promotion/rules.h"
#include "services/server/requests.h"

namespace ruxi::services {

namespace {

const char* const adCache = "ad.cache";
const std::string adFolder = "extlib/ruxi_services/ad/";
constexpr int mostTouches = 3, openingsPerRequest = 10;
constexpr std::size_t longestTitle = 200;

bool isValid(const Json& ad) {
    const std::initializer_list<const char*> keys = {"id", "title", "content", "url"};
    return std::ranges::none_of(keys, [&](const char* key) { return memberOf(ad, key).is_null(); });
}

}  // namespace

void Advertisement::build() {
    name = "ad-icon";
    // updateIcon can return early without touching the visibility, so the icon has to start
    // hidden.
    isVisible = false;
    const Json cache = loadObject(adCache);
    openTimes_ = countOf(cache, "open_times");
    touchTimes_ = countOf(memberOf(cache, "current"), "touch_times");
    ad_ = memberOf(cache, "ad");
    const Ref<Image> icon = createIn<Image>(*this, adFolder + "icon.png");
    icon->scale(ratio_, ratio_);
    component::add<component::Button>(
        *icon, {.onPress = [this] { ctx_.sndMgr.tap(); }, .onRelease = [this] { openGate(); }});
    updateIcon();
}

void Advertisement::save() const {
    const Json current{{"id", memberOf(ad_, "id")}, {"touch_times", touchTimes_}};
    Data.save(adCache, {{"open_times", openTimes_}, {"current", current}, {"ad", ad_}});
}

void Advertisement::updateOpenTimes() {
    // The count goes on across runs: a saved 9 becomes 10 and asks.
    if (++openTimes_ % openingsPerRequest == 0 || app().config.testMode) get();
    save();
}

void Advertisement::get() {
    if (!hasServer()) return;
    // The callback holds a reference, so the answer may come after the icon was removed;
    // updateIcon tests for that.
    link({.url = urlOf(Endpoint::ad),
          .body = {{"pkg", buildIdentity.app_id},
                   {"app", buildIdentity.share_id},
                   {"store", getTargetStore()},
                   {"lang", languageCode()},
                   {"country", countryCode()},
                   {"is_test", app().config.testMode ? "1" : "0"}},
          .onComplete =
              [self = Ref(this)](const Outcome& outcome) { self->take(decodeObject(outcome.answer.body)); },
          .onBlock = [] { Log.debug("Load ad from server error!"); }});
}

void Advertisement::take(const Json& ad) {
    // An answer that lacks one of the four fields leaves the old ad in place.
    if (!isValid(ad)) return;
    if (memberOf(ad_, "id") != memberOf(ad, "id")) {
        touchTimes_ = 0;
        updateIcon();  // still by the previous ad: the very first one shows at the next opening
    }
    // This is done for the same id too, so a changed title or address gets through while the
    // touches are kept.
    ad_ = ad;
    save();
}

void Advertisement::updateIcon() {
    if (isRemoved() || app().config.serviceCommon.adDisabled || !arePromotionsEnabled() || !isValid(ad_))
        return;
    isVisible = touchTimes_ < mostTouches;
    // A pulse can be stopped at any size, so the scale is reset before a new one starts. ratio_
    // sits on the inner image and is not lost by this.
    ctx_.transMgr.cancel(this);
    xScale = yScale = 1;
    if (touchTimes_ == 0) breath(this, 1000, 0.1, ctx_.transMgr);
}

void Advertisement::openGate() {
    const Vec2 place = worldPlace();
    create<Calculater>([self = Ref(this)] {
        // The third pass makes 3: the ad still opens, and then updateIcon hides the icon because 3
        // < 3 fails.
        ++self->touchTimes_;
        self->save();
        if (self->touchTimes_ <= mostTouches) self->showAd();
        self->updateIcon();
    })->popup({place.x, place.y});
}

void Advertisement::showAd() {
    const std::string url = textOf(ad_, "url");
    if (!isValid(ad_) || !originOf(url)) return;
    if (memberOf(ad_, "is_pop") == true) return openServerAddress(url);
    create<Webview>(leadingBytes(textOf(ad_, "title"), longestTitle), url, ratio_)->popup();
}

void Webview::build() {
    ServicePopup::build();
    name = "ad-page";
    const Screen area = screen();
    // In an area 1000 high with ratio_ 1, the bar is 200 high, centred at -400, and ends at -300.
    // The page, 800 high and centred at 100, begins right there.
    const double bar = 200 * ratio_, barY = (bar - area.RH) / 2;
    const Ref<PageView> page =
        createIn<PageView>(selectGroup(), {.y = bar / 2, .width = area.RW, .height = area.RH - bar});
    showPage(*page, url_, [](const std::string& link) {
        openServerAddress(link);
        return true;
    });
    createIn<Rect>(selectGroup(), 0, barY, area.RW, bar)->setFillColor(Colour::fromHex("69d2e7"));
    const Ref<Text> title = createIn<Text>(
        selectGroup(), {.text = title_, .y = barY, .size = 80 * ratio_, .font = Font::systemBold});
    // One bar's width is left for the square back button, and as much on the other side so that
    // the title stays centred.
    zoomObject(*title, {area.RW - 2 * bar, bar}, ZoomMode::clamp);

    const Ref<Group> back = createIn<Group>(selectGroup(), (bar - area.RW) / 2, barY);
    back->name = "back";
    createIn<Rect>(*back, 0, 0, bar, bar)->fill = Fill::none();
    createIn<Image>(*back, adFolder + "back.png")->scale(ratio_, ratio_);
    addButton(*back, 0.96, [this] { removeSelf(); });
}

}  // namespace ruxi::services
