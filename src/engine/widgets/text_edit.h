#pragma once

#include <algorithm>
#include <cstddef>
#include <string>
#include <vector>

namespace ruxi {

// A text that is being edited: its caret, its selection and its history. Positions are
// bytes of UTF-8; the text is always valid, and holds no control characters but line feeds.
class TextEdit {
  public:
    static constexpr std::size_t mostBytes = 16 << 10;

    const std::string& text() const { return now_.text; }
    // Forgets the history, and puts the caret at the end.
    void setText(const std::string& text);

    std::size_t caret() const { return now_.caret; }
    std::size_t selectionStart() const { return std::min(now_.caret, now_.anchor); }
    std::size_t selectionEnd() const { return std::max(now_.caret, now_.anchor); }
    bool hasSelection() const { return now_.caret != now_.anchor; }
    std::string selectedText() const;

    void moveCaret(std::size_t position, bool extendsSelection = false);
    // Takes the place of the selection. What doesn't fit is cut off.
    void insert(const std::string& text);

    // The letters of one word are undone together.
    void undo() { travel(undo_, redo_); }
    void redo() { travel(redo_, undo_); }

  private:
    struct State {
        std::string text;
        std::size_t caret = 0, anchor = 0;
    };
    void travel(std::vector<State>& from, std::vector<State>& to);

    State now_;
    std::vector<State> undo_, redo_;
    bool isInWord_ = false;
};

// At most so many bytes from the start of a text, without cutting a character in two.
std::string leadingBytes(std::string text, std::size_t count);

}  // namespace ruxi
