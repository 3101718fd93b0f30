/*
 * Shows photo files page by page and hands the picked one to `onDone_`. The pager asks addPhoto()
 * for a card when it needs one, and the card's thumbnail is decoded as file work and put in
 * afterwards. pick() reads the chosen file anew at a larger size. The card may be gone before its
 * thumbnail is ready, so the two share a small state that says whether it is still wanted.
 */
#include "spare/capture/album.h"

#include <atomic>

#include "engine/dialogs/alert.h"
#include "engine/files/file_work.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/ui/component/managed_button.h"
#include "lib/ui/views/pagers.h"
#include "spare/capture/capture_buttons.h"
#include "spare/capture/photo_library.h"

namespace ruxi::spare {

namespace {

constexpr int thumbnailPixels = 512, photoPixels = 4096;
// Plates end up 40 apart, and a thumbnail keeps at least 24 from the edge of its plate.
constexpr double cellSide = 460, plateSide = 420, thumbnailSide = 372, barHeight = 200;

Ref<Texture> textureOf(RawPicture photo) {
    return textureFromPixels(std::move(photo));
}

void showThumbnail(Group& card, std::optional<RawPicture> photo) {
    // The card of an unreadable photo can still be pressed; pick() then reports it.
    if (!photo) {
        createIn<Text>(card, {.text = "?", .size = 200, .font = Font::rounded, .colour = house::shade});
        return;
    }
    // The size is taken first, because the next line moves the photo away.
    const Vec2 size(photo->width, photo->height);
    const Ref<Image> image = createIn<Image>(card, textureOf(std::move(*photo)), size.x, size.y);
    image->name = "thumbnail";
    zoomObject(*image, {thumbnailSide, thumbnailSide});
}

// A card that was paged away meanwhile is not decoded.
void loadThumbnail(Group& card, const std::string& path) {
    struct Load {
        std::atomic<bool> isWanted = true;
        std::optional<RawPicture> photo;
    };
    // The removal hook and both steps of the work share this, so it outlives the card if it has
    // to.
    const auto load = std::make_shared<Load>();
    card.addRemovalHook([load] { load->isWanted = false; });
    doFileWork(
        [load, path] {
            if (load->isWanted) load->photo = readPhoto(path, thumbnailPixels);
        },
        [load, &card] {
            // Asked again because the card may have been removed during decoding, and `card` is a
            // bare reference.
            if (load->isWanted) showThumbnail(card, std::move(load->photo));
        });
}

}  // namespace

void Album::build() {
    name = "album_page";
    const Screen area = screen();
    // Made before the pager, whose pagerRender holds a plain pointer to it.
    const Ref<NumberPager> counter = createIn<NumberPager>(*this, {.size = 64});
    counter->translate(area.CX, area.B - barHeight / 2);
    // One bar is left free above and one below. With RH at 2048 the height is 1648, which holds 3
    // rows of 460; a screen too low for one row still gets one.
    const double height = area.RH - 2 * barHeight;
    const Ref<PagerSlideView> pages = createIn<PagerSlideView>(
        *this, {.width = area.RW,
                .height = height,
                .rows = std::max(1, static_cast<int>(height / cellSide)),
                .columns = 3,
                .totalRecordNum = static_cast<int>(paths_.size()),
                .cellW = cellSide,
                .cellH = cellSide,
                .lazyLoading = true,
                .cellRender = [this](Group& group, const PagerSlideViewCell& cell) { addPhoto(group, cell); },
                .pagerRender =
                    [counter = counter.get()](PagerSlideView& view) {
                        counter->render(view.getCurrentPageNo(), view.getTotalPageNum());
                    }});
    pages->translate(area.bounds().centre().x, area.bounds().centre().y);
    pages->onFlip.add([this] { owner_.sndMgr.flip(); });
    // The empty texture tells the owner that the album was closed without a choice.
    putInCorner(*addCaptureButton(*this, owner_, "capClose", [this] { onDone_(nullptr); }), {1, -1}, 0.45);
}

void Album::addPhoto(Group& group, const PagerSlideViewCell& cell) {
    const Ref<Group> card = createIn<Group>(group);
    // Indexes start at 0, but the names at 1.
    card->name = "photo " + std::to_string(cell.index + 1);
    const Ref<Rect> plate = createIn<Rect>(*card, 0, 0, plateSide, plateSide, 32);
    plate->strokeWidth = 12;
    plate->strokeColour = house::ink;
    component::add<component::ManagedButton>(*card, {.onPress = [this] { owner_.sndMgr.tap(); },
                                                     .onRelease = [this, index = cell.index] { pick(index); },
                                                     .tap = true});
    loadThumbnail(*card, paths_[cell.index]);
}

// Decodes on the spot, so the caller waits for it. `onDone_` may remove this page, as Capture's
// does, so nothing of the album is used after the call.
void Album::pick(int index) {
    if (std::optional<RawPicture> photo = readPhoto(paths_[index], photoPixels))
        onDone_(textureOf(std::move(*photo)));
    else
        showAlert({.message = "This photo can't be opened."});
}

}  // namespace ruxi::spare
