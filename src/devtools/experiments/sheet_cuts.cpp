/*
 * Two experiments with sheets. One puts the indexed frames of a sheet on the layer as named images
 * and, 200 ms later, saves the layer's children one by one, so anything else on the layer by then
 * is saved too. The other cuts a still empty canvas texture into strips and draws into it
 * afterwards, when the strips are already on screen.
 */
#include "devtools/experiments/sheet_cuts.h"

#include "engine/base/error.h"
#include "engine/display/canvas_texture.h"
#include "engine/display/capture.h"
#include "engine/files/listing.h"
#include "lib/graphics/pictures.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

void SplitSprite::init(const std::any&) {
    const std::string path = res("sheet8_wheels");
    const std::optional<SheetInfo> info = getSheetInfo(path);
    if (!info) throw ProgramError("no sheet " + path);
    log(path, std::to_string(info->sheet->count()) + " frames");
    for (const auto& [frameName, index] : info->frameIndex) {
        const Frame& frame = info->sheet->frame(index);
        createIn<Image>(layer(), info->sheet->picture(index), frame.width, frame.height, screen().CX,
                        screen().CY)
            ->name = frameName + ".png";
    }
    timerMgr.setTimeout(200, [this, path] { saveFrames(path + "/"); });
}

void SplitSprite::saveFrames(const std::string& folder) {
    // The name already ends in ".png", so folder and name make the whole path. A failed save is
    // reported and the loop goes on with the next image.
    for (const Ref<DisplayObject>& image : layer().children()) {
        if (makeFolder(folder) && saveObject(*image, folder + image->name))
            print(image->name);
        else
            reportError("Could not save " + folder + image->name);
    }
}

void TestTextureSheet::init(const std::any&) {
    constexpr int strips = 5;
    constexpr double side = 1000, stripWidth = side / strips;
    for (const double square : {side, 800.0})
        createIn<Rect>(layer(), screen().CX, screen().CY, square, square);

    const Ref<CanvasTexture> texture = new CanvasTexture(side, side);
    const Ref<Sheet> sheet = Sheet::grid(texture, stripWidth, side, strips, side, side);
    const Ref<Group> group = createIn<Group>(layer(), screen().L, screen().CY);
    // Each strip is placed by its centre: strip 0 at 100, strip 4 at 900, so the five cover 0 to
    // 1000 of the group without gaps.
    for (int i = 0; i < strips; ++i)
        createIn<Image>(*group, sheet->picture(i), stripWidth, side, (i + 0.5) * stripWidth, 0);

    timerMgr.setTimeout(2000, [this, texture, group] {
        const Ref<Image> body = create<Image>(res("car_body1.png"));
        body->scale(2, 2);
        texture->draw(body);
        texture->invalidate();
        timerMgr.setInterval(10, [group] { group->x += 2; });
    });
}

}  // namespace ruxi::devtools
