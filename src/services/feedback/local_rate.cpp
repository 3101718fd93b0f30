/*
 * Asks whether the app is liked and leads on from the answer: to the caller's onLike, or to the
 * feedback form. create() passes each call to one shared object, so the typed input lasts from one
 * form to the next. New options replace the old ones at every prompt.
 */
#include "services/feedback/local_rate.h"

#include "engine/dialogs/alert.h"
#include "lib/config/app.h"
#include "services/feedback/texts.h"
#include "services/one_per_run.h"

namespace ruxi::services {

namespace {

constexpr std::int64_t unaskedSeconds = 5 * 86400;

bool isNewBuild() {
    // The build date is a number of the form yyyymmdd: 20300405 splits into 2030, 4 and 5. stoi()
    // throws if the text does not start with a number.
    const int date = std::stoi(buildIdentity.build_date);
    const LocalTime noon{date / 10000, date / 100 % 100, date % 100, 12};
    // Five days are 432000 seconds, counted from noon of the build day. A clock that is behind the
    // build gives a negative age, which counts as new too.
    return wallTimeMs() / 1000 - secondsSince1970(noon) <= unaskedSeconds;
}

}  // namespace

LocalRate& LocalRate::create(RateOptions options) {
    LocalRate& rate = onePerRun<LocalRate>();
    rate.showPopup(std::move(options));
    return rate;
}

void LocalRate::showPopup(RateOptions options) {
    options_ = std::move(options);
    if (isNewBuild()) return options_.onLike();
    const Platform& pf = app().pf;
    const int likeButton = (pf.isIos || pf.isMacOS) && !pf.isSimulator ? 1 : 0;
    // Both buttons start with the "not like" text, then one is overwritten. "Like" comes second on
    // iOS and macOS outside the simulator, and first elsewhere.
    std::vector<std::string> buttons(2, feedbackText("notLikeText"));
    buttons[likeButton] = feedbackText("likeText");
    showAlert({.title = feedbackText("likeOrNotText"),
               .message = feedbackText("rateUpText"),
               .buttons = std::move(buttons),
               .onAnswer =
                   [this, likeButton](std::optional<int> button) {
                       // An alert that ends without a button counts as neither answer.
                       if (button) button == likeButton ? options_.onLike() : onDislike(languageCode());
                   },
               .greenButton = likeButton});
}

void LocalRate::onDislike(const std::string& language) {
    if (form_ && !form_->isRemoved()) return;
    form_ = ruxi::create<FeedbackForm>(input_, language, options_.onDislikeCompelte);
    form_->popup();
}

void LocalRate::removeForm() {
    // form_ is emptied before the removal starts, so it no longer points to the form while that
    // runs.
    if (form_) std::exchange(form_, nullptr)->removeSelf();
}

void BaseRateView::onRateButtonPressed(const std::string& where) {
    // The shared object keeps this callback, and with it a Ref to the view, until the next prompt
    // replaces the options.
    LocalRate::create({.onLike = [self = Ref(this), where] { self->rateApp(where); }});
}

}  // namespace ruxi::services
