/*
 * Tries out touch handling on one screen: four buttons, a paged grid with dots, a field to draw on
 * and a row of stickers to pull onto that field. Buttons, cells, page turns and dropped stickers
 * report through say(), while drawing leaves only its dots. create() builds the parts from top to
 * bottom, and the field must exist before the stickers, because the row puts pulled stickers into
 * it.
 */
#include "devtools/touch_trial.h"

#include "engine/display/image.h"
#include "engine/input/touches.h"
#include "lib/system/logo.h"
#include "lib/ui/component/button.h"
#include "lib/ui/component/managed_button.h"
#include "lib/ui/picker_view.h"

namespace ruxi {

namespace {

const Colour paper = Colour::fromHex("FBF6EA"), ink = Colour::fromHex("4A2F3A"),
             sunflower = Colour::fromHex("FFD04A"), leaf = Colour::fromHex("6CC66A"),
             sky = Colour::fromHex("49B5E8"), bubblegum = Colour::fromHex("F57FB3");

Ref<Rect> card(Group& group, double x, double y, double width, double height, const Colour& colour = {}) {
    const Ref<Rect> rect = createIn<Rect>(group, x, y, width, height, 40);
    rect->setFillColor(colour);
    rect->strokeWidth = 8;
    rect->strokeColour = ink;
    return rect;
}

// Stickers to be pulled onto the field.
class StickerRow : public PickerView {
  public:
    // The cell count is the number of names, so a new sticker needs only an entry in the array and
    // its picture. The names are static and can be read before the row itself is built.
    StickerRow(Group& field, std::function<void(const std::string&)> say)
        : PickerView(static_cast<int>(std::size(names)),
                     {.width = 1456, .height = 220, .padding = {40, 40}, .draggable = true}),
          field_(&field),
          say_(std::move(say)) {}

  protected:
    // Cells stand 220 apart and pictures are at most 180 wide, so at least 40 lies between
    // neighbours. The tenth lies at 1980, beyond the width of 1456, so the row has to scroll.
    Ref<DisplayObject> onCellRender(int index) override {
        const Ref<Group> cell = create<Group>(index * 220.0, 0);
        cell->name = names[index];
        const Ref<Image> image = createIn<Image>(*cell, path(cell->name));
        zoomInto(*image);
        return cell;
    }
    // The drag gets a new object made in the field, while the cell keeps its picture, so one
    // sticker can be pulled out many times.
    Ref<DisplayObject> onNewItem(DisplayObject& cell) override {
        if (cell.name == "umbrella") return nullptr;  // one that declines
        const Ref<Image> sticker = createIn<Image>(*field_, path(cell.name));
        sticker->name = cell.name + " sticker";
        zoomInto(*sticker);
        return sticker;
    }
    void onDragBegan(DisplayObject& object, TouchEvent&) override { object.scale(1.2, 1.2); }
    // Undoes the growth from onDragBegan(): a sticker goes from 180 to 216 and back to 180.
    // Without this each drag would leave it bigger.
    void onDragEnded(DisplayObject& object, TouchEvent&) override {
        object.scale(1 / 1.2, 1 / 1.2);
        say_("dropped " + object.name);
    }

  private:
    static constexpr const char* names[] = {"snail", "heart",  "umbrella",  "icecream",   "leaf",
                                            "hat",   "flower", "abc_red_1", "abc_blue_7", "abc_green_5"};
    static std::string path(const std::string& name) {
        return "assets/images/scene/draw/export/pasters/" + name + ".png";
    }
    static void zoomInto(DisplayObject& image) {
        // The longer side becomes 180: a picture of 300 by 200 gets the factor 0.6 and shows as
        // 180 by 120.
        const double factor = 180 / std::max(image.width(), image.height());
        image.scale(factor, factor);
    }

    Ref<Group> field_;
    std::function<void(const std::string&)> say_;
};

}  // namespace

void TouchTrial::create() {
    createIn<Rect>(view(), 768, 1024, 2304, 4096)->setFillColor(paper);
    said_ = createIn<Text>(
        view(),
        {.text = "play with me", .x = 768, .y = 60, .size = 44, .font = Font::rounded, .colour = ink});
    makeButtons();
    makePages();
    makeField();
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
    // Made before the pages, because their pager callback copies this reference when the view is
    // set up.
    dots_ = createIn<DotPager>(view(), {});
    dots_->x = 718;
    dots_->y = 910;
    pages_ = createIn<PagerSlideView>(
        view(), {.width = 1400,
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
                         // Index 5 is labelled 6 and takes leaf, as 5 % 4 is 1. The tap listener
                         // copies the label, since it outlives this call.
                         const std::string number = std::to_string(cell.index + 1);
                         const Colour colours[] = {sunflower, leaf, sky, bubblegum};
                         card(group, 0, 0, cell.width, cell.height, colours[cell.index % 4]);
                         createIn<Text>(group,
                                        {.text = number, .size = 90, .font = Font::rounded, .colour = ink});
                         group.name = "cell " + number;
                         component::add<component::ManagedButton>(
                             group, {.onRelease = [this, number] { say("tapped " + number); }, .tap = true});
                     },
                 .pagerRender =
                     [dots = dots_](PagerSlideView& pages) {
                         // Uses the pages it is given, since pages_ is not set until createIn()
                         // returns.
                         dots->render(pages.getCurrentPageNo(), pages.getTotalPageNum());
                     }});
    pages_->x = 768;
    pages_->y = 650;
    pages_->onFlip.add([this] { say("page " + std::to_string(pages_->getCurrentPageNo())); });
    dots_->onSelectPage.add([this](int pageNo) { pages_->swithToPage(pageNo); });
    // The dots are older than the pages and would otherwise lie beneath them.
    view().bringToFront(dots_);
}

// Each finger draws its own line of dots.
void TouchTrial::makeField() {
    const Ref<Rect> sheet = card(view(), 768, 1350, 1456, 700);
    field_ = createIn<Group>(view());
    field_->name = "field";
    sheet->addTouchListener([this, sheet](TouchEvent& event) {
        // A finger that begins on the sheet takes the focus under its own id, and its later events
        // draw only while it keeps that focus. A finger that slides in from elsewhere is declined.
        if (event.phase == TouchPhase::began)
            touches().setFocus(*sheet, event.id, FocusStrength::yielding);
        else if (!event.isFocused)
            return false;
        createIn<Circle>(*field_, event.x, event.y, 12)->setFillColor(sky);
        return true;
    });
}

void TouchTrial::makeStickers() {
    card(view(), 768, 1860, 1496, 260, sunflower);
    const Ref<StickerRow> row =
        createIn<StickerRow>(view(), *field_, [this](const std::string& text) { say(text); });
    row->x = 768;
    row->y = 1860;
    row->name = "stickers";
    // Raises the field over the sticker row, so that a sticker stays visible while it is pulled
    // off the tray.
    view().bringToFront(field_);
}

}  // namespace ruxi
