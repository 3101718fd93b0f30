/*
 * Fills the strip with a button for each entry of one table, and plays effects from the same
 * table. A press goes to use(), which spends the button and hands the name to the onThrow callback
 * without showing an effect here. A name given to play() creates the effect in the effect parent,
 * in place of the one on show. Thrown and played names are kept in separate sets, so throwing a
 * prank does not stop the partner's same prank from playing.
 */
#include "app/ui/two_device/magic_props.h"

#include <algorithm>

#include "app/animations/color_salute.h"
#include "app/animations/splats.h"
#include "lib/layout/psd_ui_manager.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"

namespace ruxi::two_device {

namespace {

using animations::ColorSalute, animations::InkSplats, animations::OilSplats, animations::ScreenEffect;

struct Prop {
    std::string_view name;
    double time;
    Ref<ScreenEffect> (*create)(Group&, Context&);
};

// Binds the extra argument Kind::connect, so that splats and salute fit the one function pointer
// type in the table.
template <class Kind>
Ref<ScreenEffect> createSplats(Group& parent, Context& owner) {
    return createIn<Kind>(parent, owner, Kind::connect);
}

Ref<ScreenEffect> createSalute(Group& parent, Context& owner) {
    return createIn<ColorSalute>(parent, owner);
}

constexpr std::array props{Prop{"art", 3500, createSplats<OilSplats>},
                           Prop{"octopus", 3500, createSplats<InkSplats>}, Prop{"tada", 5000, createSalute}};

void makeGrey(DisplayObject& object) {
    if (const auto shape = dynamic_cast<Shape*>(&object)) shape->fill.effect = "filter.grayscale";
    if (const auto group = dynamic_cast<Group*>(&object))
        for (const Ref<DisplayObject>& child : group->children()) makeGrey(*child);
}

}  // namespace

MagicProps::MagicProps(Context& owner, Group& pickerParent, Group& effectParent,
                       Callback<const std::string&> onThrow)
    : owner_(owner), effectParent_(effectParent), onThrow_(std::move(onThrow)) {
    sounds_.init();
    PsdUiManager uiMgr(owner, pickerParent, "assets/images/scene/connect/props_picker/layout.json");
    picker_ = &uiMgr.layout();
    uiMgr.layout().centering();
    picker_->x = screen().CX;
    picker_->y = screen().B - 0.55 * picker_->height();
    // Takes only new fingers: a stroke may run on beneath the strip.
    uiMgr.getChild("emoji-base")->addTouchListener([](TouchEvent&) { return true; });
    for (const Prop& prop : props) {
        const std::string name(prop.name), path = "group/" + name;
        uiMgr.registerButton(path, [this, name, button = uiMgr.getChild(path).get()] { use(name, *button); });
    }
}

MagicProps::~MagicProps() {
    clear();
    sounds_.destroy();
}

void MagicProps::use(const std::string& name, DisplayObject& button) {
    // A second press finds the name in the set and stops here.
    if (!thrown_.insert(name).second) return;
    makeGrey(button);
    component::get<component::Button>(button)->setOverScale(1);
    onThrow_(name);
    if (thrown_.size() == props.size())
        owner_.transMgr.add(picker_, {.time = 300, .y = screen().B + picker_->height()});
}

void MagicProps::play(const std::string& name) {
    const auto prop = std::ranges::find(props, name, &Prop::name);
    // Both checks come before clear(), so a refused name leaves the current effect running.
    if (prop == props.end() || !played_.insert(name).second) return;
    clear();
    shown_ = prop->create(effectParent_, owner_);
    shown_->name = "prop-" + name;
    shown_->startPlay();
    // The timer holds its own effect and not this object: it stops that one even after shown_ has
    // moved on, and skips it if clear() has removed it.
    owner_.timerMgr.setTimeout(prop->time, [effect = shown_] {
        if (!effect->isRemoved()) effect->stopPlay();
    });
}

void MagicProps::clear() {
    if (shown_) shown_->removeSelf();
}

}  // namespace ruxi::two_device
