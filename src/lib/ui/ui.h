#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/display/group.h"
#include "engine/display/text.h"
#include "lib/system/callback.h"
#include "lib/ui/button/filter.h"

// Buttons made of pictures. The whole button shrinks while it is pressed.
namespace ruxi::ui {

// One picture of a button, about the button's origin.
struct ButtonFace {
    std::string image;
    double scale = 1;
    double offsetX = 0, offsetY = 0;
};

class Button;

struct ButtonOptions {
    std::string image;              // its face …
    std::vector<ButtonFace> faces;  // … or several, back to front
    double overScale = 0.96;        // of the whole button, while it is pressed
    Callback<Button&> onPress;
    Callback<Button&> onRelease;     // released over the button: its action
    Callback<Button&> onReleaseOut;  // released elsewhere, or after another button won
    Filter filter;
    bool isManaged = false;  // yields to covers raised while it is pressed
    bool canMoved = false;   // the same for a cell of a list: it leaves to the list a finger that moves
    // The least size of the area that takes touches, about the middle of the first
    // face; it counts for the button's size. Nothing: the faces alone.
    std::optional<Vec2> touchRange = Vec2{200, 200};
};

class Button : public Group {
  public:
    using Options = ButtonOptions;
    explicit Button(ButtonOptions options) : options_(std::move(options)) {}

    bool stopReceiveTouchEvent = false;  // it looks pressed, but runs no callback

    // What is seen of it. More can be put in, and shrinks with the button.
    Group& face() { return *face_; }
    // A word in the middle.
    void setText(TextOptions text);

  protected:
    void build() override;

  private:
    void addTouchRange(Vec2 range);
    void listen();
    void tell(const Callback<Button&>& listener);

    ButtonOptions options_;
    Ref<Group> face_;
    Ref<Text> text_;
};

struct SwitchButtonOptions {
    std::vector<ButtonOptions> items;
    bool autoSwitch = true;   // letting go of any item but the last one shows the next
    bool switchMode = false;  // the next item pops up
};

// Several buttons in one place, of which one is shown. They count from 0.
class SwitchButton : public Group {
  public:
    using Options = SwitchButtonOptions;
    explicit SwitchButton(SwitchButtonOptions options) : options_(std::move(options)) {}

    int curIdx() const { return curIdx_; }
    void switchToNext();  // nothing happens on the last one
    void switchBack();    // to the first one
    void setDefault(int index);
    void setTouchable(bool isTouchable);

  protected:
    void build() override;

  private:
    SwitchButtonOptions options_;
    std::vector<Ref<Button>> items_;
    int curIdx_ = 0;
};

struct PushButtonOptions {
    std::string image, pressedImage;
    // Released over the button, released elsewhere, and cancelled.
    Callback<TouchEvent&> onPress, onRelease, onEnsure, onCancel;
};

// Shows another picture while it is held.
class PushButton : public Group {
  public:
    using Options = PushButtonOptions;
    explicit PushButton(PushButtonOptions options) : options_(std::move(options)) {}

  protected:
    void build() override;

  private:
    PushButtonOptions options_;
};

}  // namespace ruxi::ui
