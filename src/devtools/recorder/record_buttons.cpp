/*
 * Offers two buttons that pass their taps on to the row of bones, and slides in and out together
 * with that row. The row is held by reference, so it has to outlive the buttons.
 */
#include "devtools/recorder/record_buttons.h"

#include "engine/display/text.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"

namespace ruxi::recorder {

void Buttons::build() {
    const Ref<LayoutNode> layout = createIn<LayoutNode>(*this, "buttons");
    // The layout has to contain both places, g/1 and g/2.
    addButton(*layout->require<Group>("g/1"), "step_end", "一步结束", [this] { bones_.endStep(); });
    addButton(*layout->require<Group>("g/2"), "undo_step", "撤销一步", [this] { bones_.undoStep(); });
}

void Buttons::addButton(Group& place, const std::string& buttonName, const std::string& label,
                        Callback<> onRelease) {
    const Ref<Group> button = createIn<Group>(place);
    button->name = buttonName;
    createIn<Rect>(*button, 0, 0, 120, 150, 12);
    createIn<Text>(*button, {.text = label, .size = 24, .colour = {1, 0, 0}});
    component::add<component::Button>(*button, {.onRelease = [onRelease] { onRelease(); }});
}

void Buttons::show() {
    // The row appears or vanishes at once, while the buttons take their time to slide.
    bones_.isVisible = true;
    slideTo(0);
}

void Buttons::hide() {
    bones_.isVisible = false;
    slideTo(screen().L - 0.55 * contentHeight());
}

void Buttons::slideTo(double place) {
    // A slide still under way is dropped, or show() right after hide() would leave two transitions
    // pulling at x.
    transMgr_.cancelAll();
    transMgr_.add(this, {.time = 200, .x = place});
}

}  // namespace ruxi::recorder
