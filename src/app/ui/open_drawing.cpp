#include "app/ui/open_drawing.h"

#include "app/courses/tutorial_draw_params.h"
#include "app/drawings/drawing_reach.h"
#include "app/tools/worktable.h"
#include "engine/device/viewport.h"
#include "engine/files/file.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"
#include "strokes/drawing/canvas_manager.h"

namespace ruxi {

namespace {

// A maximised window is a few hundredths wider or narrower than one without a title. The sheet then fills
// the window and a narrow edge of it lies outside, where it is kept: that is seen less than a strip of paper
// under the tray.
constexpr double slack = 1.05;

// A smaller sheet gets the whole window too, and grows. The drawing of a lesson is fitted to the page anyway.
Viewport layoutFor(const SavedDrawing& drawing) {
    const Viewport& window = windowViewport();
    const std::optional<DrawingDocument> document = loadDrawing(drawing.dataDir + "data.json");
    if (!document || fileExists(drawing.dataDir + "course.json")) return window;
    const DrawingInfo& info = document->info;
    std::optional<Bounds> reach;
    if (info.isRemote()) reach = reachOf(info, readFile(drawing.dataDir + info.drawFile).value_or(""));
    // A game for two has no tray, and is drawn down to the edge.
    if (reach) reach->yMax += screen().B - Worktable::drawingBounds().yMax;
    const Vec2 room = screenFor(window).size(), sheet = sheetOf(info, reach, room);
    const bool fills = sheet.x <= room.x * slack && sheet.y <= room.y * slack;
    return fills ? window : window.showing(sheet);
}

}  // namespace

void openDrawing(const SavedDrawing& drawing, int pageNo) {
    SceneChange change = transition::forward();
    change.viewport = layoutFor(drawing);
    gotoSceneBehindLoading(
        scene_info::tutorial_draw({.pageNo = pageNo, .dataDir = drawing.dataDir, .type = drawing.type}),
        std::move(change), CanvasManager::loadPictures(drawing.dataDir));
}

}  // namespace ruxi
