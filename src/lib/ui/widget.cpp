/*
 * Builds the buttons that screens share. easy() prepares the options of them all: it sets the
 * pressed scale and puts the owner's tap sound before the caller's onPress. The two-picture kinds
 * join two such buttons in a SwitchButton. The callbacks hold the owner by reference, so it has to
 * outlive the buttons.
 */
#include "lib/ui/widget.h"

#include <memory>

namespace ruxi::widget {

namespace {

constexpr double confirmTime = 4500;

ui::ButtonOptions easy(Context& owner, ui::ButtonOptions options) {
    options.overScale = 0.95;
    // The capture copies the caller's onPress before the member is overwritten, so the caller's
    // handler still runs, right after the sound.
    options.onPress = [&owner, onPress = options.onPress](ui::Button& button) {
        owner.sndMgr.tap();
        onPress(button);
    };
    return options;
}

}  // namespace

Ref<ui::Button> newEasyButton(Group& parent, Context& owner, ui::ButtonOptions options) {
    return createIn<ui::Button>(parent, easy(owner, std::move(options)));
}

Ref<ui::SwitchButton> newNeedToConfirmButton(Group& parent, Context& owner, const std::string& image,
                                             const std::string& confirmImage, Callback<> onConfirm) {
    // The face that asks counts from the moment it is shown.
    const auto waiting = std::make_shared<Ref<Timer>>();
    const auto ask = [&owner, waiting](ui::Button& button) {
        // An earlier showing may still have its timer; left alone, it would turn the new face back
        // before its own 4500 ms are over.
        owner.timerMgr.clearTimer(*waiting);
        // The timer holds the whole button by a Ref, so it is still there to be switched back when
        // the time is up.
        const Ref<ui::SwitchButton> whole = Ref<Group>(button.parent()).as<ui::SwitchButton>();
        *waiting = owner.timerMgr.setTimeout(confirmTime, [whole] { whole->switchBack(); });
    };
    return createIn<ui::SwitchButton>(
        parent, {.items = {easy(owner, {.image = image, .onRelease = ask}),
                           easy(owner, {.image = confirmImage, .onRelease = [onConfirm] { onConfirm(); }})},
                 .switchMode = true});
}

Ref<ui::SwitchButton> newSwitchButton(Group& parent, Context& owner, const std::string& image,
                                      const std::string& secondImage, Callback<> onRelease,
                                      Callback<> onSecondRelease) {
    return createIn<ui::SwitchButton>(
        parent, {.items = {easy(owner, {.image = image, .onRelease = [onRelease] { onRelease(); }}),
                           easy(owner, {.image = secondImage,
                                        .onRelease = [onSecondRelease] { onSecondRelease(); }})}});
}

}  // namespace ruxi::widget
