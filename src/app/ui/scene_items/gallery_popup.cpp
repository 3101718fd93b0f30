#include "app/ui/scene_items/gallery_popup.h"

#include "app/ui/corner_buttons.h"
#include "app/ui/frame_grid.h"
#include "app/ui/scene_items/gallery.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/graphics/display.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"

namespace ruxi::items {

namespace {

const std::string frameImage = "assets/images/scene/gallery/frame1.png";
const char* const popupPageVariable = "galleryPopupPageNo";

}  // namespace

void GalleryPopup::build() {
    name = "templates";
    addDimmer(*this, 0);  // its own paper hides the screen, and nothing beside that may stay dark
    const Screen area = screen();
    // All of it grows out of the middle of the screen.
    const Ref<Group> centre = createIn<Group>(*this, area.CX, area.CY);
    const Ref<Group> content = createIn<Group>(*centre, -area.CX, -area.CY);
    addFullScreenColorBackground(*content, house::paper);
    addGallery(*content);
    const auto close = [this] { hide([this] { onCancel.emit(); }); };
    putAt(*widget::newEasyButton(*content, scene_,
                                 {.image = "assets/images/buttons/close.png", .onRelease = close}),
          rightCorner());
    popupMotion_.emplace(scene_.transMgr, *this, *centre);
}

void GalleryPopup::hide(Callback<> done) {
    popupMotion_->onClose([self = Ref<GalleryPopup>(this), done = std::move(done)] {
        self->removeSelf();
        done();
    });
}

void GalleryPopup::addGallery(Group& parent) {
    const Screen area = screen();
    const FrameGrid grid = FrameGrid::forFrames(recordedSize(frameImage).value());
    const Ref<Gallery> gallery = createIn<Gallery>(parent,
                                                   {.width = area.RW,
                                                    .height = area.RH,
                                                    .cellImage = frameImage,
                                                    .items = std::move(items_),
                                                    .column = grid.columns,
                                                    .row = grid.rows},
                                                   scene_);
    gallery->onSelect.add(
        [this](DisplayObject& cell, const std::string& file) { onSelect.emit(cell, file); });
    PagerSlideView& pages = gallery->scrollView();
    pages.onFlip.add([this, &pages] {
        scene_.sndMgr.flip();
        setVariable(popupPageVariable, pages.getCurrentPageNo());
    });
    pages.swithToPageImmediatly(getVariable(popupPageVariable, 1));
}

}  // namespace ruxi::items
