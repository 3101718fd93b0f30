/*
 * Builds the cards that interrupt or end a drive, and carries the player's choice back to the
 * caller. addLayout sets up the dimmer, the layout manager, the motion and the shared buttons, and
 * most choices end in leave, which removes the popup before it calls the choice. A build must set
 * name before addLayout, which loads the layout by it, and popUp needs the motion to exist.
 */
#include "app/car/popups/game_popup.h"

#include "app/car/popups/level_select.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/config/app.h"
#include "lib/media/sound_list.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"
#include "lib/ui/widget_helper.h"

namespace ruxi::car {

LayoutNode& GamePopup::addLayout(const std::string& cardKey, const std::string& replayKey,
                                 const std::string& levelKey) {
    addDimmer(*this);
    const Ref<Group> content = createIn<Group>(*this, screen().CX, screen().CY);
    LayoutNode& layout = uiMgr_.emplace(ctx_, *content, name).layout();
    // Brings the card's layer to the middle: with the card at (500, 300) in the layout, the layout
    // moves to (-500, -300).
    putAt(layout, {-layout.info(cardKey).x, -layout.info(cardKey).y});
    popupMotion_.emplace(ctx_.transMgr, *this, *content);

    layout.require(isPrevGallery() ? "home" : "back")->isVisible = false;
    addButton(isPrevGallery() ? "back" : "home", [this] { leave(choices_.onBack); });
    addButton(replayKey, [this] { leave(choices_.onReplay); });
    addButton(levelKey, [this] { chooseLevel(); });
    return layout;
}

void GamePopup::addButton(const std::string& key, Callback<> action) {
    uiMgr_->registerButton(key, [this, key, action] { releaseAnimate(ctx_, uiMgr_->getChild(key), action); });
}

void GamePopup::leave(const Callback<>& then) {
    // Removal may drop the last other reference, and `then` is often a member of this popup, so it
    // must be kept alive until the call returns.
    const Ref<GamePopup> self = this;
    removeSelf();
    then();
}

void GamePopup::popUp() {
    popupMotion_->popup({}, {}, {600, Easing::outElastic});
}

void GamePopup::chooseLevel() {
    // The chooser is a child of this popup and goes away with it. The choice is captured by value,
    // since it is used after that removal.
    createIn<LevelSelect>(*this, ctx_)->levelSelect.add([this](const LevelChoice& choice) {
        app().config.game.current_level = choice.levelIndex;
        leave([this, choice] { choices_.onLevel(choice.levelInfo); });
    });
}

void GamePause::build() {
    name = "play_pause";
    const LayoutNode& layout = addLayout("base", "replay", "select");
    // Sets the button on the card's right edge: a card at x 500 that is 600 wide puts it at 800.
    layout.require("close")->x = layout.info("base").x + layout.info("base").width / 2;
    for (const char* key : {"close", "play"})
        uiMgr_->registerButton(key, [this] { popupMotion_->onClose([this] { leave(choices_.onClose); }); });
    popUp();
}

void GameFail::build() {
    name = "play_fail";
    // There is no layout here, so uiMgr_ stays empty and addButton can't be used; the motion has
    // to be made by hand before popUp.
    addDimmer(*this);
    const Ref<Group> content = createIn<Group>(*this, screen().CX, screen().CY);
    const Ref<Image> card = createIn<Image>(*content, "assets/images/scene/game/fail/death.png");
    const auto restart = [this](ui::Button& button) {
        releaseAnimate(ctx_, &button, [this] { leave(choices_.onReplay); });
    };
    // The button sits 60 above the lower edge: 240 below the middle for a card 600 high.
    widget::newEasyButton(*content, ctx_,
                          {.image = "assets/images/scene/game/fail/restart.png", .onRelease = restart})
        ->y = card->height() / 2 - 60;
    popupMotion_.emplace(ctx_.transMgr, *this, *content);
    popUp();
    SoundLoader.play("car_fail");
}

}  // namespace ruxi::car
