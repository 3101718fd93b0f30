/*
 * Covers the stage while screens change, and separately shows a spinner over a parent. The overlay
 * is found by its name in the dialog layer, so the screen that calls start() and the one that
 * calls destroy() share it without passing it on. Pending starts are counted, and callbacks for
 * the end are collected; whichever of ready() and end() comes last begins the fade. The spinner's
 * group is kept between calls and reused.
 */
#include "lib/scenes/loading.h"

#include <utility>
#include <vector>

#include "engine/dialogs/house_look.h"
#include "engine/display/image.h"
#include "engine/display/layer.h"
#include "engine/display/transitions.h"
#include "engine/display/veil.h"
#include "engine/time/timers.h"
#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/motion/animation.h"
#include "lib/scenes/spinner.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"

namespace ruxi {

namespace loading {

namespace {

constexpr double coverTime = 500, fadeDelay = 100, fadeTime = 300;

class Overlay : public Group {
  public:
    void start(Callback<> onReady) {
        // This takes back a fade that is under way. Callbacks already in onGone_ stay there and
        // run after the next fade.
        transitions().cancel(this);
        alpha = 1;
        isEnding_ = false;
        if (!onReady) return;
        ++pendingStarts_;
        // No timer of a screen: it must survive the change.
        timers().start(coverTime, [self = Ref(this), onReady = std::move(onReady)] { self->ready(onReady); });
    }

    void end(Callback<> done) {
        onGone_.push_back(std::move(done));
        // Only the first end() since the last start() may begin the fade; a later one just adds
        // its callback.
        if (!std::exchange(isEnding_, true) && !isWaiting()) fade();
    }

    bool isWaiting() const { return pendingStarts_ > 0; }

  protected:
    void build() override {
        const Screen area = screen();
        name = "loading";
        translate(area.CX, area.CY);
        constexpr double half = largestScreen / 2;
        createIn<Veil>(*this, Bounds{-half, -half, half, half}, house::paper);  // of a popup still open below
        repeatFill(*createIn<Rect>(*this, 0, 0, largestScreen, largestScreen),
                   "assets/images/bg_texture.jpg");
        // It moves, so that a long wait doesn't look like a hang.
        breath(createIn<Image>(*this, "assets/images/scene/loading/loading.png", 0, -40), 600, 0.04,
               transMgr_);
        blockTouches(*this);
    }

  private:
    // With two starts pending and end() already called, the first call lowers the count to 1, and
    // the second to 0, which begins the fade. This comes before onReady, so that onReady can call
    // start() to cancel the fade, or end() without beginning a second one.
    void ready(const Callback<>& onReady) {
        --pendingStarts_;
        if (isEnding_ && !isWaiting()) fade();
        onReady();
    }

    void fade() {
        transitions().add(this, {.time = fadeTime, .delay = fadeDelay, .alpha = 0, .onComplete = [this] {
                                     // The list is moved out and the overlay removed first, so a
                                     // callback finds isShown() false and may start a new overlay.
                                     const std::vector<Callback<>> callbacks = std::move(onGone_);
                                     removeSelf();
                                     for (const Callback<>& done : callbacks) guarded(done);
                                 }});
    }

    int pendingStarts_ = 0;  // whose callbacks are still to come
    bool isEnding_ = false;
    std::vector<Callback<>> onGone_;
    TransitionManager transMgr_;
};

// It lies above the whole stage, and below alerts.
Ref<Overlay> overlay() {
    return dialogLayer().child("loading").as<Overlay>();
}

}  // namespace

bool isShown() {
    return overlay() != nullptr;
}

void start(Callback<> onReady) {
    if (!isShown()) dialogLayer().sendToBack(createIn<Overlay>(dialogLayer()));
    overlay()->start(std::move(onReady));
}

bool isWaiting() {
    return isShown() && overlay()->isWaiting();
}

void destroy(Callback<> done) {
    if (!isShown()) return done();
    overlay()->end(std::move(done));
}

}  // namespace loading

namespace loading_sprite {

namespace {

Ref<Group> instance;
Ref<Spinner> spinner;

void make(Group& parent) {
    const Screen area = screen();
    instance = createIn<Group>(parent);
    instance->name = "loading_sprite";
    blockTouches(*addVeil(*instance, {0.2, 0.2, 0.2, 0.3}));
    spinner = createIn<Spinner>(*instance, area.CX, area.CY);
}

}  // namespace

void show(Group& parent) {
    // A group that was removed is replaced together with its spinner; otherwise the one there is
    // moves to the new parent.
    if (!instance || instance->isRemoved()) make(parent);
    parent.insert(instance);
    instance->isVisible = true;
    spinner->play();
}

void hide() {
    if (!instance) return;
    instance->isVisible = false;
    spinner->pause();
}

}  // namespace loading_sprite

}  // namespace ruxi
