/*
 * Counts openings and, when a draw is won, slides in a banner that opens a larger picture. build
 * lets chooseBanner settle the turn and save the counter first, and only then looks for the
 * picture files, so a banner that lacks one still uses up its turn. createAdsView lays the picture
 * over the rest and opens the address once the gate is passed.
 */
#include "services/promotion/banners.h"

#include "engine/device/desktop.h"
#include "engine/display/image.h"
#include "lib/popups/calculater.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"
#include "services/promotion/rules.h"

namespace ruxi::services {

namespace {

const char* const counterName = "ads.data";

}  // namespace

void Ads::build() {
    if (app().pf.isAndroid || app().pf.isWin32) return;
    const Banner* const banner = chooseBanner();
    if (!banner) return;
    for (const char* file : {"a.png", "b.png", "c.png"})
        if (!recordedSize(picture(*banner, file))) return;
    showBanner(*banner);
}

// An opening that loses the draw does not count.
const Banner* Ads::chooseBanner() const {
    // Without a record the first opening makes 2. With coachNums 3, three openings have the turns
    // -1, 0 and 1, so the third is the first to draw.
    const int times = countOf(loadObject(counterName), "times", 1) + 1, turn = times - config_.coachNums;
    const bool isLost = turn > 0 && !isLucky(config_.rate);
    Data.save(counterName, {{"times", isLost ? times - 1 : times}});
    const int count = static_cast<int>(config_.advertisements.size());
    // With 3 banners and repeatTimes 2, turns 1 to 6 pass through the list twice; turn 7 gives 6 /
    // 3 = 2 and no banner. count is tested before it is used to divide.
    if (turn <= 0 || isLost || count == 0 || (turn - 1) / count >= config_.repeatTimes) return nullptr;
    return &config_.advertisements[(turn - 1) % count];
}

std::string Ads::picture(const Banner& banner, const char* file) const {
    return config_.baseImageDir + banner.name + "/" + file;
}

void Ads::showBanner(const Banner& banner) {
    const auto open = [this, banner](ui::Button& button) {
        button.isVisible = false;
        createAdsView(banner);
    };
    const Ref<ui::Button> button = widget::newEasyButton(
        *this, ctx_, {.image = picture(banner, "a.png"), .onRelease = open, .touchRange = std::nullopt});
    button->name = "banner " + banner.name;
    button->x = screen().R - button->width() / 2;
    button->y = screen().B + button->height() / 2;
    ctx_.transMgr.add(button, {.time = 500, .delay = 500, .y = screen().B - button->height() / 2});
}

Ref<Group> Ads::createAdsView(const Banner& banner) {
    const Ref<Group> view = createIn<Group>(*this);
    // Siblings that were added later would otherwise lie above the dimmer.
    if (parent()) parent()->bringToFront(this);
    addDimmer(*view);
    const Ref<Group> inner = createIn<Group>(*view, screen().CX, screen().CY);
    const Ref<Image> image = createIn<Image>(*inner, picture(banner, "c.png"));
    const auto addButton = [&](const std::string& path, Vec2 share, Callback<ui::Button&> onRelease) {
        const Ref<ui::Button> button =
            widget::newEasyButton(*inner, ctx_, {.image = path, .onRelease = onRelease});
        button->x = share.x * image->width();
        button->y = share.y * image->height();
    };
    addButton(config_.baseImageDir + "close.png", {0.45, -0.45}, [view] { Ref(view)->removeSelf(); });
    addButton(picture(banner, "b.png"), {0, 0.42}, [view, url = banner.url] {
        // The gate's callback has its own copy of the address, and the view stays until the gate
        // is passed.
        create<Calculater>([view, url] {
            view->removeSelf();
            openAddress(url);
        });
    });
    // The y given here is the start: the picture comes from half its height above and settles
    // where it stands.
    ctx_.transMgr.add(inner, {.time = 1000,
                              .transition = Easing::outElastic,
                              .y = inner->y - inner->height() / 2,
                              .kind = TransitionKind::from});
    return view;
}

}  // namespace ruxi::services
