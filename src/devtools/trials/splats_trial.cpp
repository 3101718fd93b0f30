/*
 * Plays one screen effect at a time over a full-screen grid. Each button creates a fresh effect
 * and hands it to play with the time after which it is stopped. The sounds the effects share are
 * loaded when the scene is created and dropped when it is about to hide.
 */
#include "devtools/trials/splats_trial.h"

#include "app/animations/color_salute.h"
#include "app/animations/splats.h"
#include "devtools/trials/trial_button.h"
#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/media/sound_list.h"
#include "lib/scenes/loading.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

using animations::ColorSalute, animations::InkSplats, animations::OilSplats, animations::ScreenEffect;

void SplatsTrial::onCreate() {
    SoundLoader.dynamicLoadSounds(ScreenEffect::soundGroup);
    repeatFill(*addFullScreenColorBackground(view(), Colour{}), "assets/images/scene/game/grid.png");
    // Made after the backdrop and before the buttons, so that the effects lie between them.
    effects_ = createIn<Group>(view());

    // Index 2 is the middle: with a centre at 768 the five buttons stand at 168, 468, 768, 1068
    // and 1368.
    const auto place = [](int index) { return Vec2{screen().CX + 300 * (index - 2), screen().B - 100}; };
    addTrialButton(view(), "ink", place(0), [this] { play(ruxi::create<InkSplats>(*this), 6000); });
    addTrialButton(view(), "small ink", place(1),
                   [this] { play(ruxi::create<InkSplats>(*this, InkSplats::connect), 3500); });
    addTrialButton(view(), "paint", place(2), [this] { play(ruxi::create<OilSplats>(*this), 6000); });
    addTrialButton(view(), "small paint", place(3),
                   [this] { play(ruxi::create<OilSplats>(*this, OilSplats::connect), 3500); });
    addTrialButton(view(), "salute", place(4), [this] { play(ruxi::create<ColorSalute>(*this), 5000); });
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void SplatsTrial::play(const Ref<ScreenEffect>& effect, double milliseconds) {
    effects_->removeChildren();
    effects_->insert(effect);
    effect->startPlay();
    // The timer of an earlier effect is not cancelled. It holds its own Ref, so it stops that
    // effect, even after its removal, and not the one that has followed.
    timerMgr.setTimeout(milliseconds, [effect] { effect->stopPlay(); });
}

void SplatsTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void SplatsTrial::onHide(ScenePhase phase) {
    if (phase == ScenePhase::will) SoundLoader.removeDynamicSounds(ScreenEffect::soundGroup);
}

}  // namespace ruxi::devtools
