#include "app/drawings/drawing_reach.h"

#include <algorithm>

#include "lib/system/screen.h"
#include "strokes/drawing/pieces.h"
#include "strokes/records/draw_data_reader.h"

namespace ruxi {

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

// Damaged strokes may lie anywhere.
static double sideAround(double middle, double low, double high, double room) {
    const double needed = 2 * std::max(middle - low, high - middle);
    return needed > room ? std::min(needed + crayonWidth, largestCanvas) : room;
}

Vec2 sheetAround(const Bounds& reach, Vec2 room) {
    return {sideAround(screen().CX, reach.xMin, reach.xMax, room.x),
            sideAround(screen().CY, reach.yMin, reach.yMax, room.y)};
}

Vec2 sheetOf(const DrawingInfo& info, const std::optional<Bounds>& reach, Vec2 room) {
    if (!info.isRemote()) return info.canvasSize;
    return reach ? sheetAround(*reach, room) : room;
}

}  // namespace ruxi
