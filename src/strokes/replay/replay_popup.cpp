/*
 * Runs a row of players one after another inside a group that can be scaled and turned, with an
 * optional panel, cross and next-step button around it. build gets the players from createPlayers
 * and listens to them; play starts the one at current_, and endPlayer moves current_ on when it is
 * done. In manual mode the next player then waits for play() or the button, otherwise endPlayer
 * starts it. The free functions before the class build the panel and cross and fade popups, with
 * touches held back meanwhile.
 */
#include "strokes/replay/replay_popup.h"

#include <cmath>
#include <utility>

#include "engine/device/events.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/touches.h"
#include "lib/config/app.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "strokes/drawing/pieces.h"

namespace ruxi {

namespace {

constexpr double pressedScale = 0.95;
// The second half of a double click on the cross would reach the button that lies under it.
constexpr double restAfterClosing = 500;

// A size of 0 or less counts as not given.
double orElse(double size, double other) {
    return size > 0 ? size : other;
}

// Goes from the given values to the popup's own; no touch gets through meanwhile.
void enter(const Ref<DisplayObject>& popup, TransitionManager& transMgr, TransitionOptions from,
           Callback<> done) {
    from.kind = TransitionKind::from;
    // The callback owns the cover, which therefore lasts as long as the transition. It is mutable
    // so that it can let go of the cover before done runs.
    from.onComplete = [cover = coverScreen(), done]() mutable {
        cover = nullptr;
        done();
    };
    transMgr.add(popup, std::move(from));
}

}  // namespace

Ref<Rect> createReplayPanel(Group& parent) {
    const Screen area = screen();
    const Ref<Rect> panel = createIn<Rect>(parent, area.CX, area.CY, area.RW, area.RH);
    panel->setFillColor(house::paper);
    blockTouches(*panel);
    return panel;
}

Ref<ui::Button> createCloseButton(Group& parent, const Rect& panel, Context& context, Callback<> onClose) {
    const Ref<ui::Button> button =
        createIn<ui::Button>(parent, {.image = "assets/images/scene/common/ui7-icon-x.png",
                                      .overScale = pressedScale,
                                      .onPress = [&context] { context.sndMgr.tap(); },
                                      .onRelease = [onClose] { onClose(); },
                                      .touchRange = {}});
    constexpr double inset = 0.7;  // of its size
    // Measured to the button's middle: one 100 wide sits 70 from the edge, which leaves a gap of
    // 20.
    button->x = panel.x + panel.width() / 2 - inset * button->width();
    button->y = panel.y - panel.height() / 2 + inset * button->height();
    return button;
}

void fadeIn(const Ref<DisplayObject>& popup, TransitionManager& transMgr, Callback<> done, double time,
            Easing curve) {
    enter(popup, transMgr, {.time = time, .transition = curve, .alpha = 0}, std::move(done));
}

void fadeOut(const Ref<DisplayObject>& popup, TransitionManager& transMgr, Callback<> done) {
    transMgr.add(
        popup,
        {.time = 200, .transition = Easing::inCirc, .alpha = 0, .onComplete = [cover = coverScreen(), done] {
             done();
             // Held back only after done, which is where callers remove the popup and uncover what
             // lies beneath.
             touches().holdBackPresses(restAfterClosing);
         }});
}

// --- The popup

void ReplayPopup::build() {
    const Screen area = screen();
    const Vec2 place = options_.place.value_or(Vec2{area.CX, area.CY});
    Ref<Rect> panel;
    if (!options_.isBare) {
        panel = createReplayPanel(*this);
        panel->x = place.x;
        panel->y = place.y;
        // The panel lies outside the scaled group, so the scale has to be multiplied into its size
        // here. It does not turn with the group either.
        panel->setSize(orElse(options_.width, area.RW) * options_.scaleValue,
                       orElse(options_.height, area.RH) * options_.scaleValue);
    }
    canvasGroup_ = createIn<Group>(*this, place.x, place.y);
    canvasGroup_->scale(options_.scaleValue, options_.scaleValue);
    canvasGroup_->rotation = options_.rotation;
    players_ = createPlayers(*canvasGroup_);
    for (const Ref<StrokePlayer>& player : players_) {
        // Each player goes behind those before it, so the first layer, the outline, stays in front
        // of the colours although it is played first.
        canvasGroup_->sendToBack(player);
        player->onStepComplete.add([this] {
            if (nextStep_) nextStep_->isVisible = true;
            onStepComplete.emit();
        });
        player->onAllComplete.add([this] { endPlayer(); });
    }
    // The popup is removed only when the fade is over; until then it is still needed on the
    // screen.
    if (panel) createCloseButton(*this, *panel, context_, [this] { onClose([this] { removeSelf(); }); });
    if (options_.manualStepButton) createNextStepButton();
    if (app().pf.isNeedToRestoreOnResume)
        resumes_ = systemEvents().subscribe([this](SystemEvent event) {
            if (event == SystemEvent::applicationResume) redraw();
        });
}

void ReplayPopup::redraw() {
    for (const Ref<StrokePlayer>& player : players_)
        for (const Ref<PlayerCanvas>& canvas : player->canvasList()) canvas->texture()->redraw();
}

void ReplayPopup::createNextStepButton() {
    nextStep_ = createIn<ui::Button>(*this, {.image = "assets/images/scene/draw/next_step.png",
                                             .overScale = pressedScale,
                                             .onPress = [this] { context_.sndMgr.tap(); },
                                             .onRelease =
                                                 [this] {
                                                     // Hidden until a step or a player ends, so a second
                                                     // press cannot skip ahead while something is being
                                                     // drawn.
                                                     nextStep_->isVisible = false;
                                                     // After a change of player the next one has not been
                                                     // started yet and needs play(); within a player the
                                                     // next step is enough.
                                                     waitsForPlayer_ ? play() : playNextStep();
                                                 },
                                             .touchRange = {}});
    nextStep_->x = screen().R - nextStep_->width() / 2;
    nextStep_->y = screen().CY;
    nextStep_->isVisible = false;
}

ReplayOptions ReplayPopup::replayOptions(int layer) const {
    return {.width = options_.width,
            .height = options_.height,
            .drawSpeed = options_.drawSpeed[layer],
            .manualStep = options_.manualStep};
}

void ReplayPopup::play() {
    waitsForPlayer_ = false;
    // With no players, or after the last one, the end is reported at once, so whoever waits for
    // onAllComplete is not left hanging.
    if (current_ < players_.size())
        players_[current_]->play();
    else
        onAllComplete.emit();
}

void ReplayPopup::endPlayer() {
    if (current_ + 1 >= players_.size()) {
        // One past the last player marks the end: playNextStep then does nothing, and play() only
        // reports completion again.
        current_ = players_.size();
        if (nextStep_) nextStep_->removeSelf();
        nextStep_ = nullptr;
        return onAllComplete.emit();
    }
    ++current_;
    if (nextStep_) nextStep_->isVisible = true;
    // Set before play(), which clears it again. In manual mode it stays set, and the button knows
    // that a new player has to be started.
    waitsForPlayer_ = true;
    if (!options_.manualStep) play();
    // Comes after play(), so without manual mode the next player is already started when listeners
    // hear of the finished one.
    onBigStepComplete.emit();
}

void ReplayPopup::playNextStep() {
    if (current_ < players_.size()) players_[current_]->playNextStep();
}

void ReplayPopup::stop() {
    for (const Ref<StrokePlayer>& player : players_) player->stop();
}

void ReplayPopup::setManualStep(bool isManual) {
    // Kept here as well as in the players, because endPlayer asks the popup's own options whether
    // to go on by itself.
    options_.manualStep = isManual;
    for (const Ref<StrokePlayer>& player : players_) player->setManualStep(isManual);
}

void ReplayPopup::showPhotos(const std::vector<PhotoRecord>& photos) {
    // Photos go in at the start of the group and stickers at its end, which puts the strokes
    // between them. Those that give no image are left out.
    for (const PhotoRecord& photo : photos)
        if (const Ref<Image> image = newPhoto(photo)) canvasGroup_->insert(0, image);
}

void ReplayPopup::showAttachments() {
    for (const AttachmentRecord& sticker : info_.attachments)
        if (const Ref<Image> image = newPlainSticker(sticker)) canvasGroup_->insert(image);
}

void ReplayPopup::addOrientationListener() {
    turns_ =
        programEvents("orientation").subscribe([this](const ProgramEvent& event) { turnTo(event.text); });
}

// A tablet's screen turns over by itself; a phone's does not.
void ReplayPopup::turnTo(const std::string& orientation) {
    // The new orientation is stored in the same step, and a repeated one ends here without a new
    // transition.
    if (std::exchange(options_.orientation, orientation) == orientation) return;
    const bool isPhone = app().pf.isPhone;
    double angle = 0;
    if (orientation == "landscapeLeft") angle = -90 * options_.orientationDir;
    if (orientation == "landscapeRight") angle = 90 * options_.orientationDir;
    if (orientation == "portrait") options_.orientationDir = 1;
    if (orientation == "portraitUpsideDown" && isPhone) angle = 180;
    // The picture keeps angle 0, but left and right now trade signs: landscapeLeft gives 90
    // instead of -90 until portrait sets the direction back to 1.
    if (orientation == "portraitUpsideDown" && !isPhone) options_.orientationDir = -1;

    // The shortest way round: from 270 to 0 it is 90 onwards, not 270 back, so the rotation ends
    // at 360 and may go on growing.
    double way = std::remainder(angle - canvasGroup_->rotation, 360);
    // Half a turn comes out as -180 or 180 depending on the start; making both 180 keeps it in one
    // direction.
    if (way == -180) way = 180;
    // A turn still under way would set the rotation too, so it is dropped and the new one starts
    // from the angle reached.
    context_.transMgr.cancel(canvasGroup_);
    context_.transMgr.add(canvasGroup_, {.time = 200, .rotation = canvasGroup_->rotation + way});
}

void ReplayPopup::moveIn(Vec2 from, Callback<> done, double time, Easing easing) {
    // The popup must already stand at its final place: from is where it starts, and it travels
    // back to where it was.
    enter(this, context_.transMgr, {.time = time, .transition = easing, .x = from.x, .y = from.y},
          std::move(done));
}

void ReplayPopup::popup(Callback<> done) {
    fadeIn(this, context_.transMgr, std::move(done));
}

void ReplayPopup::onClose(Callback<> done) {
    // The players stop before the fade, so nothing goes on drawing while the popup disappears.
    stop();
    fadeOut(this, context_.transMgr, std::move(done));
}

}  // namespace ruxi
