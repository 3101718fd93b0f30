/*
 * Lays out the screen around what a subclass makes in fill(): paper first, then the status line,
 * so that say() already works inside fill().
 */
#include "devtools/trials/button_trial.h"

#include "devtools/trials/trial_button.h"
#include "engine/dialogs/house_look.h"
#include "lib/graphics/display.h"
#include "lib/scenes/loading.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

void ButtonTrial::onCreate() {
    rows_ = 0;
    addFullScreenColorBackground(view(), house::paper);
    status_ = createIn<Text>(
        view(), {.x = screen().CX, .y = screen().T + 80, .size = 60, .font = Font::rounded, .colour = house::ink});
    fill();
    // fill() adds its objects later than the line, which they would otherwise cover.
    view().bringToFront(status_);
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void ButtonTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void ButtonTrial::addButtonRow(const std::vector<Control>& controls) {
    constexpr double across = 300, down = 140;
    // Centres the row: three buttons start 300 left of the middle. The first row lies 100 above
    // the bottom edge, the next 240.
    Vec2 place{screen().CX - across * (controls.size() - 1) / 2, screen().B - 100 - down * rows_++};
    for (const Control& control : controls) {
        addTrialButton(view(), control.name, place, control.onTap);
        place.x += across;
    }
}

}  // namespace ruxi::devtools
