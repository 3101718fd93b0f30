#include "lib/ui/views/pagers.h"

#include "lib/system/screen.h"
#include "lib/ui/ui.h"

namespace ruxi {

namespace {
constexpr Vec2 touchRange{100, 136};  // of a dot: its share of the row, as high as a button
}

void DotPager::render(int currentPageNo, int pageCount) {
    removeChildren();
    for (int pageNo = 1; pageNo <= pageCount; ++pageNo) {
        const std::string& picture = pageNo == currentPageNo ? options_.currentDot : options_.otherDot;
        const Ref<ui::Button> dot =
            createIn<ui::Button>(*this, {.image = picture,
                                         .onRelease = [this, pageNo] { onSelectPage.emit(pageNo); },
                                         .isManaged = true,
                                         .touchRange = touchRange});
        dot->name = "page " + std::to_string(pageNo);
        dot->x = (pageNo - pageCount / 2.0) * touchRange.x;
    }
}

void NumberPager::build() {
    text_ =
        createIn<Text>(*this, {.size = options_.size, .font = Font::systemBold, .colour = options_.colour});
}

void NumberPager::render(int currentPageNo, int pageCount) {
    text_->setText(std::to_string(currentPageNo) + options_.separator + std::to_string(pageCount));
}

void PageSlider::build() {
    const Screen area = screen();
    counter_ = createIn<NumberPager>(*this, {.size = 65, .separator = " / "});
    const double side = 150 - area.L, end = 300 - area.T;
    view_ = createIn<PagerSlideView>(
        *this, {.width = area.RW,
                .height = area.RH,
                .rows = options_.rows,
                .columns = options_.columns,
                .totalRecordNum = options_.count,
                .margins = options_.margins.value_or(PagerMargins{side, side, end, end}),
                .lazyLoading = true,
                .autoBlank = true,
                .cellRender = options_.cellRender,
                .pagerRender = [counter = counter_](PagerSlideView& view) {
                    counter->render(view.getCurrentPageNo(), view.getTotalPageNum());
                }});
    view_->x = area.CX;
    view_->y = area.CY;
    options_.onFlip.listenTo(view_->onFlip);
    bringToFront(counter_);
    const double lowestCells = view_->y + view_->getBoundary().yMax - view_->padding().y;
    counter_->x = area.CX;
    counter_->y = (lowestCells + area.B) / 2;
    if (options_.pageNo > 1) view_->swithToPage(options_.pageNo);
}

}  // namespace ruxi
