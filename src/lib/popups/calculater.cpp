/*
 * A pop-up that asks for the product of two small numbers and takes the answer from keys 1 to 9.
 * build() lays out the question and the keys; each key calls type(), which compares the digits so
 * far with ask_. The right answer leads to pass(), a wrong one of full length to reset() or, in
 * the strict kind, to close(). Both ways out call onClose_, but only pass() calls onPass_.
 */
#include "lib/popups/calculater.h"

#include "engine/base/random.h"
#include "engine/display/image.h"
#include "lib/system/screen.h"
#include "lib/ui/layout.h"
#include "lib/ui/widget.h"

namespace ruxi {

namespace {

const std::string calculaterPictures = "assets/images/scene/calculater/";
constexpr std::size_t mostDigits = 2;

TextOptions digitText(const std::string& text, Vec2 place, const char* colour = "#78563a") {
    return {.text = text,
            .x = place.x,
            .y = place.y,
            .size = 93,
            .font = Font::rounded,
            .colour = Colour::fromHex(colour)};
}

}  // namespace

void Calculater::build() {
    name = "calculater";
    addDimmer(*this);
    group_ = createIn<Group>(*this, screen().CX, screen().CY);
    const Ref<Image> base = createIn<Image>(*group_, calculaterPictures + "base.png");
    const Bounds box = *base->localBounds();

    const Ref<ui::Button> closeButton = widget::newEasyButton(
        *group_, ctx_, {.image = calculaterPictures + "close.png", .onRelease = [this] { close(); }});
    closeButton->x = box.xMax - 0.1 * closeButton->width();
    closeButton->y = box.yMin + 0.1 * closeButton->height();

    const Vec2 times{box.xMin + 0.36 * box.width(), box.yMin + 180},
        equals{box.xMin + 0.63 * box.width(), times.y};
    createIn<Image>(*group_, calculaterPictures + "add.png", times.x, times.y);
    createIn<Image>(*group_, calculaterPictures + "equal.png", equals.x, equals.y);
    ask(times, equals);
    addKeys({box.xMin + 60, box.yMin + 0.3 * box.height() + 45, box.xMax - 45, box.yMax - 60});
    popupMotion_.emplace(ctx_.transMgr, *this, *group_);
}

bool Calculater::canAsk(int answer) const {
    if (answer % 10 == 0) return false;  // there is no key for 0
    // Kinds other than patient want two digits and no 12: 7 times 2 is 14 and passes, 9 times 1
    // and 6 times 2 do not.
    return kind_ == Kind::patient || (answer > 9 && answer != 12);
}

void Calculater::ask(Vec2 times, Vec2 equals) {
    int first = 0, second = 0;
    // Draws again until canAsk() agrees; 5 times 2 is 10 and is refused for each kind. The largest
    // product is 27, so the answer fits into mostDigits.
    do {
        first = random().whole(2, 9);
        second = random().whole(1, 3);
    } while (!canAsk(first * second));
    ask_ = std::to_string(first * second);
    createIn<Text>(*group_, digitText(std::to_string(first), times - Vec2{93, 0}))->name = "num1";
    createIn<Text>(*group_, digitText(std::to_string(second), times + Vec2{99, 0}))->name = "num2";
    answerPlace_ = equals + Vec2{128.25, 0};
    // Also makes the first answer group, which must exist before a key can call type().
    reset();
}

void Calculater::addKeys(const Bounds& area) {
    const std::vector<GridSlot> slots = layoutSetting({.row = 3, .column = 3, .box = area}, 9);
    for (int i = 0; i < 9; ++i) {
        const std::string digit = std::to_string(i + 1);
        const Ref<ui::Button> key = widget::newEasyButton(*group_, ctx_,
                                                          {.image = calculaterPictures + "button.png",
                                                           .onRelease = [this, digit] { type(digit); },
                                                           .touchRange = {}});
        key->name = digit;
        key->x = slots[i].x;
        key->y = slots[i].y;
        key->setText(digitText(digit, {}, "#fffdf4"));
    }
}

void Calculater::type(const std::string& digit) {
    if (answer_.size() >= mostDigits) return;
    // Counts the digits before this one: the first leaves the group where it is, the second moves
    // it left by half a digit's width.
    const auto count = static_cast<double>(answer_.size());
    const Ref<Text> text = createIn<Text>(*answerGroup_, digitText(digit, {}));
    text->translate(count * text->width() - 18, -4.5);
    answerGroup_->x -= count * text->width() / 2;  // two stay in the middle together
    answer_ += digit;
    // With 14 asked, a typed 1 only waits for the next digit, 14 passes after 100, and 15 closes
    // or resets after 400, so the player can see it first.
    if (answer_ == ask_)
        ctx_.timerMgr.setTimeout(100, [this] { pass(); });
    else if (answer_.size() == ask_.size())
        ctx_.timerMgr.setTimeout(400, [this] { kind_ == Kind::strict ? close() : reset(); });
}

void Calculater::reset() {
    // A new group, since type() may have moved the old one to the left.
    if (answerGroup_) answerGroup_->removeSelf();
    answerGroup_ = createIn<Group>(*group_, answerPlace_.x, answerPlace_.y);
    answerGroup_->name = "answer";
    answer_.clear();
}

void Calculater::pass() {
    // removeSelf() may let go of the last other reference, so this one keeps the object and its
    // callbacks alive until both have run.
    const Ref<Calculater> self = this;
    removeSelf();
    onPass_();
    onClose_();
}

void Calculater::close() {
    // popupMotion_ is made at the end of build(), so this must not be called earlier. Here
    // onClose_ runs before removeSelf(), in pass() after it.
    popupMotion_->onClose([this] {
        const Ref<Calculater> self = this;
        onClose_();
        removeSelf();
    });
}

}  // namespace ruxi
