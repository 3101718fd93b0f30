#pragma once

#include <string>
#include <vector>

#include "engine/display/object.h"
#include "lib/system/callback.h"

// The dialogs of two-device play. There is one at a time: a new one cancels the last.

namespace ruxi {

// Keeps a dialog open. Letting go of it closes the dialog, and no callback runs any more.
class [[nodiscard]] Dialog {
  public:
    Dialog() = default;
    explicit Dialog(Ref<DisplayObject> shown) : shown_(std::move(shown)) {}
    Dialog(Dialog&&) = default;
    Dialog& operator=(Dialog&& other) noexcept;
    ~Dialog() { close(); }

    void close();
    bool isOpen() const { return shown_ && !shown_->isRemoved(); }

  private:
    Ref<DisplayObject> shown_;
};

struct DialogButton {
    std::string label;
    Callback<> onClick;
};

struct CommonDialog {
    std::string title, content;
    std::vector<std::string> pictures;  // what it says, for a child who cannot read it
    std::string speech;                 // said until it is answered
    std::vector<DialogButton> buttons;  // one or two
    bool cancelable = false;            // by Escape, and by a tap beside it
    Callback<> onCancel;                // it was cancelled so, or another dialog took its place
};
Dialog showCommonDialog(CommonDialog dialog);

// The same with a cross and a tick for buttons.
Dialog showAskDialog(CommonDialog dialog, Callback<> onYes, Callback<> onNo = {});

// Whether to end the program: for the one screen that has no other way out.
Dialog showQuitDialog();

struct DeviceChoice {
    bool includesTvs = false;
    std::string excludedId;
    // For "Home network". Not beside a partner or a big screen: one tap would cut them off.
    bool hasSwitch = true;
    std::string speech;
    Callback<const std::string&> onSelect;  // may be a window that was promised, see Bridge
};
// The devices nearby, live. It also closes when the screen changes.
Dialog showSelectDeviceDialog(DeviceChoice choice);

// Says a text; without a voice it is shown as a toast.
void speech(const std::string& text);

// By name: "invite", "waiting", "watched", "lost", "too-long".
std::string dialogPicture(const std::string& name);

}  // namespace ruxi
