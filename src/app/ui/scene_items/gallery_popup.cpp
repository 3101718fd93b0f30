#include "app/ui/scene_items/gallery_popup.h"

#include "app/ui/corner_buttons.h"
#include "app/ui/scene_items/page_dots.h"
#include "engine/display/image.h"
#include "lib/graphics/display.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"

namespace ruxi::items {

namespace {

const std::string frameImage = "assets/images/scene/gallery/frame1.png";
const char* const pageVariable = "galleryPopupPageNo";

constexpr double cellGap = 100, topMargin = 180, bottomMargin = 120;
constexpr double frameBorder = 32;
constexpr double dotsLift = 32;

}  // namespace

void GalleryPopup::build() {
    name = "templates";
    addDimmer(*this);
    const Screen area = screen();
    // All of it grows out of the middle of the screen.
    const Ref<Group> gallery = createIn<Group>(*this, area.CX, area.CY);
    const Ref<Group> content = createIn<Group>(*gallery, -area.CX, -area.CY);
    addFullScreenColorBackground(*content, house::paper);
    addPages(*content);
    const auto close = [this] { hide([this] { onCancel.emit(); }); };
    putAt(*widget::newEasyButton(*content, scene_,
                                 {.image = "assets/images/buttons/close.png", .onRelease = close}),
          rightCorner());
    popupMotion_.emplace(scene_.transMgr, *this, *gallery);
}

void GalleryPopup::hide(Callback<> done) {
    popupMotion_->onClose([self = Ref<GalleryPopup>(this), done = std::move(done)] {
        self->removeSelf();
        done();
    });
}

void GalleryPopup::addPages(Group& gallery) {
    const Screen area = screen();
    const PictureSize frame = *recordedSize(frameImage);
    const Ref<PageDots> dots = createIn<PageDots>(gallery);
    const Ref<PagerSlideView> pages = createIn<PagerSlideView>(
        gallery,
        {.width = area.RW,
         .height = area.RH,
         .rows = area.RH / frame.width > 4.4 ? 3 : 2,
         .columns = 2,
         .totalRecordNum = static_cast<int>(items_.size()),
         .margins = {.top = topMargin, .bottom = bottomMargin},
         .cellW = frame.width + cellGap,
         .cellH = frame.height + cellGap,
         .lazyLoading = true,
         .autoBlank = true,
         .cellRender = [this](Group& cell, const PagerSlideViewCell& place) { addCell(cell, place); },
         .pagerRender = [dots = dots.get()](PagerSlideView& view) { dots->show(view); }});
    putAt(*pages, {area.CX, area.CY});
    pages->onFlip.add([this, pages = pages.get()] {
        scene_.sndMgr.flip();
        setVariable(pageVariable, pages->getCurrentPageNo());
    });
    pages->swithToPageImmediatly(getVariable(pageVariable, 1));
    dots->putBelow(*pages, area.B);
    dots->y -= dotsLift;
    dots->onSelectPage.add([pages = pages.get()](int page) { pages->swithToPageImmediatly(page); });
}

void GalleryPopup::addCell(Group& cell, const PagerSlideViewCell& place) {
    if (place.isBlank) {
        createIn<Image>(cell, frameImage)->alpha = 0.4;
        return;
    }
    const ObjectTemplate& item = items_[place.index];
    const auto button = createIn<ui::Button>(
        cell, {.image = frameImage,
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
