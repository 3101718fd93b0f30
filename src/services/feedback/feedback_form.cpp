/*
 * Builds the feedback popup from a layout file and sends what was typed. The input is shared with
 * whoever opened the form: each edit goes straight into it, and submit() writes it to storage.
 * From there the way leads through challenge() and link() to thank() or complain(). Touches on the
 * popup are stopped at submit(); complain() frees them once its alert is answered, while thank()
 * leads to close().
 */
#include "services/feedback/feedback_form.h"

#include "engine/dialogs/alert.h"
#include "lib/graphics/display.h"
#include "lib/storage/data_manager.h"
#include "lib/system/screen.h"
#include "services/feedback/texts.h"
#include "services/json_fields.h"
#include "services/server/requests.h"

namespace ruxi::services {

namespace {

const char* const inputName = "input_tmp";
const std::string ratingFolder = "extlib/ruxi_services/local_rate/";
constexpr Colour black{0, 0, 0, 1};
constexpr double labelSize = 44, fieldInset = 20;

void addBorder(Rect& rect, const char* fillColour, const char* strokeColour) {
    const Colour fill = Colour::fromHex(fillColour), stroke = Colour::fromHex(strokeColour);
    rect.tint = {};
    // The assignment returns the effect inside the rectangle's fill, so the calls below set that
    // one and not a copy. The size is passed as plain numbers: a rectangle resized later needs
    // this again.
    Effect& effect = rect.fill.effect = "filter.custom.rounded_rect";
    effect.set("wh_tiling", {rect.width(), rect.height(), 1, 1});
    effect.set("fillColor", {fill.r, fill.g, fill.b, fill.a});
    effect.set("strokeColor", {stroke.r, stroke.g, stroke.b, stroke.a});
    effect.set("stroke_corner", {3, 0});
}

// Nothing is checked here, so each key used has to name a group in both layout files.
Group& placeOf(const LayoutNode& layout, const char* key) {
    return *layout.getChild(key).as<Group>();
}

}  // namespace

// With nothing saved, loadObject() still gives an object, an empty one, to look the fields up in.
FeedbackInput FeedbackInput::load() {
    const Json saved = loadObject(inputName);
    return {textOf(saved, "content"), textOf(saved, "email"), textOf(saved, "name")};
}

void FeedbackInput::save() const {
    Data.save(inputName, {{"content", content}, {"email", email}, {"name", name}});
}

// --- What it shows

void FeedbackForm::build() {
    ServicePopup::build();
    name = "feedback";
    // Only a screen narrower than it is high takes the portrait layout; a square one takes the
    // other.
    const char* const file = screen().RW < screen().RH ? "layout_portrait.json" : "layout.json";
    const Ref<LayoutNode> layout =
        createIn<LayoutNode>(selectGroup(), ratingFolder + file)->getChild("group").as<LayoutNode>();
    layout->centering();
    layout->x = layout->y = 0;
    addTexts(*layout);
    addField(*layout);
    addSubmitButton(*layout);
    addButton(*layout->getChild("close"), 0.96, [this] { close(); });
}

void FeedbackForm::onRemove() {
    ServicePopup::onRemove();
    // The callbacks of a running request hold a bare pointer to this form, so they must not come
    // after it is gone.
    request_.cancel();
}

void FeedbackForm::addTexts(const LayoutNode& layout) {
    const LayoutRecord& room = layout.info("title");
    const Ref<Text> title =
        createIn<Text>(placeOf(layout, "title"), {.text = feedbackText("titleText", language_),
                                                  .size = labelSize,
                                                  .colour = black,
                                                  .width = room.width});
    // The text wraps at the room's width, so a long translation may become too high; this fits it
    // to both measures.
    zoomObject(*title, {room.width, room.height}, ZoomMode::clamp);
    // Anchored at its left end and moved half the room to the left: in a room 400 wide the line
    // starts at -200, however long the translation is.
    createIn<Text>(placeOf(layout, "text1"), {.text = feedbackText("contentText", language_),
                                              .x = -layout.info("text1").width / 2,
                                              .size = labelSize,
                                              .font = Font::systemBold,
                                              .colour = black})
        ->anchorX = 0;
}

void FeedbackForm::addField(const LayoutNode& layout) {
    const LayoutRecord& room = layout.info("field1");
    Group& place = placeOf(layout, "field1");
    addBorder(*createIn<Rect>(place, 0, 0, room.width, room.height), "f7f8fb", "aaaaaa");
    // The inset is taken off twice across but once down: a room of 600 by 300 leaves a box of 560
    // by 280 inside the border.
    field_ =
        createIn<TextBox>(place, {.width = room.width - 2 * fieldInset, .height = room.height - fieldInset});
    // Filled before the listener is added, so that restoring the text does not count as an edit.
    field_->setText(input_->content);
    field_->editing.add([this](const std::string& text) { input_->content = text; });
}

void FeedbackForm::addSubmitButton(const LayoutNode& layout) {
    Group& button = placeOf(layout, "submit");
    // The layout has to give the submit group a rectangle as its first child; the label takes its
    // place and size from it.
    const Ref<Rect> shape = button.child(0).as<Rect>();
    addBorder(*shape, "27c8e0", "27c8ea");
    const Ref<Text> label = createIn<Text>(button, {.text = feedbackText("submitText", language_),
                                                    .x = shape->x,
                                                    .y = shape->y,
                                                    .size = 48,
                                                    .font = Font::systemBold});
    // A tenth of the width stays free: on a shape 300 wide the label gets 270.
    zoomObject(*label, {0.9 * shape->width(), shape->height()}, ZoomMode::clamp);
    addButton(button, 0.96, [this] { submit(); });
}

// --- Sending

void FeedbackForm::submit() {
    clearKeyboardFocus();
    // Keeps a second tap from sending twice while the challenge or the request is under way.
    popupMotion_->stopReceiveTouchEvent(true);
    // Saved before anything can fail, so the text outlasts a failed attempt or the end of the
    // program.
    input_->save();
    if (input_->content.empty()) return complain("contentNotEmpty");
    const auto fail = [this] { complain("failedText"); };
    // The form arrives with the entries of the challenge; the fields of the feedback are added
    // behind them.
    const auto send = [this, fail](Form form) {
        form.insert(form.end(), {{"type", "rate"},
                                 {"name", input_->name},
                                 {"email", input_->email},
                                 {"content", input_->content}});
        request_ = link(
            {.url = urlOf(Endpoint::rate), .body = form, .onComplete = [this] { thank(); }, .onBlock = fail});
    };
    // One handle serves both stages, the challenge and then the request that send() starts, so
    // onRemove() has just one thing to cancel.
    request_ = challenge(send, fail);
}

// The text is forgotten at once: ending the program under the alert must not bring it back.
void FeedbackForm::thank() {
    // Only the content goes; name and email stay saved.
    input_->content.clear();
    input_->save();
    // The Ref keeps the form alive while the alert is open, even if its screen removes it
    // meanwhile.
    showAlert({.message = feedbackText("okText"), .onAnswer = [self = Ref(this)](std::optional<int>) {
                   self->onSent_();
                   self->field_->setText("");
                   self->close();
               }});
}

// The popup takes touches again only after the alert is answered, and the typed text is still in
// the field.
void FeedbackForm::complain(const char* textKey) {
    showAlert({.message = feedbackText(textKey), .onAnswer = [self = Ref(this)](std::optional<int>) {
                   self->popupMotion_->stopReceiveTouchEvent(false);
               }});
}

void FeedbackForm::close() {
    // The answer to an alert can come after the form was removed, and then nothing is left to
    // close.
    if (isRemoved()) return;
    clearKeyboardFocus();
    popupMotion_->onClose([this] { removeSelf(); });
    // The group sinks to half a screen height below the bottom edge: with a height of 800, its
    // origin ends 400 below. The form itself is removed by the onClose callback above.
    ctx_.transMgr.add(&selectGroup(), {.time = 250, .y = screen().B + screen().RH / 2});
}

}  // namespace ruxi::services
