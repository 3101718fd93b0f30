/*
 * Plays ink, paint and salute effects on demand over a full-screen grid. Five buttons each make a
 * fresh effect, and play() puts it in a shared group in place of the last one and stops it after a
 * set time. The sounds of the effects are loaded when the screen is created and removed as it
 * begins to hide.
 */
#include "devtools/splats_trial.h"

#include "app/animations/color_salute.h"
#include "app/animations/splats.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/text.h"
#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/media/sound_list.h"
#include "lib/scenes/loading.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"

namespace ruxi::devtools {

using namespace animations;

void SplatsTrial::onCreate() {
    SoundLoader.dynamicLoadSounds(ScreenEffect::soundGroup);
    repeatFill(*addFullScreenColorBackground(view(), Colour{}), "assets/images/scene/game/grid.png");
    // Made before the buttons, so that effects are drawn beneath them.
    effects_ = createIn<Group>(view());

    // Indexes 0 to 4 run from CX - 600 to CX + 600; steps of 300 leave 24 between cards 276 wide,
    // before their strokes.
    const auto place = [](int index) { return Vec2{screen().CX + 300 * (index - 2), screen().B - 100}; };
    addButton("ink", place(0), [this] { play(ruxi::create<InkSplats>(*this), 6000); });
    addButton("small ink", place(1),
              [this] { play(ruxi::create<InkSplats>(*this, InkSplats::connect), 3500); });
    addButton("paint", place(2), [this] { play(ruxi::create<OilSplats>(*this), 6000); });
    addButton("small paint", place(3),
              [this] { play(ruxi::create<OilSplats>(*this, OilSplats::connect), 3500); });
    addButton("salute", place(4), [this] { play(ruxi::create<ColorSalute>(*this), 5000); });
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void SplatsTrial::addButton(const std::string& name, Vec2 place, std::function<void()> onTap) {
    const Ref<Group> button = createIn<Group>(view(), place.x, place.y);
    button->name = name;
    const Ref<Rect> card = createIn<Rect>(*button, 0, 0, 276, 110, 40);
    card->setFillColor(house::sunflower);
    card->strokeWidth = 8;
    card->strokeColour = house::ink;
    createIn<Text>(*button, {.text = name, .size = 42, .font = Font::rounded, .colour = house::ink});
    component::add<component::Button>(*button, {.onRelease = std::move(onTap)});
}

void SplatsTrial::play(const Ref<ScreenEffect>& effect, double milliseconds) {
    effects_->removeChildren();
    effects_->insert(effect);
    effect->startPlay();
    // The timer holds its own effect. If paint replaces ink after 2 seconds, the ink's timer still
    // fires at 6 and stops the ink, not the paint.
    timerMgr.setTimeout(milliseconds, [effect] { effect->stopPlay(); });
}

void SplatsTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void SplatsTrial::onHide(ScenePhase phase) {
    if (phase == ScenePhase::will) SoundLoader.removeDynamicSounds(ScreenEffect::soundGroup);
}

}  // namespace ruxi::devtools
