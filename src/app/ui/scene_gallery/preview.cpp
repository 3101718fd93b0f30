#include "app/ui/scene_gallery/preview.h"

#include "lib/system/screen.h"

namespace ruxi {

namespace {

constexpr double restBeforeStickers = 200;

// Where the content's centre must be for the drawing to lie in the middle of the screen.
Vec2 placeFor(const std::string& path) {
    const Vec2 centre{screen().CX, screen().CY};
    const std::optional<DrawingDocument> drawing = loadDrawing(path);
    if (!drawing || !drawing->info.bounds || drawing->info.isRemote()) return centre;
    return centre + centre - drawing->info.bounds->centre();
}

}  // namespace

void Preview::build() {
    const Ref<Rect> panel = createReplayPanel(*this);
    preview_ = createIn<MultitouchRecordPreview>(
        *this, {.place = placeFor(path_), .drawSpeed = {5, 10}, .isBare = true}, path_);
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
