/*
 * Builds a dimmed popup with a framed plate, a grid of numbered keys and a close button. The keys
 * and the close button come from one local helper, whose release handler removes the whole list
 * and then runs the callback it was given. Nothing is kept besides the display objects themselves.
 */
#include "spare/popups/test_level_select.h"

#include <algorithm>

#include "engine/display/image.h"
#include "lib/math/geometry.h"
#include "lib/popups/popup_motion.h"
#include "lib/system/screen.h"
#include "lib/ui/layout.h"
#include "lib/ui/ui.h"

namespace ruxi::spare {

namespace {
constexpr int rows = 5, columns = 7;
constexpr const char* closeImage = "assets/images/scene/common/close.png";
constexpr const char* keyImage = "assets/images/scene/calculater/button.png";
}  // namespace

Ref<Group> createTestLevelList(Callback<int> onChoose) {
    const Ref<Group> list = create<Group>();
    addDimmer(*list, 0.2);
    const Bounds box = inset(screen().bounds(), 200);
    const Ref<Rect> plate =
        createIn<Rect>(*list, box.centre().x, box.centre().y, box.width(), box.height(), 36);
    plate->strokeWidth = 20;
    plate->strokeColour = {1, 0, 0};

    const auto addButton = [&list = *list](const ui::ButtonFace& face, Callback<> then) {
        // The list is held by plain reference: a counted one inside its own child would form a
        // ring and keep both alive.
        const auto release = [&list, then] {
            // Removing the list may destroy the button and this handler with it, so the callback
            // is copied to the stack first.
            const Callback<> kept = then;
            list.removeSelf();
            kept();
        };
        return createIn<ui::Button>(
            list, {.faces = {face}, .overScale = 1, .onRelease = release, .touchRange = std::nullopt});
    };
    // Closing has no callback of its own, so onChoose is not called.
    const Ref<ui::Button> close = addButton({closeImage}, {});
    close->translate(box.xMax - 0.3 * close->width(), box.yMin + 0.3 * close->height());
    // The image must have a recorded size, or value() throws.
    const double keyWidth = recordedSize(keyImage).value().width;
    int number = 0;
    for (const GridSlot& slot :
         layoutSetting({.row = rows, .column = columns, .box = inset(box, 50)}, rows * columns)) {
        const std::string label = std::to_string(++number);
        // Keys shrink to fit their slot but never grow: for an image 200 wide, a slot of 150 gives
        // 0.75 and one of 300 gives 1. The number is captured by value, so each key keeps its own
        // while the count moves on.
        const Ref<ui::Button> button = addButton({keyImage, std::min(1.0, slot.width / keyWidth)},
                                                 [onChoose, number] { onChoose(number); });
        button->name = label;
        button->setText({.text = label, .size = 60, .font = Font::rounded, .colour = {1, 1, 1}});
        button->translate(slot.x, slot.y);
    }
    return list;
}

}  // namespace ruxi::spare
