/*
 * Keeps an edited text as whole states of text, caret and anchor, so undo and redo simply swap
 * states. Whatever comes in passes through cleaned() and leadingBytes(), which keep it valid and
 * within mostBytes.
 */
#include "engine/widgets/text_edit.h"

#include <algorithm>
#include <utility>

#include "engine/display/text_layout.h"

namespace ruxi {

namespace {

constexpr std::size_t mostUndoSteps = 100;

std::string cleaned(const std::string& raw) {
    std::string text = validText(raw);
    // Tabs become spaces before the next line would erase them. Carriage returns are erased, so
    // line ends of two characters become one.
    std::ranges::replace(text, '\t', ' ');
    std::erase_if(text, [](unsigned char byte) { return byte < ' ' && byte != '\n'; });
    return text;
}

}  // namespace

std::string leadingBytes(std::string text, std::size_t count) {
    if (text.size() <= count) return text;
    while (count > 0 && (text[count] & 0xC0) == 0x80) --count;
    // Never ends inside a character: "aé" has 3 bytes, and a count of 2 steps back to 1 and leaves
    // "a".
    text.resize(count);
    return text;
}

void TextEdit::setText(const std::string& text) {
    *this = {};
    now_.text = leadingBytes(cleaned(text), mostBytes);
    moveCaret(now_.text.size());
}

std::string TextEdit::selectedText() const {
    return now_.text.substr(selectionStart(), selectionEnd() - selectionStart());
}

void TextEdit::moveCaret(std::size_t position, bool extendsSelection) {
    now_.caret = std::min(position, now_.text.size());
    if (!extendsSelection) now_.anchor = now_.caret;
    isInWord_ = false;
}

void TextEdit::insert(const std::string& text) {
    const std::size_t start = selectionStart(), replaced = selectionEnd() - start;
    const std::string added = leadingBytes(cleaned(text), mostBytes - (now_.text.size() - replaced));
    if (added.empty() && replaced == 0) return;
    const bool isLetter = added.size() == 1 && added != " " && added != "\n";
    // Typing "cat" saves one state, before the "c"; a space then saves another.
    if (!isInWord_ || !isLetter) undo_.push_back(now_);
    if (undo_.size() > mostUndoSteps) undo_.erase(undo_.begin());
    redo_.clear();
    now_.text.replace(start, replaced, added);
    moveCaret(start + added.size());
    // Has to follow moveCaret(), which ends the word.
    isInWord_ = isLetter;
}

void TextEdit::travel(std::vector<State>& from, std::vector<State>& to) {
    if (from.empty()) return;
    to.push_back(std::exchange(now_, std::move(from.back())));
    from.pop_back();
    isInWord_ = false;
}

}  // namespace ruxi
