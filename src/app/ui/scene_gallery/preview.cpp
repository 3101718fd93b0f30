#include "app/ui/scene_gallery/preview.h"

#include <algorithm>

#include "engine/files/file.h"
#include "lib/system/screen.h"
#include "strokes/drawing/pieces.h"
#include "strokes/records/draw_data_reader.h"

namespace ruxi::gallery {

namespace {

constexpr double restBeforeStickers = 200;

// The bounds of all that a replay shows. Those in the document may be out of date.
std::optional<Bounds> reachOf(const DrawingInfo& info, std::string strokes) {
    std::optional<Bounds> reach;
    const auto add = [&reach](const Bounds& box) { reach = reach ? reach->united(box) : box; };
    DrawDataReader reader(std::move(strokes));
    for (DrawRecord record = reader.read();
         record.kind != DrawRecord::Kind::end && record.kind != DrawRecord::Kind::error;
         record = reader.read())
        if (record.kind == DrawRecord::Kind::point || record.kind == DrawRecord::Kind::brush)
            add({record.place.x, record.place.y, record.place.x, record.place.y});
    const auto addPicture = [&add](const Ref<Image>& picture) {
        if (!picture) return;
        picture->translate(screen().CX, screen().CY);
        add(picture->contentBounds());
    };
    for (const AttachmentRecord& sticker : info.attachments) addPicture(newPlainSticker(sticker));
    for (const PhotoRecord& photo : info.photos) addPicture(newPhoto(photo));
    return reach;
}

// As wide as the room, unless the strokes reach beyond it. Damaged ones may lie anywhere.
double sideAround(double middle, double low, double high, double room) {
    constexpr double border = 64;  // for the width of the crayon
    const double needed = 2 * std::max(middle - low, high - middle);
    return needed > room ? std::min(needed + border, largestCanvas) : room;
}

// What is shown at first. In a game for two that is the screen: the canvas was larger than what
// the child saw of it.
Vec2 sheetOf(const DrawingInfo& info, const std::optional<Bounds>& reach) {
    const Screen area = screen();
    if (!info.isRemote()) return {std::max(info.canvasSize.x, area.RW), std::max(info.canvasSize.y, area.RH)};
    if (!reach) return {area.RW, area.RH};
    return {sideAround(area.CX, reach->xMin, reach->xMax, area.RW),
            sideAround(area.CY, reach->yMin, reach->yMax, area.RH)};
}

// The whole sheet where it is larger than the screen; otherwise the drawing's middle
// lies in the middle of the screen.
ReplayPopupOptions optionsFor(const std::string& path, Folder folder) {
    const Screen area = screen();
    const DrawingInfo info = loadDrawing(path, folder).value_or(DrawingDocument{}).info;
    const std::optional<Bounds> reach =
        reachOf(info, readFile(besides(path, info.drawFile), folder).value_or(""));
    const Vec2 sheet = sheetOf(info, reach);
    ReplayPopupOptions options{.place = Vec2{area.CX, area.CY},
                               .scaleValue = std::min(area.RW / sheet.x, area.RH / sheet.y),
                               .width = sheet.x,
                               .height = sheet.y,
                               .drawSpeed = {5, 10},
                               .isBare = true};
    if (reach && options.scaleValue == 1 && !info.isRemote())
        *options.place = *options.place + *options.place - reach->centre();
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
