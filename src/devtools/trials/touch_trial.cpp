/*
 * Builds a touch playground section by section from create() and reports what was touched through
 * one text line. The order of the sections matters: said_ comes first because the handlers write
 * to it, field_ is there before the sticker row is given it, and the slider manager is set before
 * a sticker can be placed. A sticker pulled from the row becomes a new object in field_, and the
 * same drag ends by making it the slider's target.
 */
#include "devtools/trials/touch_trial.h"

#include "engine/dialogs/house_look.h"
#include "engine/display/image.h"
#include "engine/display/touches.h"
#include "lib/start/logo.h"
#include "lib/ui/component/button.h"
#include "lib/ui/component/managed_button.h"
#include "lib/ui/picker_view.h"

namespace ruxi::devtools {

namespace {

// Rects are placed by their middle, so a card at x 768 with width 1456 reaches from 40 to 1496.
Ref<Rect> card(Group& group, double x, double y, double width, double height, const Colour& colour = {}) {
    const Ref<Rect> rect = createIn<Rect>(group, x, y, width, height, 40);
    rect->setFillColor(colour);
    rect->strokeWidth = 8;
    rect->strokeColour = house::ink;
    return rect;
}

constexpr double stickerSize = 180;
const std::string stickers = "assets/images/scene/draw/export/pasters/";

// The name is a bare file name without folder or ending, and it has to match a picture in the
// sticker folder.
Ref<Image> addPicture(Group& group, const std::string& name) {
    const Ref<Image> image = createIn<Image>(group, stickers + name + ".png");
    // The longer side becomes 180 and the shorter one follows: a picture of 360 by 240 gets the
    // factor 0.5 and ends as 180 by 120.
    const double factor = stickerSize / std::max(image->width(), image->height());
    image->scale(factor, factor);
    return image;
}

// A sticker on the field, with a ring while the slider is for it.
class TrialSticker : public Group, public ScaleTarget {
  public:
    explicit TrialSticker(std::string picture) : picture_(std::move(picture)) {}

    // Maps the slider value to a scale around 1: 0 gives 1, 1 gives 1.6 and -0.5 gives 0.7.
    // getScaleValue() is the exact inverse and reads xScale alone, so both axes have to be set
    // together.
    void setScaleValue(double value) override { xScale = yScale = 1 + value * 0.6; }
    double getScaleValue() const override { return (xScale - 1) / 0.6; }
    void setOutlineVisible(bool isVisible) override { ring_->isVisible = isVisible; }

  protected:
    // The suffix keeps a placed "snail sticker" apart from the row's cell "snail" when objects are
    // looked up by name.
    void build() override {
        name = picture_ + " sticker";
        // Made before the picture so that it lies behind it. The radius is 135, while the corner
        // of a square picture of 180 is about 127 from the middle, so the ring shows all round.
        ring_ = createIn<Circle>(*this, 0, 0, stickerSize * 0.75);
        ring_->setFillColor(house::sunflower);
        ring_->isVisible = false;
        addPicture(*this, picture_);
    }

  private:
    std::string picture_;
    Ref<Circle> ring_;
};

// Both have to be filled in: the row dereferences field and calls onPlaced without checking
// either.
struct StickerRowOptions {
    Ref<Group> field;
    Callback<const Ref<DisplayObject>&> onPlaced;
};

// Stickers to be pulled onto the field. The umbrella declines.
class StickerRow : public PickerView {
  public:
    using Options = StickerRowOptions;
    // The cell count is taken from names, so a new sticker needs only a new entry there and its
    // picture.
    explicit StickerRow(StickerRowOptions options)
        : PickerView(static_cast<int>(std::size(names)),
                     {.width = 1456, .height = 220, .padding = {40, 40}, .draggable = true}),
          options_(std::move(options)) {}

  protected:
    Ref<DisplayObject> onCellRender(int index) override {
        // Cells stand 220 apart, so the tenth is at 1980, beyond the row's width of 1456. The
        // cell's name is the picture's name, which onNewItem() reads back to know what to make.
        const Ref<Group> cell = ruxi::create<Group>(index * 220.0, 0);
        cell->name = names[index];
        addPicture(*cell, names[index]);
        return cell;
    }
    // The new sticker is made in the field and not in the row, so it stays where it is dropped.
    // Null stands for a cell that gives nothing.
    Ref<DisplayObject> onNewItem(DisplayObject& cell) override {
        if (cell.name == "umbrella") return nullptr;
        return createIn<TrialSticker>(*options_.field, cell.name);
    }
    void onDragEnded(DisplayObject& object, TouchEvent&) override { options_.onPlaced(&object); }

  private:
    static constexpr const char* names[] = {"snail", "heart",  "umbrella",  "icecream",   "leaf",
                                            "hat",   "flower", "abc_red_1", "abc_blue_7", "abc_green_5"};

    StickerRowOptions options_;
};

}  // namespace

void TouchTrial::create() {
    // Centred on the screen's middle and larger than the layout, so that the paper also fills the
    // margins of longer or wider screens.
    createIn<Rect>(view(), 768, 1024, 2304, 4096)->setFillColor(house::paper);
    said_ = createIn<Text>(
        view(),
        {.text = "play with me", .x = 768, .y = 60, .size = 44, .font = Font::rounded, .colour = house::ink});
    makeButtons();
    makePages();
    makeField();
    makeSlider();
    makeStickers();
}

void TouchTrial::show(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

// Two that void each other, two that never do.
void TouchTrial::makeButtons() {
    const char* pictures[] = {"back", "close", "next", "finish"};
    for (int i = 0; i < 4; ++i) {
        const std::string name = pictures[i];
        // The buttons stand at x 200, 580, 960 and 1340. The first two share group 0, the other
        // two have -1. The handlers copy name because the loop's string is gone by the time they
        // run.
        const Ref<Image> button =
            createIn<Image>(view(), "assets/images/buttons/" + name + ".png", 200 + 380 * i, 210);
        button->name = name;
        component::add<component::Button>(*button, {.filter = {.groupIndex = i < 2 ? 0 : -1},
                                                    .onRelease = [this, name] { say("released " + name); },
                                                    .onEnsure = [this, name] { say("no " + name); }});
    }
}

void TouchTrial::makePages() {
    card(view(), 768, 650, 1456, 620);
    // Has to exist before pages_, because pagerRender copies this Ref when the options are built;
    // made later, the copy would be empty.
    dots_ = createIn<DotPager>(view(), {});
    dots_->x = 718;
    dots_->y = 910;
    // Six cells to a page and 20 records make four pages, the last with two cells.
    pages_ = createIn<PagerSlideView>(
        view(),
        {.width = 1400,
         .height = 600,
         .rows = 2,
         .columns = 3,
         .totalRecordNum = 20,
         .margins = {60, 60, 20, 100},
         .cellW = 340,
         .cellH = 200,
         .lazyLoading = true,
         .cellRender =
             [this](Group& group, const PagerSlideViewCell& cell) {
                 // Indexes start at 0 and labels at 1, and the four colours repeat: index 5 is
                 // labelled "6" and gets the second colour, leaf.
                 const std::string number = std::to_string(cell.index + 1);
                 const Colour colours[] = {house::sunflower, house::leaf, house::sky, house::bubblegum};
                 card(group, 0, 0, cell.width, cell.height, colours[cell.index % 4]);
                 createIn<Text>(group,
                                {.text = number, .size = 90, .font = Font::rounded, .colour = house::ink});
                 group.name = "cell " + number;
                 component::add<component::ManagedButton>(
                     group, {.onRelease = [this, number] { say("tapped " + number); }, .tap = true});
             },
         .pagerRender =
             [dots = dots_](PagerSlideView& pages) {
                 dots->render(pages.getCurrentPageNo(), pages.getTotalPageNum());
             }});
    pages_->name = "pages";
    pages_->x = 768;
    pages_->y = 650;
    pages_->onFlip.add([this] { say("page " + std::to_string(pages_->getCurrentPageNo())); });
    // The two views are tied in both directions: pagerRender tells the dots the page and the
    // total, and a chosen dot turns the pages. The dots are brought forward afterwards because
    // pages_ was added later and would lie over them.
    dots_->onSelectPage.add([this](int pageNo) { pages_->swithToPage(pageNo); });
    view().bringToFront(dots_);
}

// Each finger draws its own line of dots.
void TouchTrial::makeField() {
    const Ref<Rect> sheet = card(view(), 768, 1300, 1456, 600);
    field_ = createIn<Group>(view());
    field_->name = "field";
    // Focus is taken per finger by event.id, so several can draw at once. A finger that did not
    // begin here, or has lost the focus, is turned away with false and leaves no dot.
    sheet->addTouchListener([this, sheet](TouchEvent& event) {
        if (event.phase == TouchPhase::began)
            touches().setFocus(*sheet, event.id, FocusStrength::yielding);
        else if (!event.isFocused)
            return false;
        // The dots go into field_, which has no offset of its own, so the event's position is used
        // unchanged.
        createIn<Circle>(*field_, event.x, event.y, 12)->setFillColor(house::sky);
        return true;
    });
}

void TouchTrial::makeSlider() {
    const std::string pictures = "assets/images/scene/draw/tabs/images/";
    const Ref<Slider> slider = createIn<Slider>(
        view(), {.top = pictures + "top.png", .bottom = pictures + "bottom.png", .isHorizontal = true});
    slider->x = 768;
    slider->y = 1660;
    slider->top->name = "size";
    // The manager is optional because it needs a slider, which exists only now. transMgr_ is
    // declared before it and so is destroyed after it.
    sliderMgr_.emplace(transMgr_, slider);
}

void TouchTrial::makeStickers() {
    card(view(), 768, 1860, 1496, 260, house::sunflower);
    // Dereferences sliderMgr_, so makeSlider() has to run before this can be called.
    const auto place = [this](const Ref<DisplayObject>& sticker) {
        say("placed " + sticker->name);
        sliderMgr_->setCurrentScaleTarget(sticker);
    };
    const Ref<StickerRow> row = createIn<StickerRow>(view(), {.field = field_, .onPlaced = place});
    row->x = 768;
    row->y = 1860;
    row->picker().name = "row";
    // The row was added after the field and would otherwise cover the stickers pulled out of it.
    view().bringToFront(field_);
}

}  // namespace ruxi::devtools
