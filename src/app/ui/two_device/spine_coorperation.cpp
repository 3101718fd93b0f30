/*
 * Builds one child's view of a shared character: of() picks the child's set of bones and a
 * skeleton file, and build() sorts the mesh parts into faint guides and finished ones. The guides
 * gathered there are what showGuides() switches and getDrawRegion() measures, so both need build()
 * to have run.
 */
#include "app/ui/two_device/spine_coorperation.h"

#include <algorithm>

#include "strokes/drawing/record_data_mesh.h"

namespace ruxi::two_device {

Ref<SpineCoorperation> SpineCoorperation::of(const Character& character, int configIndex) {
    // configIndex counts from 1, so 1 takes the first entry; at() throws on an unknown role or
    // index.
    const PartSet& own = roleConfig().at(character.typeName).at(configIndex - 1);
    if (!character.spineJsonPath.empty()) return create<SpineCoorperation>(character.spineJsonPath, own);
    const SkeletonFile file =
        Combination(roleFolder(character.typeName)).createCombinedJsonFile(character.combinationKey);
    return create<SpineCoorperation>(file.path, own);
}

void SpineCoorperation::build() {
    // A guide must show on the partner's coloured parts too.
    constexpr double guideAlpha = 0.35, finishedAlpha = 0.75;
    SpineRecord::build();
    for (const RolePart& part : parts()) {
        if (!part.view.as<RecordDataMesh>()) continue;
        const bool isOwn = std::ranges::count(bonesList_, bonesConfig.getBoneTypeName(part.bone())) > 0;
        part.view->alpha = isOwn ? guideAlpha : finishedAlpha;
        if (isOwn) guides_.push_back(part.view);
    }
}

void SpineCoorperation::showGuides(bool isShown) {
    for (const Ref<DisplayObject>& guide : guides_) guide->isVisible = isShown;
}

std::optional<Bounds> SpineCoorperation::getDrawRegion() const {
    std::optional<Bounds> region;
    // The first guide is united with itself, which starts the region.
    for (const Ref<DisplayObject>& guide : guides_)
        region = guide->contentBounds().united(region.value_or(guide->contentBounds()));
    return region;
}

}  // namespace ruxi::two_device
