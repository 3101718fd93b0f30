#pragma once

#include <string>
#include <vector>

#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/storage/data_manager.h"
#include "strokes/brush/base_brush.h"
#include "strokes/records/draw_data_pack.h"
#include "strokes/records/drawing_info.h"

namespace ruxi {

// One finger's way across a drawing, in content coordinates.
struct DrawnLine {
    BrushLook brush;
    int layer = 1;
    std::vector<Vec2> way;
};

// Puts a drawing into the documents folder as it is while a child draws it: strokes,
// and no pictures yet. It becomes the newest of the list.
inline void keepDrawing(const std::string& name, const std::vector<DrawnLine>& lines, DrawingInfo info = {},
                        const char* type = "temp") {
    const Ref<DrawDataPacker> packer = packStream();
    for (const DrawnLine& line : lines) {
        const int finger = packer->takeFingerId();
        packer->packBrush(line.brush, line.layer, finger);
        for (const Vec2& place : line.way) packer->packPointWithId(place, finger);
        packer->packFingerEnd(finger);
        packer->freeFingerId(finger);
        packer->packStepEnd();
    }
    const std::string folder = "data/" + name;
    makeFolder(folder);
    writeFile(folder + "/draw.pack", packer->stream());
    writeFile(folder + "/data.json", encodeJson(toJson(DrawingDocument{.info = std::move(info)})));
    Json list = Data.load("saved.data", Json::array());
    list.push_back({{"name", name}, {"uploaded", false}, {"type", type}});
    Data.save("saved.data", list);
}

}  // namespace ruxi
