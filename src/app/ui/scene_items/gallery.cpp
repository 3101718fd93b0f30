#include "app/ui/scene_items/gallery.h"

#include "app/ui/frame_grid.h"
#include "app/ui/scene_items/page_dots.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/ui/ui.h"

namespace ruxi::items {

namespace {

constexpr double topMargin = 180, bottomMargin = 120;
constexpr double frameBorder = 32;
constexpr double dotsLift = 32;

}  // namespace

void Gallery::build() {
    const Screen area = screen();
    double bottom = area.B;
    if (!options_.pageImage.empty())
        bottom = area.CY + createIn<Image>(*this, options_.pageImage, area.CX, area.CY)->height() / 2;
    const PictureSize frame = recordedSize(options_.cellImage).value();
    const Ref<PageDots> dots = createIn<PageDots>(*this);
    scrollView_ = createIn<PagerSlideView>(
        *this, {.width = options_.width,
                .height = options_.height,
                .rows = options_.row,
                .columns = options_.column,
                .totalRecordNum = static_cast<int>(options_.items.size()),
                .margins = {.top = topMargin, .bottom = bottomMargin},
                .cellW = frame.width + FrameGrid::gap,
                .cellH = frame.height + FrameGrid::gap,
                .lazyLoading = true,
                .autoBlank = true,
                .cellRender = [this](Group& cell, const PagerSlideViewCell& place) { addCell(cell, place); },
                .pagerRender = [dots = dots.get()](PagerSlideView& view) { dots->show(view); }});
    putAt(*scrollView_, {area.CX, area.CY});
    dots->putBelow(*scrollView_, bottom);
    dots->y -= dotsLift;
    dots->onSelectPage.add([this](int page) {
        if (page == scrollView_->getCurrentPageNo()) return;
        scrollView_->swithToPageImmediatly(page);
        scene_.sndMgr.flip();
    });
}

void Gallery::addCell(Group& cell, const PagerSlideViewCell& place) {
    if (place.isBlank) {
        createIn<Image>(cell, options_.cellImage)->alpha = 0.4;
        return;
    }
    const ObjectTemplate& item = options_.items[place.index];
    const auto button = createIn<ui::Button>(
        cell, {.image = options_.cellImage,
               .overScale = 0.99,
               .onPress = [this] { scene_.sndMgr.tap(); },
               .onRelease = [this, &item](ui::Button& pressed) { onSelect.emit(pressed, item.file); },
               .canMoved = true});
    button->name = "template " + std::to_string(place.index + 1);
    const Vec2 room{button->width() - 2 * frameBorder, button->height() - 2 * frameBorder};
    const Ref<Image> thumbnail = createIn<Image>(button->face(), item.thumbFile);
    const Vec2 factor = getObjectScaleValue({thumbnail->width(), thumbnail->height()}, room);
    thumbnail->scale(factor.x, factor.y);
}

}  // namespace ruxi::items
