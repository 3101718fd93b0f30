#include "app/ui/scene_gallery/paint_preview.h"

#include "engine/display/image.h"
#include "engine/draw/capture.h"
#include "lib/config/hints.h"
#include "lib/graphics/display.h"
#include "lib/storage/storage_status.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"

namespace ruxi::gallery {

namespace {

constexpr double pause = 100, growTime = 300, flashTime = 250, showTime = 1000;
constexpr double border = 8;

}  // namespace

void PaintPreview::build() {
    const Screen area = screen();
    blockTouches(*addFullScreenColorBackground(*this, Colour::fromHex("f9f9f9")));
    drawing_ =
        createIn<Image>(*this, Picture(picture_), picture_->width(), picture_->height(), area.CX, area.CY);
    zoomObject(*drawing_, {area.RW - border, area.RH - border}, ZoomMode::clamp);
    context_.transMgr.add(
        drawing_, {.time = growTime,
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
        drawing_, {.time = growTime, .delay = showTime, .xScale = 0.01, .yScale = 0.01, .onComplete = [this] {
                       leave();
                   }});
}

void PaintPreview::leave() {
    if (!isKept_) showHint(saveHint);
    removeSelf();
}

}  // namespace ruxi::gallery
