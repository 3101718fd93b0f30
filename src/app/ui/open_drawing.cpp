#include "app/ui/open_drawing.h"

#include <algorithm>

#include "app/courses/tutorial_draw_params.h"
#include "app/drawings/drawing_reach.h"
#include "app/tools/worktable.h"
#include "engine/device/viewport.h"
#include "engine/files/file.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"
#include "strokes/drawing/canvas_manager.h"
#include "strokes/records/draw_data_reader.h"

namespace ruxi {

namespace {

// A maximised window is a few hundredths wider or narrower than one without a title. The sheet then fills
// the window and a narrow edge of it lies outside, where it is kept: that is seen less than a strip of paper
// under the tray.
constexpr double slack = 1.05;

// How large a screen shows all that was drawn. `strokes`: without those that were taken back.
Vec2 screenAround(const DrawingInfo& info, const std::string& strokes, bool isLesson, Vec2 room) {
    std::optional<Bounds> reach = reachOf(info, strokes);
    if (!reach) return room;
    const Screen area = screen();
    const Bounds aboveTray = Worktable::drawingBounds();
    if (isLesson) {  // the page fits the painting to its height, whatever lies beside it
        const double height = reachOf({}, strokes).value_or(*reach).height() + crayonWidth;
        const double fit = std::min(1.0, aboveTray.height() / height);
        reach->xMin = area.CX + (reach->xMin - area.CX) * fit;
        reach->xMax = area.CX + (reach->xMax - area.CX) * fit;
        return {sheetAround(*reach, room).x, room.y};
    }
    // A finger may run on over the tray. A game for two had none, and was drawn down to the edge.
    reach->yMax = std::min(reach->yMax + area.B - aboveTray.yMax, area.CY + info.canvasSize.y / 2);
    return sheetAround(*reach, room);
}

// A smaller sheet gets the whole window too, and grows. Of a larger one only those sides lie outside on which
// nothing was drawn.
Viewport layoutFor(const SavedDrawing& drawing) {
    const Viewport& window = windowViewport();
    const std::optional<DrawingDocument> document = loadDrawing(drawing.dataDir + "data.json");
    if (!document) return window;
    const DrawingInfo& info = document->info;
    const bool isLesson = fileExists(drawing.dataDir + "course.json"),
               hasSheet = !isLesson && !info.isRemote();
    const Vec2 room = screenFor(window).size(), sheet = info.canvasSize;
    const auto fits = [room](Vec2 size) { return size.x <= room.x * slack && size.y <= room.y * slack; };
    if (hasSheet && fits(sheet)) return window;  // without reading all its strokes, which takes a moment
    const std::string strokes = withoutUndone(readFile(drawing.dataDir + info.drawFile).value_or(""));
    Vec2 shown = screenAround(info, strokes, isLesson, room);
    if (hasSheet)
        shown = {shown.x > room.x ? sheet.x : std::min(sheet.x, room.x),
                 shown.y > room.y ? sheet.y : std::min(sheet.y, room.y)};
    return fits(shown) ? window : window.showing(shown);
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
