#include "app/ui/scene_gallery/preview.h"

#include <algorithm>

#include "app/drawings/drawing_reach.h"
#include "engine/files/file.h"
#include "lib/system/screen.h"

namespace ruxi::gallery {

namespace {

constexpr double restBeforeStickers = 200;

// What was drawn, in the middle of the screen, and smaller only where it would not fit.
ReplayPopupOptions optionsFor(const std::string& path, Folder folder) {
    const Screen area = screen();
    const DrawingInfo info = loadDrawing(path, folder).value_or(DrawingDocument{}).info;
    const std::optional<Bounds> reach =
        reachOf(info, readFile(besides(path, info.drawFile), folder).value_or(""));
    const Vec2 own = sheetOf(info, reach, area.size());
    const Vec2 sheet{std::max(own.x, area.RW), std::max(own.y, area.RH)};
    ReplayPopupOptions options{.place = Vec2{area.CX, area.CY},
                               .scaleValue = std::min(area.RW / sheet.x, area.RH / sheet.y),
                               .width = sheet.x,
                               .height = sheet.y,
                               .drawSpeed = {5, 10},
                               .isBare = true};
    if (!reach || info.isRemote()) return options;
    const double fitting =
        std::min({1.0, area.RW / (reach->width() + crayonWidth), area.RH / (reach->height() + crayonWidth)});
    if (fitting < options.scaleValue) return options;  // it reaches beyond its sheet
    options.scaleValue = fitting;
    *options.place = *options.place + (*options.place - reach->centre()) * fitting;
    return options;
}

}  // namespace

void Preview::build() {
    const Ref<Rect> panel = createReplayPanel(*this);
    preview_ = createIn<MultitouchRecordPreview>(*this, optionsFor(path_, folder_), path_, folder_);
    preview_->showPhotos();
    preview_->onAllComplete.add([this] {
        context_.timerMgr.setTimeout(restBeforeStickers, [this] { preview_->showAttachments(); });
    });
    createCloseButton(*this, *panel, context_, [this] {
        stop();
        onClose([this] { removeSelf(); });
    });
}

void Preview::stop() {
    preview_->stop();
    context_.timerMgr.cancelAll();
}

}  // namespace ruxi::gallery
