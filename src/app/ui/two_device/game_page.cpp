/*
 * Runs the screen that the two-device games share: it builds the layers, joins the own canvas and
 * the partner's, and passes touches, signals and ticks to the Game object. Own touches go out
 * through send() before the game hears of them; the partner's arrive through the callbacks of
 * baseOptions() and are painted on otherCanvas_. A game's factory adds the canvases, so the layers
 * have to exist before it runs. isPlaying_ is the gate for most calls into the game, and stop()
 * closes it once, whichever way the round ends.
 */
#include "app/ui/two_device/game_page.h"

#include "app/connect/game_pen.h"
#include "app/ui/corner_buttons.h"
#include "engine/display/helpers.h"
#include "engine/time/frames.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
#include "lib/graphics/display.h"
#include "lib/link/dialogs.h"
#include "lib/media/sound_list.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/widget.h"
#include "strokes/sharing/data_packer.h"

namespace ruxi::two_device {

namespace {

// Spare room up to this is neither covered nor used to shift the centre. The fraction lost by
// rounding the shared size down therefore gives no strip.
constexpr double thinnestCover = 4;

// In whole units, as the two devices have told each other.
Vec2 sharedSizeWith(Vec2 partner) {
    // A partner's size of 0 or less leaves the own one in force. Own 800.6 with partner 750 gives
    // 750; with partner 0 it gives 800.
    const auto smaller = [](double own, double other) {
        return std::floor(other > 0 ? std::min(own, other) : own);
    };
    return {smaller(screen().RW, partner.x), smaller(screen().RH, partner.y)};
}

// The area hangs from the top of the screen, near the buttons.
Vec2 centreOf(Vec2 sharedSize) {
    // With a screen 1000 high and an area of 900 the centre moves up by 50. The area then spans 0
    // to 900, and the one strip from addCovers() fills the lowest 100.
    const double spare = screen().RH - sharedSize.y;
    return screen().bounds().centre() - Vec2{0, spare > thinnestCover ? spare / 2 : 0};
}

Ref<ui::Button> newPageButton(Group& parent, Context& owner, const std::string& name, Vec2 place,
                              const Callback<>& onRelease) {
    const Ref<ui::Button> button =
        widget::newEasyButton(parent, owner,
                              {.image = "assets/images/scene/connect/tutorial_draw/" + name + ".png",
                               .onRelease = [onRelease] { onRelease(); }});
    putAt(*button, place);
    button->isVisible = false;
    return button;
}

}  // namespace

// The member order matters: params() reads options_, which must have been moved in by then, and
// the sizes depend on it. baseOptions() runs while the canvases, steps_ and game_ don't exist yet,
// so its callbacks may only capture `this` and look them up when called.
GamePage::GamePage(MyScene& scene, GamePageOptions options)
    : scene_(scene),
      options_(std::move(options)),
      sharedSize_(sharedSizeWith(params().partnerScreen)),
      centre_(centreOf(sharedSize_)),
      root_(createIn<Group>(scene.view())),
      partnerPen_(connect::gamePen()),
      base_(scene, baseOptions()) {
    addLayers();
    // game_ is still empty while the factory runs, so a game's constructor must not call anything
    // here that reaches for game_. The ticks start only afterwards for the same reason.
    game_ = options_.makeGame(*this);
    ticks_ = enterFrame().subscribe([this](const FrameEvent&) { game_->tick(); });
    if (!app().pf.isNeedToRestoreOnResume) return;
    app().onResumeCustom = [this] {
        // One canvas can serve both children; its texture is then redrawn once.
        canvas_->texture()->redraw();
        if (otherCanvas_ != canvas_) otherCanvas_->texture()->redraw();
    };
}

// The resume callback and the subscriptions hold `this`, so they go before the display tree is
// taken down. With isPlaying_ false, a late callback that checks it no longer reaches the game.
GamePage::~GamePage() {
    isPlaying_ = false;
    app().onResumeCustom = nullptr;
    touches_.reset();
    releases_.reset();
    root_->removeSelf();
}

connect::BaseCustomPageOptions GamePage::baseOptions() {
    const auto tvLayout = [this] {
        return MonitorParams{.screenWH = sharedSize_, .centre = {screen().CX, screen().CY}};
    };
    // Made-up finger ids belong to the partner's strokes, so they are looked up on its canvas.
    const auto strokeUnder = [this](const TouchId& finger, int) {
        return (finger.isMadeUp() ? otherCanvas_ : canvas_)->sharedStrokeUnder(finger);
    };
    const auto onTouch = [this](const RemoteTouch& touch) {
        otherCanvas_->drawRemote(touch, partnerPen_);
        if (isPlaying_) game_->onPartnerTouch();
    };
    const auto onSignal = [this](const std::string& event, const std::string& bytes) {
        // Comes before the check of isPlaying_, so emojis still get through when the round is
        // over.
        if (event == "emoji") return options_.onEmoji(bytes);
        if (isPlaying_) return game_->onSignal(event, bytes);
        // After a lesson the partner may choose on the card for both children.
        if (options_.mode != connect::Mode::tutorial) return;
        if (event == "sync_complete") options_.onLeave();
        // The callback moves into a temporary before it is called. It outlives this page if the
        // call destroys it, and a repeated signal can't start a second round with it.
        if (event == "sync_restart") std::exchange(options_.onAgain, {})();
    };
    return {.mode = options_.mode,
            .partnerId = params().originalDeviceId,
            .tvPicture = {tvLayout, [this] { return getDrawBytesData(); }, strokeUnder},
            .onPartnerTouch = onTouch,
            .onPartnerSignal = onSignal,
            .onPartnerLost = [this] { onPartnerLost(); },
            .mayPartnerDraw = [this] { return isPlaying_ && game_->mayPartnerDraw(); }};
}

// --- Building

void GamePage::addLayers() {
    // The order of creation is the stacking order. Covers come after the canvases to hide strokes
    // beyond the shared area, and the step controls come last to stay above the mask.
    canvases_ = createIn<Group>(*root_);
    addCovers();
    underMask_ = createIn<Group>(*root_);
    undoButton_ = newPageButton(*root_, scene_, "undo", leftCorner() + Vec2{0, cornerStep}, [this] {
        if (isPlaying_) game_->onUndo();
    });
    mask_ = addVeil(*root_, {0.2, 0.2, 0.2, 0.5});
    mask_->name = "mask";
    blockTouches(*mask_);
    overMask_ = createIn<Group>(*root_);

    const auto finish = [this] {
        if (isPlaying_) game_->onFinish();
    };
    const auto leave = [this] {
        stop();
        options_.onLeave();
    };
    steps_ = createIn<connect::BaseStepController>(
        *root_, scene_, connect::BaseStepController::gameOptions(finish, leave), base_);
}

void GamePage::addCovers() {
    covers_ = createIn<Group>(*root_);
    const auto cover = [this](const Bounds& strip) {
        const Vec2 middle = strip.centre();
        createIn<Rect>(*covers_, middle.x, middle.y, strip.width(), strip.height())
            ->setFillColor(Colour::fromHex("#4A2F3A"));
    };
    // A screen of 1000 by 800 with a shared area of 900 by 760 gets a strip of 40 at the bottom
    // and one of 50 on each side. The side strips run the full height and overlap the lower one in
    // the corners.
    const Screen area = screen();
    const Vec2 spare = Vec2{area.RW, area.RH} - sharedSize_;
    if (spare.y > thinnestCover) cover({area.L, area.B - spare.y, area.R, area.B});
    if (spare.x <= thinnestCover) return;
    cover({area.L, area.T, area.L + spare.x / 2, area.B});
    cover({area.R - spare.x / 2, area.T, area.R, area.B});
}

// Each side is capped on its own, so a large factor can change the proportions. Every canvas gets
// a packer of its own, which keeps the two streams apart.
MultitouchCanvasOptions GamePage::canvasOptions(double sizeFactor) const {
    return {.width = std::min(screen().RW * sizeFactor, largestCanvas),
            .height = std::min(screen().RH * sizeFactor, largestCanvas),
            .packer = packStream()};
}

void GamePage::placeCanvas(GameCanvas& canvas) const {
    putAt(canvas, centre_);
    canvas.limitTo(sharedSize_);
}

void GamePage::useAsOwn(const Ref<GameCanvas>& canvas) {
    canvas_ = canvas;
    // Stands until useAsPartners() replaces it. Adding the partner's canvas first also puts it
    // behind this one.
    if (!otherCanvas_) otherCanvas_ = canvas;
    placeCanvas(*canvas);
    canvas->name = "canvas";
    canvas->setBrush(std::make_shared<BaseBrush>(connect::gamePen()));
    // The touch is sent first, so a signal that the game sends in answer follows the touch that
    // caused it.
    touches_ = canvas->touched.subscribe([this](const TouchEvent& event) {
        send(event);
        game_->onTouch(event.phase);
    });
    releases_ = canvas->drawReleased.subscribe([this] { game_->onFingerRelease(); });
}

void GamePage::useAsPartners(const Ref<GameCanvas>& canvas, const Colour& colour) {
    otherCanvas_ = canvas;
    placeCanvas(*canvas);
    canvas->name = "other-canvas";
    partnerPen_.setColor(colour);
}

void GamePage::addGuide(const Ref<DisplayObject>& role, Vec2 margin) {
    // Index 0 puts the guide behind canvases that were added earlier.
    canvases_->insert(0, role);
    role->name = "guide";
    if (const Ref<Group> parts = role.as<Group>()) centeringDisplayGroup(*parts);
    // A shared area of 900 by 760 with a margin of 200 by 200 leaves a box of 700 by 560.
    zoomObject(*role, sharedSize_ - margin);
    putAt(*role, centre_);
}

// The check makes a button dead after stop(), even if the game leaves it visible.
Ref<ui::Button> GamePage::addButton(const std::string& name, Vec2 place, Callback<> onRelease) {
    return newPageButton(*overMask_, scene_, name, place, [this, onRelease = std::move(onRelease)] {
        if (isPlaying_) onRelease();
    });
}

Ref<Image> GamePage::addHourglass(double top) {
    const Ref<Image> hourglass = createIn<Image>(*overMask_, dialogPicture("waiting"));
    putAt(*hourglass, {screen().CX, top + hourglass->height() / 2});
    hourglass->name = "hourglass";
    hourglass->isVisible = false;
    return hourglass;
}

// --- Playing

void GamePage::showFinish(bool isShown) {
    // Back is hidden whichever way isShown goes.
    steps_->hideBack();
    steps_->setCanGoToNextStep(isShown);
}

std::string GamePage::text(const std::string& key) const {
    return connectText(prefixOf(options_.mode), key);
}

void GamePage::announce(const std::string& key) const {
    SoundLoader.play("connect_common_tip");
    speech(text(key));
}

// Cancelling counts as the left button: both run onNo. The dialog is kept in question_ so that
// stop() can close it when the round ends under it.
void GamePage::askToFinish(Callback<> onYes, Callback<> onNo) {
    question_ = showCommonDialog({.title = text("on_finish_hint_title"),
                                  .content = text("on_finish_hint_content"),
                                  .pictures = {"assets/images/scene/connect/tutorial_draw/finish.png"},
                                  .speech = text("speech_on_finish_hint_content"),
                                  .buttons = {{text("on_finish_hint_button_left"), onNo},
                                              {text("on_finish_hint_button_right"), std::move(onYes)}},
                                  .cancelable = true,
                                  .onCancel = onNo});
}

void GamePage::closeQuestion() {
    question_.close();
    base_.closeQuestion();
}

bool GamePage::undoOwn() {
    return undo(*canvas_, "canvas_undo");
}

bool GamePage::undoPartners() {
    return undo(*otherCanvas_, "other_canvas_undo");
}

// Recorded steps are out of reach. When nothing is left, neither the canvas nor the TV is touched,
// so callers can loop until false. Each real undo sends exactly one event, named plainly "undo"
// where both children share a canvas.
bool GamePage::undo(GameCanvas& canvas, const char* tvEvent) {
    if (!canvas.hasUnrecordedSteps()) return false;
    canvas.undo();
    base_.tv().send(canvas_ == otherCanvas_ ? "undo" : tvEvent);
    return true;
}

void GamePage::send(const TouchEvent& event) {
    base_.sendTouch(event, {.place = canvas_->sharedPlace({event.x, event.y})});
}

// liftFingers() hands back the ends, and each goes through send() so that the partner gets it too.
void GamePage::endOwnStrokes() {
    for (const TouchEvent& end : canvas_->liftFingers()) send(end);
}

// Unlike endOwnStrokes(), this drops the ends that liftFingers() returns; base_ has been told to
// end all strokes just before.
void GamePage::endStrokes() {
    base_.endAllStrokes();
    canvas_->liftFingers();
}

// Two canvases give a packed pair, the own stream first, or an empty string if packing fails. The
// size check below applies to a single canvas only.
std::string GamePage::getDrawBytesData() const {
    const std::string own = endedStrokes(canvas_->packer()->stream());
    if (canvas_ != otherCanvas_)
        return packMonitorBytesData({own, endedStrokes(otherCanvas_->packer()->stream())}).value_or("");
    return own.size() > 1 ? own : "";  // one byte is only the version
}

// --- Ending

void GamePage::stop() {
    // The flag falls before anything else, so a second call returns here and callbacks set off by
    // the steps below skip the game. onStop() comes last and finds the strokes ended and the
    // dialogs closed.
    if (!std::exchange(isPlaying_, false)) return;
    ticks_.reset();
    closeQuestion();
    endStrokes();
    canvas_->setDrawable(false);
    showUndo(false);
    showFinish(false);
    game_->onStop();
}

void GamePage::end() {
    stop();
    covers_->isVisible = false;
    app().config.canConnect = true;
    // The canvases stay visible until this returns.
    options_.onEnded();
    canvases_->isVisible = false;  // the card shows the drawings now
}

void GamePage::onPartnerLost() {
    // A loss after the end, or in a game that can go on alone, changes nothing.
    if (!isPlaying_ || !game_->needsPartner()) return;
    stop();
    setMask(true);
    hideTvButton();
    base_.showLostDialog(options_.onLeave);
}

}  // namespace ruxi::two_device
