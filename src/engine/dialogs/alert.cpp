#include "engine/dialogs/alert.h"

#include <algorithm>

#include "engine/device/viewport.h"
#include "engine/dialogs/house_look.h"
#include "engine/dialogs/signs.h"
#include "engine/display/image.h"
#include "engine/display/layer.h"
#include "engine/display/text.h"
#include "engine/display/touches.h"
#include "engine/display/transitions.h"
#include "engine/display/veil.h"

namespace ruxi {

namespace {

constexpr double cardWidth = 1120, padding = 80, gap = 56;
constexpr double wordHeight = 168, wordWidth = 440, signSize = 232, signScale = 1.3;
constexpr double titleSize = 68, messageSize = 56, smallestSize = 24;

// A word lies on a long button, a sign on a round one: white rim, ink ring, colour.
class AlertButton : public Group {
  public:
    AlertButton(std::string label, const Colour& colour, std::function<void()> onPress)
        : label_(std::move(label)), colour_(colour), onPress_(std::move(onPress)) {}

  protected:
    void build() override {
        const Sign* sign = findSign(label_);
        const Vec2 size = sign ? Vec2{signSize, signSize} : Vec2{wordWidth, wordHeight};
        layer(size, 0, house::shadow)->y = 8;
        layer(size, 0, house::cloud);
        const Ref<Rect> disc = layer(size, 16, sign ? sign->disc : colour_);
        disc->strokeWidth = 10;
        disc->strokeColour = house::ink;
        if (sign) {
            const Ref<Group> picture = createIn<Group>(*this);
            sign->draw(*picture);
            picture->scale(signScale, signScale);
        } else {
            write(size.x - 80);
        }
        addTouchListener([this](TouchEvent& event) { return hear(event); });
    }

  private:
    Ref<Rect> layer(Vec2 size, double inset, const Colour& colour) {
        const double width = size.x - 2 * inset, height = size.y - 2 * inset;
        const Ref<Rect> rect = createIn<Rect>(*this, 0, 0, width, height, height / 2);
        rect->setFillColor(colour);
        return rect;
    }

    void write(double room) {
        const Ref<Text> text = createIn<Text>(
            *this, {.text = label_, .size = 60, .font = Font::systemBold, .colour = house::ink});
        if (text->width() > room) text->setFontSize(std::max(smallestSize, 60 * room / text->width()));
    }

    bool hear(TouchEvent& event) {
        if (event.phase == TouchPhase::began) touches().setFocus(*this, event.id);
        const bool isInside = contentBounds().contains({event.x, event.y});
        const bool isDown = event.phase == TouchPhase::began || event.phase == TouchPhase::moved;
        xScale = yScale = isDown && isInside ? 0.95 : 1;
        if (event.phase == TouchPhase::ended && event.isFocused && isInside) onPress_();
        return true;
    }

    std::string label_;
    Colour colour_;
    std::function<void()> onPress_;
};

class Alert : public Group {
  public:
    explicit Alert(AlertOptions options) : options_(std::move(options)) {
        if (options_.buttons.empty() || options_.buttons.size() > 2)
            throw ProgramError("an alert has one or two buttons: " + options_.message);
    }

    bool isCancellable() const { return options_.isCancellable; }

    // It may come up under a finger that is drawing.
    void open() {
        touches().holdBackPresses(500);
        isVisible = true;
        const double size = scaleInWindow();
        card_->xScale = card_->yScale = 0.8 * size;
        transitions().add(card_,
                          {.time = 200, .transition = Easing::outBack, .xScale = size, .yScale = size});
    }
    void makeWay() {
        transitions().cancel(card_.get());
        isVisible = false;
    }

    void answer(std::optional<int> button) {
        const std::function<void(std::optional<int>)> onAnswer = options_.onAnswer;
        removeSelf();
        touches().endDoubleTap();
        if (onAnswer) guarded([&] { onAnswer(button); });
    }

  protected:
    void build() override;
    void onRemove() override;

  private:
    Ref<Text> write(const std::string& words, double size, Font font) {
        return createIn<Text>(*card_, {.text = words,
                                       .size = size,
                                       .font = font,
                                       .colour = house::ink,
                                       .width = cardWidth - 2 * padding});
    }
    Ref<Group> addPictures();
    double addButtons();
    void addPaper(double height);
    bool hearOutside(const TouchEvent& event);
    double scaleInWindow() const;

    AlertOptions options_;
    Ref<Group> card_;
    std::optional<TouchId> outsideTouch_;  // the last that began beside the card
    std::vector<Ref<AlertButton>> buttons_;
    Subscription resizing_;
};

// The alerts there are, the open one first.
std::vector<Ref<Alert>> alerts() {
    std::vector<Ref<Alert>> found;
    for (const Ref<DisplayObject>& child : dialogLayer().children())
        if (const Ref<Alert> alert = child.as<Alert>()) found.push_back(alert);
    return found;
}

void Alert::build() {
    isVisible = false;
    name = "alert";
    const Bounds area = viewport().visibleArea();
    const Vec2 middle = area.centre();
    createIn<Veil>(*this, area, house::shade);
    addTouchListener([this](TouchEvent& event) { return hearOutside(event); }, {.isBlocker = true});

    card_ = createIn<Group>(*this, middle.x, middle.y);
    const Ref<Text> title = write(options_.title, titleSize, Font::systemBold);
    const Ref<Text> message = write(options_.message, messageSize, Font::system);
    const double titleHeight = options_.title.empty() ? 0 : title->height() + gap / 2;
    const double buttonHeight = addButtons();
    const Ref<Group> pictures = addPictures();
    const double pictureHeight = options_.pictures.empty() ? 0 : pictures->height() + gap / 2;
    const double others = 2 * padding + pictureHeight + titleHeight + gap + buttonHeight;
    const double room = area.height() - 100 - others;
    while (message->height() > room && message->size() > smallestSize)
        message->setFontSize(message->size() * 0.9);

    const double height = others + message->height();
    const double top = padding - height / 2 + pictureHeight;
    pictures->y = padding - height / 2 + pictures->height() / 2;
    title->y = top + title->height() / 2;
    message->y = top + titleHeight + message->height() / 2;
    for (const Ref<AlertButton>& button : buttons_) button->y = height / 2 - padding - buttonHeight / 2;
    addPaper(height);
    resizing_ = resized().subscribe([this] {
        if (!isVisible) return;
        transitions().cancel(card_.get());
        card_->xScale = card_->yScale = scaleInWindow();
    });
}

// The screen below is shown smaller where the window has another shape than its layout. Words must stay
// legible.
double Alert::scaleInWindow() const {
    const Viewport &screen = viewport(), &window = windowViewport();
    const double shrunk =
        std::max(screen.visibleWidth / window.visibleWidth, screen.visibleHeight / window.visibleHeight);
    return std::min({shrunk, (screen.visibleWidth - 100) / card_->width(),
                     (screen.visibleHeight - 100) / card_->height()});
}

// Not the end of a stroke that was under way when the alert came.
bool Alert::hearOutside(const TouchEvent& event) {
    if (!options_.cancelsOutside || card_->contentBounds().contains({event.x, event.y})) return true;
    if (event.phase == TouchPhase::began) outsideTouch_ = event.id;
    if (event.phase == TouchPhase::ended && outsideTouch_ == event.id) answer({});
    return true;
}

Ref<Group> Alert::addPictures() {
    const Ref<Group> row = createIn<Group>(*card_);
    double width = 0;
    for (const std::string& path : options_.pictures) {
        const Ref<Image> picture = createIn<Image>(*row, path);
        picture->x = width + picture->width() / 2;
        width += picture->width() + gap;
    }
    row->x = -(width - gap) / 2;
    return row;
}

void Alert::addPaper(double height) {
    const Ref<Rect> paper = createIn<Rect>(*card_, 0, 0, cardWidth, height, 48);
    paper->setFillColor(house::paper);
    paper->strokeWidth = 12;
    paper->strokeColour = house::ink;
    card_->sendToBack(paper);
    const Ref<Rect> shadow = createIn<Rect>(*card_, 0, 12, cardWidth + 12, height + 12, 54);
    shadow->setFillColor(house::shadow);
    card_->sendToBack(shadow);
}

// Side by side; answers how tall the row is.
double Alert::addButtons() {
    double tallest = 0;
    const int count = static_cast<int>(options_.buttons.size());
    for (int i = 0; i < count; ++i) {
        const bool isLast = i + 1 == count;
        const Colour colour = i == options_.greenButton.value_or(count - 1) ? house::leaf : house::cloud;
        const Ref<AlertButton> button =
            createIn<AlertButton>(*card_, options_.buttons[i], colour, [this, i] { answer(i); });
        button->name = "alert-" + std::to_string(i + 1);
        if (count > 1) button->x = (isLast ? 1 : -1) * (wordWidth + gap) / 2;
        tallest = std::max(tallest, button->height());
        buttons_.push_back(button);
    }
    return tallest;
}

// The next in line opens, unless it was this one that waited.
void Alert::onRemove() {
    if (!isVisible) return;
    for (const Ref<Alert>& next : alerts()) {
        if (next == this) continue;
        next->open();
        return;
    }
}

}  // namespace

Ref<DisplayObject> showAlert(AlertOptions options) {
    const bool comesFirst = options.comesFirst;
    const Ref<Alert> alert = createIn<Alert>(dialogLayer(), std::move(options));
    if (comesFirst)
        for (const Ref<Alert>& other : alerts()) {
            if (other == alert) continue;
            other->makeWay();
            dialogLayer().bringToFront(other);
        }
    if (alerts().front() == alert) alert->open();
    return alert;
}

bool sendKeyToAlert(const KeyEvent& event) {
    const std::vector<Ref<Alert>> open = alerts();
    if (open.empty()) return false;
    // On release: otherwise the release would go to the next alert, or to the screen.
    if (event.keyName == "back" && !event.isDown && open.front()->isCancellable()) open.front()->answer({});
    return true;
}

}  // namespace ruxi
