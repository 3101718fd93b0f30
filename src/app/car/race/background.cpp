#include "app/car/race/background.h"

#include "engine/display/helpers.h"
#include "lib/system/path_info.h"
#include "lib/system/screen.h"
#include "lib/ui/component/endless_moving.h"

namespace ruxi::car {

namespace {

constexpr double skyScale = 1.25, defaultSpeed = 0.1, clampInset = 250;

// Where pieces wrap around. The camera moves a strip after that, so they come a little before they are seen.
Span stripLimit() {
    constexpr double margin = 120;
    return {screen().L - margin, screen().R + margin};
}

}  // namespace

Background::Background(Group& parent, const std::string& layoutName) {
    if (!isBareName(layoutName)) throw ProgramError(layoutName + " is not the name of a background");
    bkgLayout_ = createIn<LayoutNode>(parent, layoutName);
    for (const Ref<DisplayObject>& child : bkgLayout_->children()) {
        const LayoutRecord& record = bkgLayout_->info(child->name);
        const Ref<Group> group = record.setting.isOn("combine") ? combine(record.key) : child.as<Group>();
        if (record.isGroup) addStrip(group, record.setting);
    }
}

Ref<Group> Background::combine(const std::string& key) {
    const Ref<DisplayObject> first = bkgLayout_->getChild(key);
    const Ref<Group> strip = create<Group>();
    strip->name = key;
    bkgLayout_->insert(bkgLayout_->indexOf(first.get()), strip);
    bkgLayout_->replaceChild(key, strip);
    strip->insert(first);
    // While one wraps around, the others fill the screen.
    const double step = first->width();
    for (double x = step; x < stripLimit().length() + step; x += step)
        bkgLayout_->clone(key, *strip)->translate(x, 0);
    return strip;
}

void Background::addStrip(const Ref<Group>& group, const LayoutSetting& setting) {
    if (group->name == "bg") {
        resetGroupCenter(*group);
        group->scale(skyScale, skyScale);
    }
    component::add<component::EndlessMoving>(*group,
                                             {.speed = setting.number("auto_speed"), .limit = stripLimit()});
    const Bounds box = group->contentBounds();
    strips_.push_back({group,
                       {.moveRatioX = setting.has("speed") ? setting.number("speed") : defaultSpeed,
                        .moveRatioY = 0.6,
                        .scaleRatio = 0.3,
                        .lockY = true,
                        .lockScale = true,
                        .clampInfo = {{box.yMin + clampInset, box.yMax - clampInset}}}});
}

void Background::setPaused(bool isPaused) {
    using component::EndlessMoving;
    for (const Strip& strip : strips_)
        isPaused ? component::disable<EndlessMoving>(*strip.group)
                 : component::enable<EndlessMoving>(*strip.group);
}

void Background::addToCamera(Camera& camera) {
    for (const Strip& strip : strips_) camera.addLayer(strip.group->name, strip.group, strip.options);
}

}  // namespace ruxi::car
