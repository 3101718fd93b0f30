/*
 * Builds the tray from a layout and fills it with tabs, of which one shows its picker at a time.
 * The place of a tab in `tabs_` also gives its position on the screen and the index that its
 * button selects. `build` has to run before tabs are added or `top` is asked, as they work on the
 * layout.
 */
#include "app/ui/scene_morphing/tray.h"

#include <algorithm>

#include "engine/display/image.h"
#include "engine/display/text.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/component/button.h"

namespace ruxi::morphing {

namespace {

const std::string folder = "assets/images/scene/morphing/tabs/", images = folder + "images/";
const char* const tabTemplate = "group/tabs/tag-1";

constexpr double tabStep = 0.95;  // of a tab's width: they overlap a little

}  // namespace

void Tray::build() {
    const Screen area = screen();
    layout_ = createIn<LayoutNode>(*this, folder + "layout.json");
    const Ref<DisplayObject> cardboard = layout_->require("group/cardboard");
    blockTouches(*cardboard);
    cardboard->setWidth(area.RW);
    layout_->require("group/paper")->setWidth(area.RW);
    layout_->require(tabTemplate)->isVisible = false;
    // On a screen with RW 1400 and W 1000 the tabs move 200 to the left. Where RW is the smaller
    // one they stay.
    layout_->require("group/tabs")->x -= std::max(0.0, (area.RW - area.W) / 2);  // to the left edge
    // Measured after the widening, because the centre and the lower edge are needed as they are
    // now.
    const Bounds base = cardboard->contentBounds();
    layout_->translate(area.CX - base.centre().x, area.B - base.yMax);
}

double Tray::top() const {
    return layout_->require("group/cardboard")->contentBounds().yMin;
}

AttachmentPicker& Tray::addTab(const std::string& type, AttachmentPickerOptions options) {
    const int index = static_cast<int>(tabs_.size());
    const Ref<Group> tab = layout_->clone(tabTemplate, *layout_->require<Group>("group/tabs")).as<Group>();
    tab->name = type;
    // With a template 200 wide the tabs start 190 apart, so the third one stands 380 to the right
    // of the first.
    tab->x += index * tabStep * layout_->info(tabTemplate).width;
    component::get<component::Button>(*tab)->onPress.add(
        [this, index](TouchEvent&) { selectByIndex(index); });

    const auto picker =
        createIn<AttachmentPicker>(*layout_->require<Group>("group/attach"), std::move(options));
    tabs_.push_back({addFace(*tab, "tab-2.png", type), addFace(*tab, "tab-1.png", type), picker});
    // Hides the new picker unless it is the first. It also means that adding a tab undoes a
    // selection made earlier.
    selectByIndex(0);
    return *picker;
}

Ref<Group> Tray::addFace(Group& tab, const std::string& image, const std::string& type) const {
    const Ref<Group> face = createIn<Group>(tab);
    createIn<Image>(*face, images + image);
    // A label picture for this role and type is used if its size is known, else the type is
    // written out as text.
    if (const std::string label = images + roleName_ + "-" + type + ".png"; recordedSize(label))
        createIn<Image>(*face, label);
    else
        createIn<Text>(*face, {.text = type, .size = 40, .colour = {0, 0, 0, 1}});
    return face;
}

// Goes through all tabs, so no note of the former selection is needed. An index outside the list
// would leave no picker visible.
void Tray::selectByIndex(int index) {
    for (int i = 0; i < std::ssize(tabs_); ++i) {
        const Tab& tab = tabs_[i];
        tab.selectedFace->isVisible = tab.picker->isVisible = i == index;
        tab.normalFace->isVisible = i != index;
    }
}

}  // namespace ruxi::morphing
