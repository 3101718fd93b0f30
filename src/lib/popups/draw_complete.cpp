/*
 * Builds a popup that fits a finished drawing into a frame and offers two ways on. build() picks
 * one of two layouts, sets up the motion around the centred group, lets showDrawing() scale and
 * hang the drawing, and then wires the buttons: back just calls its callback, while close removes
 * the popup first.
 */
#include "lib/popups/draw_complete.h"

#include "lib/graphics/display.h"
#include "lib/layout/psd_ui_manager.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

// A drawing that is wider than high hangs in a lying frame, where the screen has room for that.
bool isLying(const DrawCompleteOptions& options) {
    // With 1.2 as the limit, 1300 by 1000 lies and 1200 by 1000 stays upright.
    constexpr double widestUpright = 1.2, leastScreen = 2400;
    if (!options.drawing || screen().RW < leastScreen) return false;
    const Vec2 size = options.realWH.value_or(Vec2{options.drawing->width(), options.drawing->height()});
    return size.x > widestUpright * size.y;
}

}  // namespace

void DrawComplete::build() {
    name = "draw_complete";
    addDimmer(*this, 0.65);
    PsdUiManager uiMgr(scene_, *this, isLying(options_) ? "draw_complete_wide" : "draw_complete");
    const Ref<LayoutNode> selectGroup = uiMgr.layout().require<LayoutNode>("root/selectGroup");
    selectGroup->centering();
    selectGroup->x = screen().CX;
    selectGroup->y = screen().CY;
    // This comes after centring, because the motion records the group's place and scale as they
    // are now.
    popupMotion.emplace(scene_.transMgr, *this, *selectGroup);

    const LayoutRecord& base = selectGroup->info("base");
    if (options_.drawing) showDrawing(*selectGroup->require<Group>("base"), {base.width, base.height});
    uiMgr.registerButton("root/selectGroup/back", options_.onBack);
    uiMgr.registerButton("root/selectGroup/close", [this] {
        // removeSelf() may drop the last other reference, and options_ goes with the popup, so
        // self holds it until onClose has returned.
        const Ref<DrawComplete> self = this;
        removeSelf();
        options_.onClose();
    });
}

void DrawComplete::showDrawing(Group& frame, Vec2 room) {
    DisplayObject& drawing = *options_.drawing;
    if (options_.realWH) {
        const Vec2 factor = getObjectScaleValue(*options_.realWH, room, ZoomMode::clamp);
        drawing.scale(factor.x, factor.y);
    } else {
        zoomObject(drawing, room);
    }
    frame.insert(&drawing);
    drawing.x = drawing.y = 0;
}

}  // namespace ruxi
