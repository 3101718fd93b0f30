#include "spare/popups/test_level_select.h"

#include "lib/math/geometry.h"
#include "lib/popups/popup_motion.h"
#include "lib/system/screen.h"
#include "lib/ui/layout.h"
#include "lib/ui/ui.h"

namespace ruxi::spare {

namespace {
constexpr int rows = 5, columns = 7;
constexpr const char* buttonImage = "assets/images/scene/common/close.png";
}  // namespace

Ref<Group> createTestLevelList(Callback<int> onChoose) {
    const Ref<Group> list = create<Group>();
    addDimmer(*list, 0.2);
    const Bounds box = inset(screen().bounds(), 200);
    const Ref<Rect> plate =
        createIn<Rect>(*list, box.centre().x, box.centre().y, box.width(), box.height(), 36);
    plate->strokeWidth = 20;
    plate->strokeColour = {1, 0, 0};

    const auto addButton = [&list = *list](const std::string& name, Callback<> then) {
        const auto release = [&list, then] {
            const Callback<> kept = then;
            list.removeSelf();
            kept();
        };
        const Ref<ui::Button> button = createIn<ui::Button>(
            list, {.image = buttonImage, .overScale = 1, .onRelease = release, .touchRange = std::nullopt});
        button->name = name;
        return button;
    };
    const Ref<ui::Button> close = addButton("close", {});
    close->translate(box.xMax - 0.3 * close->width(), box.yMin + 0.3 * close->height());
    int number = 0;
    for (const GridSlot& slot :
         layoutSetting({.row = rows, .column = columns, .box = inset(box, 100)}, rows * columns)) {
        const std::string label = std::to_string(++number);
        const Ref<ui::Button> button = addButton(label, [onChoose, number] { onChoose(number); });
        button->setText({.text = label, .size = 108, .font = Font::systemBold, .colour = {0, 0, 1, 0.8}});
        button->translate(slot.x, slot.y);
    }
    return list;
}

}  // namespace ruxi::spare
