/*
 * Keeps at most one dialog of two-device play on show. Each of the two functions that put one up
 * first clears the last with cancelCurrent(), then shows the new one and hands it to
 * makeCurrent(). That notes it in current, the state they share, together with its cancel
 * callback, and returns the handle that keeps it open.
 */
#include "lib/link/dialogs.h"

#include <utility>

#include "engine/app/engine.h"
#include "engine/dialogs/alert.h"
#include "engine/dialogs/toast.h"
#include "engine/display/layer.h"
#include "engine/sound/speech.h"
#include "lib/config/texts.h"
#include "lib/link/device_list.h"

namespace ruxi {

namespace {

struct OpenDialog {
    DisplayObject* shown = nullptr;
    Callback<> onCancel;
};
OpenDialog current;

// Ends the open dialog as cancelled. The copy is needed because removing the dialog empties
// current through the hook from makeCurrent(), and the callback would be gone with it.
void cancelCurrent() {
    while (current.shown) {  // its callback may open another
        const OpenDialog old = current;
        old.shown->removeSelf();
        old.onCancel();
    }
}

// Call it only after cancelCurrent(): it overwrites current, and an earlier cancel callback would
// be lost.
Dialog makeCurrent(const Ref<DisplayObject>& shown, Callback<> onCancel, const std::string& spoken) {
    current = {shown.get(), std::move(onCancel)};
    // Whichever way the dialog goes, current is emptied and the voice stops.
    shown->addRemovalHook([] {
        current = {};
        stopSpeaking();
    });
    if (!spoken.empty()) speech(spoken);
    return Dialog(shown);
}

}  // namespace

Dialog& Dialog::operator=(Dialog&& other) noexcept {
    // Closes the dialog held so far; merely replacing the reference would not take it off the
    // screen.
    close();
    shown_ = std::move(other.shown_);
    return *this;
}

void Dialog::close() {
    // The handle is emptied before the removal, so a second close() finds nothing to do.
    if (const Ref<DisplayObject> shown = std::exchange(shown_, nullptr)) shown->removeSelf();
}

Dialog showCommonDialog(CommonDialog dialog) {
    cancelCurrent();
    AlertOptions alert{.title = dialog.title,
                       .message = dialog.content,
                       .buttons = {},
                       .isCancellable = dialog.cancelable,
                       .onAnswer =
                           [dialog](std::optional<int> button) {
                               // No button means it was cancelled. The number is an index into
                               // dialog.buttons, so the labels below must keep that order.
                               button ? dialog.buttons[*button].onClick() : dialog.onCancel();
                           },
                       .pictures = dialog.pictures,
                       .cancelsOutside = dialog.cancelable};
    for (const DialogButton& button : dialog.buttons) alert.buttons.push_back(button.label);
    return makeCurrent(showAlert(std::move(alert)), dialog.onCancel, dialog.speech);
}

Dialog showAskDialog(CommonDialog dialog, Callback<> onYes, Callback<> onNo) {
    // The cross is button 0 and the tick button 1. Cancelling runs dialog.onCancel, not onNo.
    dialog.buttons = {{connectText("common", "button_left"), std::move(onNo)},
                      {connectText("common", "button_right"), std::move(onYes)}};
    return showCommonDialog(std::move(dialog));
}

Dialog showQuitDialog() {
    return showAskDialog({.title = connectText("system", "back_title"),
                          .content = connectText("system", "back_content"),
                          .pictures = {dialogPicture("quit")}},
                         [] { engine().exit(); });
}

Dialog showSelectDeviceDialog(DeviceChoice choice) {
    cancelCurrent();
    return makeCurrent(createIn<DeviceList>(dialogLayer(), choice), {}, choice.speech);
}

void speech(const std::string& text) {
    if (!speak(text)) showToast(text);
}

std::string dialogPicture(const std::string& name) {
    return "assets/images/scene/connect/devices/" + name + ".png";
}

}  // namespace ruxi
