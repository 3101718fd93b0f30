#include "app/ui/scene_gallery/paint_preview.h"

#include <algorithm>
#include <cmath>

#include "engine/display/capture.h"
#include "engine/display/image.h"
#include "lib/config/hints.h"
#include "lib/graphics/display.h"
#include "lib/scenes/loading.h"
#include "lib/storage/storage_status.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"

namespace ruxi::gallery {

namespace {

constexpr double pause = 100, growTime = 300, flashTime = 250, showTime = 1000;
constexpr double border = 8;
constexpr double patience = 300;  // before a spinner tells that the drawing is still being painted

}  // namespace

void PaintPreview::build() {
    blockTouches(*addFullScreenColorBackground(*this, Colour::fromHex("f9f9f9")));
    context_.timerMgr.setTimeout(patience, [this] { loading_sprite::show(*this); });
    painter_.emplace(drawing_, [this](const DrawingPicture& picture) {
        context_.timerMgr.cancelAll();
        loading_sprite::hide();
        painter_.reset();
        present(picture);
    });
}

// The whole sheet is fitted to the screen, so a small drawing stays small. It keeps its place on
// the sheet, unless its document has bounds: then it is centred. They may be out of date, so
// the picture's own middle is used.
void PaintPreview::present(const DrawingPicture& picture) {
    const Screen area = screen();
    sheet_ = createIn<Group>(*this, area.CX, area.CY);
    // In a game for two the canvas was larger than what the child saw of it.
    Vec2 size = info_.isRemote() ? Vec2{area.RW, area.RH} : info_.canvasSize;
    if (const Ref<CanvasTexture>& texture = picture.texture) {
        const Vec2 place = info_.bounds ? Vec2{} : picture.place;
        createIn<Image>(*sheet_, Picture(texture), texture->width(), texture->height(), place.x, place.y);
        // Stickers may reach beyond the sheet.
        size = {std::max(size.x, texture->width() + 2 * std::abs(place.x)),
                std::max(size.y, texture->height() + 2 * std::abs(place.y))};
    }
    const double factor = std::min((area.RW - border) / size.x, (area.RH - border) / size.y);
    sheet_->scale(factor, factor);
    context_.transMgr.add(
        sheet_, {.time = growTime,
                 .delay = pause,
                 .xScale = 0.01,
                 .yScale = 0.01,
                 .alpha = 0,
                 .kind = TransitionKind::from,
                 .onComplete = [this] { context_.timerMgr.setTimeout(pause, [this] { takePhoto(); }); }});
}

void PaintPreview::takePhoto() {
    isKept_ = saveObjectToPhotos(*this);
    const Ref<Rect> flash = addFullScreenColorBackground(*this, Colour{});
    context_.transMgr.add(flash, {.time = flashTime, .alpha = 0});
    context_.transMgr.add(
        sheet_, {.time = growTime, .delay = showTime, .xScale = 0.01, .yScale = 0.01, .onComplete = [this] {
                     leave();
                 }});
}

void PaintPreview::leave() {
    if (!isKept_) showHint(saveHint);
    removeSelf();
}

}  // namespace ruxi::gallery
