/*
 * Spreads numbered buttons over pages that can be turned, and keeps a row of dots in step with
 * them. The pager asks addButton to fill each cell and has the dots redrawn through its
 * pagerRender callback. Turning a page, by the pager or by a dot, ends in onFlip, which plays a
 * sound and stores the page. A tap ends in onChoose after the button's bounce.
 */
#include "app/car/popups/level_grid.h"

#include "engine/display/image.h"
#include "lib/config/app.h"
#include "lib/ui/widget.h"
#include "lib/ui/widget_helper.h"

namespace ruxi::car {

namespace {
constexpr double dotsDistance = 64;  // below the cells
}

void LevelGrid::build() {
    // The plate sets the pitch of the cells: one 200 wide with a gap of 128 makes cells 328 wide.
    const PictureSize plate = recordedSize(options_.plateImage).value();
    // Made before the pager, whose callback draws on them. That would leave them underneath, so
    // they are brought to the front afterwards.
    const Ref<DotPager> dots = createIn<DotPager>(*this, options_.dots);
    pager_ = createIn<PagerSlideView>(
        *this,
        {.width = options_.size.x,
         .height = options_.size.y,
         .rows = options_.rows,
         .columns = options_.columns,
         .totalRecordNum = static_cast<int>(options_.levelNames.size()),
         .margins = {.top = options_.margin, .bottom = options_.margin},
         .cellW = plate.width + options_.plateGap,
         .cellH = plate.height + options_.plateGap,
         .cellRender = [this](Group& cell, const PagerSlideViewCell& place) { addButton(cell, place.index); },
         .pagerRender =
             [dots = dots.get()](PagerSlideView& view) {
                 dots->render(view.getCurrentPageNo(), view.getTotalPageNum());
             }});
    // Goes to the first page before the listener is added, so that opening the grid neither sounds
    // nor stores a page.
    pager_->swithToPageImmediatly(options_.pageNo);
    pager_->onFlip.add([this] { onFlip(); });

    bringToFront(dots);
    dots->isVisible = pager_->getTotalPageNum() > 1;
    // Their bounds need not be centred on their origin: a centre at 40 is made up for by an x of
    // -40.
    dots->x = -dots->localBounds().value_or(Bounds{}).centre().x;
    // Measured from the cells, not from the pager's edge: with yMax 400 and a padding of 40, the
    // dots lie at 424.
    dots->y = pager_->getBoundary().yMax - pager_->padding().y + dotsDistance;
    dots->onSelectPage.add([this](int page) {
        pager_->swithToPage(page);
        onFlip();
    });
}

void LevelGrid::addButton(Group& cell, int index) {
    const int number = index + 1;
    const auto choose = [this, number](ui::Button& button) {
        // The bounce runs in the owner's context and can outlast the grid, so the callback holds a
        // reference to keep options_ alive.
        releaseAnimate(owner_, &button, [self = Ref(this), number] { self->options_.onChoose(number); });
    };
    const Ref<ui::Button> button = widget::newEasyButton(
        cell, owner_, {.image = options_.plateImage, .onRelease = choose, .canMoved = true});
    button->name = "level " + std::to_string(number);
    // The plate lies a little above its shadow.
    createIn<Text>(button->face(),
                   {std::to_string(number), 0, -6, options_.fontSize, Font::rounded, house::ink});
    // The index is in range, because the pager has as many records as there are names.
    if (app().config.testMode)
        createIn<Text>(button->face(), {options_.levelNames[index], 60, 90, 50, Font::system, house::tomato});
}

void LevelGrid::onFlip() {
    owner_.sndMgr.flip();
    app().config.level_select_page = pageNo();
}

}  // namespace ruxi::car
