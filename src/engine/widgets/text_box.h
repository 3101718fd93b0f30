#pragma once

#include <optional>

#include "engine/display/text_layout.h"
#include "engine/input/keys.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_edit.h"

namespace ruxi {

struct TextBoxOptions {
    double x = 0, y = 0, width = 600, height = 300;
    double size = 48;  // of the font
    Colour colour{0, 0, 0, 1};
};

// Several lines that a person types, without a background. A touch gives it the keyboard,
// Escape and clearKeyboardFocus() take it away. It works with input methods, selection,
// the clipboard (Ctrl+X, C, V) and undo (Ctrl+Z, Y).
class TextBox : public ScrollView, private KeyboardTarget {
  public:
    using Options = TextBoxOptions;
    explicit TextBox(TextBoxOptions options);

    Signal<const std::string&> editing;  // a person has changed the text
    Signal<> ended;                      // it has lost the keyboard
    Signal<> submitted;                  // Ctrl+Enter

    const std::string& text() const { return edit_.text(); }
    void setText(const std::string& text);

    void removeListeners() override;

  protected:
    void build() override;
    void onRemove() override;

  private:
    bool touch(TouchEvent& event) override;
    bool onKey(const KeyEvent& event) override;
    void onText(const std::string& text) override;
    void onComposition(const std::string& text) override;
    void onFocusLost() override;
    void onScroll() override;

    void command(const KeyEvent& event);
    void erase(std::size_t upTo);
    std::optional<std::size_t> positionAfter(const KeyEvent& event) const;
    void change(const std::function<void()>& edit);
    void layOut();
    void mark(const TextLine& line);

    TextBoxOptions options_;
    TextEdit edit_;
    std::string composition_;  // shown at the caret, not yet part of the text
    std::string shown_;
    std::optional<TextLayout> layout_;  // of shown_
};

}  // namespace ruxi
