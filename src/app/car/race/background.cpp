#include "app/car/race/background.h"

#include "engine/display/helpers.h"
#include "lib/system/path_info.h"
#include "lib/system/screen.h"
#include "lib/ui/component/endless_moving.h"

namespace ruxi::car {

namespace {

constexpr double skyScale = 1.25, defaultSpeed = 0.1, clampInset = 250;
// The camera moves a strip after it has wrapped, so pieces come this much before they are seen.
constexpr double stripWrapMargin = 120;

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
    const Ref<Group> pair = create<Group>();
    pair->name = key;
    bkgLayout_->insert(bkgLayout_->indexOf(first.get()), pair);
    bkgLayout_->replaceChild(key, pair);
    pair->insert(first);
    bkgLayout_->clone(key, *pair)->translate(first->width(), 0);
    bkgLayout_->clone(key, *pair)->translate(2 * first->width(), 0);
    return pair;
}

void Background::addStrip(const Ref<Group>& group, const LayoutSetting& setting) {
    if (group->name == "bg") {
        resetGroupCenter(*group);
        group->scale(skyScale, skyScale);
    }
    const Screen area = screen();
    component::add<component::EndlessMoving>(
        *group, {.speed = setting.number("auto_speed"),
                 .limit = Span{area.L - stripWrapMargin, area.R + stripWrapMargin}});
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
