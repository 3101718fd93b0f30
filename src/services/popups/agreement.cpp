/*
 * Holds the caller's next step back until the user has accepted the agreement. askAgreement either
 * runs that step at once or puts up the short page, whose links open a long page on top of it
 * through a table of link endings. Accepting runs the callback, removes the popup and saves a
 * record, and that record is what lets later calls pass.
 */
#include "services/popups/agreement.h"

#include <array>

#include "engine/app/engine.h"
#include "engine/dialogs/house_look.h"
#include "engine/files/preferences.h"
#include "lib/config/store.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"

namespace ruxi::services {

namespace {

const char* const recordName = "agreement_and_privacy";
const std::string agreementFolder = "extlib/ruxi_services/common/";
constexpr double choiceHeight = 200, pageInset = 32;

struct LongPage {
    const char *linkEnd, *english, *chinese;
};
constexpr std::array longPages{
    LongPage{"user_agreement", "user_agreement.html", "user_agreement_zh_cn.html"},
    LongPage{"privacy_policy", "privacy_policy.html", "privacy_policy_zh_cn.html"},
    LongPage{"privacy_policy_kids", "privacy_policy_kids.html", "privacy_policy_zh_cn_kids.html"}};

Ref<Rect> addPanel(Group& parent) {
    const Ref<Rect> panel = createIn<Rect>(parent, 0, 0, 0.8 * screen().RW, 0.8 * screen().RH, 32);
    panel->strokeWidth = 12;
    panel->strokeColour = house::ink;
    return panel;
}

// Fills the panel, but for so much at its bottom.
Ref<PageView> addPageView(Group& parent, const Rect& panel, double freeBelow) {
    // With a panel 1000 high and 200 free, the view is 768 high and centred at -100. It spans -484
    // to 284, half of pageInset from the panel's top and from the free strip that begins at 300.
    return createIn<PageView>(parent, {.y = -freeBelow / 2,
                                       .width = panel.width() - 2 * pageInset,
                                       .height = panel.height() - pageInset - freeBelow,
                                       .hasBackground = false});
}

}  // namespace

void askAgreement(std::function<void()> then) {
    if (isPreferenceOn("isAgreementAndPrivacyAccepted") || !checkIfNeedsAgreementAndPrivacyPopup() ||
        Data.existsCompatibly(recordName))
        return then();
    // accept calls onAgree_ before it removes the popup and saves, so the delay lets `then` run
    // after both. The timer is not one of the popup's ctx_, since onRemove cancels those.
    create<AgreementAndPrivacyPopup>([then] { timers().start(100, then); })->popup();
}

void AgreementAndPrivacyPopup::build() {
    ServicePopup::build();
    name = "agreement";
    const Ref<Rect> panel = addPanel(selectGroup());
    webview_ = addPageView(selectGroup(), *panel, choiceHeight);
    showPage(*webview_, agreementFolder + inLanguage("popup.html", "popup_zh_cn.html"),
             [this](const std::string& url) { return openLink(url); });

    const Ref<Rect> divider =
        createIn<Rect>(selectGroup(), 0, panel->height() / 2 - choiceHeight, panel->width(), 4);
    divider->setFillColor(Colour::fromHex("98969633"));
    const Ref<Group> notNow = addChoice(*panel, -1, inLanguage("Not now", "拒绝"), "000000"),
                     agree = addChoice(*panel, 1, inLanguage("Accept", "同意"), "66c1d6");
    notNow->name = "not-now";
    agree->name = "accept";
    // Nothing is saved here, so the question comes again at the next start.
    addButton(*notNow, 0.99, [] { engine().exit(); });
    addButton(*agree, 0.99, [this] { accept(); });
}

Ref<Group> AgreementAndPrivacyPopup::addChoice(const Rect& panel, double side, const std::string& label,
                                               const char* colour) {
    // On a panel 1000 wide the centres are at -250 and 250, so two halves of 500 meet in the
    // middle.
    const Ref<Group> choice =
        createIn<Group>(selectGroup(), side * panel.width() / 4, (panel.height() - choiceHeight) / 2);
    createIn<Rect>(*choice, 0, 0, panel.width() / 2, choiceHeight)->fill = Fill::none();
    createIn<Text>(*choice,
                   {.text = label, .size = 60, .font = Font::systemBold, .colour = Colour::fromHex(colour)});
    return choice;
}

// The short page is hidden while a long one is open, so there is never a second.
bool AgreementAndPrivacyPopup::openLink(const std::string& url) {
    for (const LongPage& page : longPages) {
        // The link must stop right at the name: one ending in "user_agreement" matches, one ending
        // in "user_agreement.html" does not.
        if (!url.ends_with(page.linkEnd)) continue;
        webview_->isVisible = false;
        createIn<AgreementOrPrivacy>(*this, inLanguage(page.english, page.chinese), [this] {
            webview_->isVisible = true;
        })->popup();
        return true;
    }
    return false;
}

void AgreementAndPrivacyPopup::accept() {
    onAgree_();
    removeSelf();
    // askAgreement only tests that the record exists, not what it holds.
    Data.save(recordName, {{"agree", true}});
}

void AgreementOrPrivacy::build() {
    ServicePopup::build();
    name = page_;
    const Ref<Rect> panel = addPanel(selectGroup());
    showPage(*addPageView(selectGroup(), *panel, 0), agreementFolder + page_,
             [](const std::string&) { return false; });
    // self keeps the popup alive past removeSelf. onClose_ goes first, so the short page is
    // visible again before this one is gone.
    const auto close = [this] {
        const Ref<AgreementOrPrivacy> self = this;
        onClose_();
        removeSelf();
    };
    const Ref<ui::Button> cross =
        widget::newEasyButton(*this, ctx_, {.image = agreementFolder + "close.png", .onRelease = close});
    // The cross belongs to the popup itself and not to selectGroup(), so its place is counted in
    // screen coordinates.
    cross->x = screen().R - cross->width() / 2;
    cross->y = screen().T + cross->height() / 2;
}

}  // namespace ruxi::services
