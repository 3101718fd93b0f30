/*
 * Shows one physics exhibit at a time below a row of controls: one switches the outlines on and
 * off, and each row of the exhibits table has its own. Such a control calls open, which empties
 * exhibit_ and lets the function of that row fill it again, so pressing the current one starts it
 * afresh. Hiding the scene empties exhibit_ too.
 */
#include "devtools/physics_trial.h"

#include "devtools/playground.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/text.h"
#include "lib/graphics/display.h"
#include "lib/scenes/loading.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

// A further exhibit needs only a row in the table below, since onCreate makes the controls from
// it.
struct Exhibit {
    const char* control;
    PhysicsTrial::Open open;
};

// Each gets a control of its name. The page opens on the first.
constexpr Exhibit exhibits[] = {
    {"sample", [](Group& parent, Context&) { createIn<Playground>(parent); }},
};

constexpr double controlWidth = 196, controlHeight = 92, controlGap = 18;

}  // namespace

void PhysicsTrial::onCreate() {
    addFullScreenColorBackground(view(), house::paper);
    // A group of its own, so that emptying it leaves the background, the outlines and the controls
    // in place.
    exhibit_ = createIn<Group>(view());
    outlines_ = createIn<physics::Outlines>(view());
    outlines_->isVisible = false;

    int place = 0;
    addControl("outlines", place++, [this] { outlines_->isVisible = !outlines_->isVisible; });
    // The handlers keep references to rows of the table, which is static and so outlives the
    // scene.
    for (const Exhibit& exhibit : exhibits)
        addControl(exhibit.control, place++, [this, &exhibit] { open(exhibit.open); });
    open(exhibits[0].open);
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void PhysicsTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void PhysicsTrial::onHide(ScenePhase phase) {
    // Its world must have stopped before the next screen can start one.
    if (phase == ScenePhase::will) exhibit_->removeChildren();
}

void PhysicsTrial::addControl(const std::string& name, int place, std::function<void()> action) {
    // The centre of the control: place 0 is at L + 134, and each further one lies 214 to the
    // right.
    const double x = screen().L + (controlWidth + controlGap) * place + 2 * controlGap + controlWidth / 2;
    const Ref<Group> control = createIn<Group>(view(), x, screen().T + controlHeight);
    control->name = name;
    const Ref<Rect> face = createIn<Rect>(*control, 0, 0, controlWidth, controlHeight, 32);
    face->strokeWidth = 8;
    face->strokeColour = house::ink;
    createIn<Text>(*control, {.text = name, .size = 40, .font = Font::rounded, .colour = house::ink});
    control->addTouchListener([this, action = std::move(action)](TouchEvent& event) {
        // Acts as soon as the finger comes down; the later phases of the touch are not consumed.
        if (event.phase != TouchPhase::began) return false;
        sndMgr.tap();
        action();
        return true;
    });
}

void PhysicsTrial::open(Open exhibit) {
    // The old exhibit must go before the new one is made, for the reason given in onHide.
    exhibit_->removeChildren();
    exhibit(*exhibit_, *this);
}

}  // namespace ruxi::devtools
