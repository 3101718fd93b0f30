/*
 * Joins the text and caret of a TextEdit, the words an input method is composing, and a TextLayout
 * of both together. Touches, keys and typed text go through change(), which edits, lays out again
 * and emits editing if the text differs. layOut() renews the layout and scrolls, and that
 * scrolling leads to onScroll(), which draws the lines in view, the selection and the caret.
 * Positions are bytes, and those of the layout match those of the text only while nothing is being
 * composed.
 */
#include "engine/widgets/text_box.h"

#include <algorithm>

#include "engine/device/desktop.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/touches.h"

namespace ruxi {

namespace {

constexpr double caretWidth = 4, barRoom = 20, underlineWidth = 3;

bool isEnter(const KeyEvent& event) {
    return event.keyName == "return" || event.keyName == "enter" || event.keyName == "keypad enter";
}

}  // namespace

TextBox::TextBox(TextBoxOptions options)
    : ScrollView(options.x, options.y, options.width, options.height), options_(options) {}

void TextBox::build() {
    ScrollView::build();
    // The caret is centred on the edge of a letter, so at the start of a line half of it would
    // stick out on the left.
    content().x += caretWidth;
    layOut();
}

void TextBox::onRemove() {
    ScrollView::onRemove();
    if (hasKeyboardFocus(*this)) clearKeyboardFocus();
}

void TextBox::removeListeners() {
    ScrollView::removeListeners();
    editing.clear();
    ended.clear();
    submitted.clear();
}

void TextBox::setText(const std::string& text) {
    // Doesn't go through change(), so editing isn't emitted for text set by the program.
    edit_.setText(text);
    composition_.clear();
    layOut();
}

// --- Input

bool TextBox::touch(TouchEvent& event) {
    if (event.phase == TouchPhase::began) {
        touches().setFocus(*this, event.id);
        setKeyboardFocus(*this);
    } else if (event.phase != TouchPhase::moved || !event.isFocused) {
        return true;
    }
    // The layout holds the composed words too, so a position in it may not be one in the text.
    if (!composition_.empty()) return true;
    const std::size_t position = layout_->positionAt(content().contentToLocal({event.x, event.y}));
    // The first touch sets both ends of the selection; moving the finger then drags only the
    // caret.
    change([&] { edit_.moveCaret(position, event.phase == TouchPhase::moved); });
    return true;
}

bool TextBox::onKey(const KeyEvent& event) {
    if (event.keyName == "back" && !event.isDown) clearKeyboardFocus();
    if (!event.isDown || !composition_.empty()) return true;  // an input method has the keys
    // Comes before the plain Enter below, which would add a line feed.
    if ((event.ctrl || event.command) && isEnter(event)) {
        submitted.emit();
        return true;
    }
    change([&] {
        // Asked before the shortcuts, so that Ctrl+Home and Ctrl+End move the caret. Letters do
        // nothing here; they come through onText().
        if (const std::optional<std::size_t> position = positionAfter(event))
            edit_.moveCaret(*position, event.shift);
        else if (event.ctrl || event.command)
            command(event);
        else if (isEnter(event))
            edit_.insert("\n");
        else if (event.keyName == "backspace")
            erase(layout_->neighbour(edit_.caret(), -1));
        else if (event.keyName == "delete")
            erase(layout_->neighbour(edit_.caret(), 1));
    });
    return true;
}

void TextBox::command(const KeyEvent& event) {
    const std::string& key = event.keyName;
    if ((key == "c" || key == "x") && edit_.hasSelection()) setClipboardText(edit_.selectedText());
    // Without a selection this changes nothing, as insert() returns early.
    if (key == "x") edit_.insert("");
    if (key == "v") edit_.insert(clipboardText());
    if (key == "z" && !event.shift) edit_.undo();
    if (key == "y" || (key == "z" && event.shift)) edit_.redo();
    if (key == "a") {
        // Puts the anchor at 0, and the next call leaves it there while the caret goes to the end.
        edit_.moveCaret(0);
        edit_.moveCaret(text().size(), true);
    }
}

// The selection, or else all from the caret to there.
void TextBox::erase(std::size_t upTo) {
    // If upTo is the caret itself, nothing gets selected and nothing is erased.
    if (!edit_.hasSelection()) edit_.moveCaret(upTo, true);
    edit_.insert("");
}

// Where a key takes the caret; nothing for keys that don't move it.
std::optional<std::size_t> TextBox::positionAfter(const KeyEvent& event) const {
    const std::string& key = event.keyName;
    // With 3 to 8 selected, Left goes to 3 and Right to 8 rather than one step from the caret.
    // With Shift the caret steps on and the selection changes.
    const bool dropsSelection = edit_.hasSelection() && !event.shift;
    if (key == "left") return dropsSelection ? edit_.selectionStart() : layout_->neighbour(edit_.caret(), -1);
    if (key == "right") return dropsSelection ? edit_.selectionEnd() : layout_->neighbour(edit_.caret(), 1);
    const Bounds caret = layout_->caretAt(edit_.caret());
    const Vec2 place = caret.centre();
    // One caret height above the middle of this line aims into the line above.
    if (key == "up") return layout_->positionAt({place.x, place.y - caret.height()});
    if (key == "down") return layout_->positionAt({place.x, place.y + caret.height()});
    // A point just left of the line finds its start. End uses the full width, which lies beyond
    // the longest line.
    if (key == "home") return event.ctrl ? 0 : layout_->positionAt({-1, place.y});
    if (key == "end") return event.ctrl ? text().size() : layout_->positionAt({width(), place.y});
    return std::nullopt;
}

void TextBox::onText(const std::string& text) {
    // The finished words replace the composed ones, which would otherwise be shown as well.
    composition_.clear();
    change([&] { edit_.insert(text); });
}

void TextBox::onComposition(const std::string& text) {
    // Stays out of edit_, so composing adds no undo steps and emits nothing.
    composition_ = validText(text);
    layOut();
}

void TextBox::onFocusLost() {
    // A listener of ended may remove the box while this still runs.
    const Ref<TextBox> self = this;
    stopTextInput();
    composition_.clear();
    layOut();
    ended.emit();
}

void TextBox::change(const std::function<void()>& edit) {
    const Ref<TextBox> self = this;  // a listener may remove it
    const std::string before = text();
    edit();
    layOut();
    // Moving the caret or copying leaves the text equal, and so stays silent.
    if (text() != before) editing.emit(text());
}

// --- Showing it

void TextBox::layOut() {
    if (content().isRemoved()) return;
    // Text "ab" with the caret at 1 and "x" being composed is shown as "axb", with the caret drawn
    // at 1 + 1 = 2.
    std::string shown = std::string(text()).insert(edit_.caret(), composition_);
    if (!layout_ || shown != shown_) {
        shown_ = std::move(shown);
        layout_.emplace(TextOptions{
            .text = shown_, .size = options_.size, .width = width() - barRoom, .align = TextAlign::left});
    }
    // Leads to onScroll(), so the layout has to be up to date before this.
    setContentHeight(layout_->height());
    if (!hasKeyboardFocus(*this)) return;
    const Bounds caret = layout_->caretAt(edit_.caret() + composition_.size());
    // Scrolls no more than needed. In a box 300 high scrolled to 100, a caret from 420 to 480
    // gives 480 - 300 = 180, and one from 50 to 110 gives 50.
    scrollTo(std::min(caret.yMin, std::max(scrollTop(), caret.yMax - height())));
    // Comes after the scrolling, which moves the place of the caret on the screen.
    startTextInput(content().contentTransform().apply(caret));
}

// Only the lines in view are objects, so a long text costs little more than a short one.
void TextBox::onScroll() {
    content().removeChildren();
    const bool hasFocus = hasKeyboardFocus(*this);
    const std::size_t composed = edit_.caret() + composition_.size();
    for (const TextLine& line : layout_->lines()) {
        if (line.box.yMax < scrollTop() || line.box.yMin > scrollTop() + height()) continue;
        // Marked before the words are made, so that the shade lies behind them.
        if (hasFocus) mark(line);
        createIn<Text>(content(), {.text = shown_.substr(line.start, line.end - line.start),
                                   .x = line.box.xMin,
                                   .y = line.box.centre().y,
                                   .size = options_.size,
                                   .colour = options_.colour})
            ->anchorX = 0;
    }
    if (!hasFocus) return;
    const Bounds caret = layout_->caretAt(composed);
    createIn<Rect>(content(), caret.xMin, caret.centre().y, caretWidth, caret.height())
        ->setFillColor(options_.colour);
}

// Underlines what is being composed, or else shades the selection.
void TextBox::mark(const TextLine& line) {
    const bool isUnderline = !composition_.empty();
    const TextRange range = isUnderline ? TextRange{edit_.caret(), edit_.caret() + composition_.size()}
                                        : TextRange{edit_.selectionStart(), edit_.selectionEnd()};
    for (Bounds box : layout_->boxesOf(line, range)) {
        // Keeps just the lowest 3 units of the box as the line.
        if (isUnderline) box.yMin = box.yMax - underlineWidth;
        const Ref<Rect> rect =
            createIn<Rect>(content(), box.centre().x, box.centre().y, box.width(), box.height());
        rect->setFillColor(isUnderline ? options_.colour : house::sky);
        rect->alpha = isUnderline ? 1 : 0.4;
    }
}

}  // namespace ruxi
