#include "app/ui/scene_gallery/preview.h"

#include <algorithm>

#include "lib/system/screen.h"

namespace ruxi {

namespace {

constexpr double restBeforeStickers = 200;

// The whole sheet where it is larger than the screen; otherwise the drawing's middle
// lies in the middle of the screen.
ReplayPopupOptions optionsFor(const std::string& path) {
    const Screen area = screen();
    const DrawingInfo info = loadDrawing(path).value_or(DrawingDocument{}).info;
    const Vec2 sheet{std::max(info.canvasSize.x, area.RW), std::max(info.canvasSize.y, area.RH)};
    ReplayPopupOptions options{.place = Vec2{area.CX, area.CY},
                               .scaleValue = std::min(area.RW / sheet.x, area.RH / sheet.y),
                               .width = sheet.x,
                               .height = sheet.y,
                               .drawSpeed = {5, 10},
                               .isBare = true};
    if (options.scaleValue == 1 && info.bounds && !info.isRemote())
        *options.place = *options.place + *options.place - info.bounds->centre();
    return options;
}

}  // namespace

void Preview::build() {
    const Ref<Rect> panel = createReplayPanel(*this);
    preview_ = createIn<MultitouchRecordPreview>(*this, optionsFor(path_), path_);
    preview_->showPhotos();
    preview_->onAllComplete.add([this] {
        context_.timerMgr.setTimeout(restBeforeStickers, [this] { preview_->showAttachments(); });
    });
    createCloseButton(*this, *panel, context_, [this] { close(); });
}

void Preview::close() {
    preview_->stop();
    context_.timerMgr.cancelAll();
    fadeOut(this, context_.transMgr, [this] { removeSelf(); });
}

}  // namespace ruxi
