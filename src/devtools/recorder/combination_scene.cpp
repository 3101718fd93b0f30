/*
 * Sets the size, place and look of the recorder's character, and finds where a variant has to
 * land. The methods override steps of the morphing scene and work on the role they are given,
 * without state of their own.
 */
#include "devtools/recorder/combination_scene.h"

#include <algorithm>

#include "lib/graphics/display.h"
#include "lib/system/screen.h"

namespace ruxi::recorder {

void CombinationScene::fitRole(SpinePartialRender& role) const {
    constexpr Vec2 freeWhenWide{360, 800}, freeWhenTall{390, 1161};
    const Screen area = screen();
    // A screen of 1920 by 1080 leaves 1560 by 280 for the role. A square one counts as tall.
    zoomObject(role, Vec2{area.RW, area.RH} - (area.RW > area.RH ? freeWhenWide : freeWhenTall));
}

void CombinationScene::placeRole(SpinePartialRender& role) const {
    constexpr double overTray = 32;
    const Bounds box = role.contentBounds();
    // The shift is relative to the present box, so the role needs its final size before this.
    role.translate(screen().CX - box.centre().x, room().yMax - overTray - box.yMax);
}

void CombinationScene::dressRole(SpinePartialRender& role) const {
    constexpr double paleness = 0.25;
    role.eachPart(
        [&](const RolePart& part) { part.object->alpha = isUntouched(*part.slot->bone) ? paleness : 1; });
}

Bounds CombinationScene::landingPlace(const SpinePartialRender& role,
                                      const std::vector<Partial>& parts) const {
    std::optional<Bounds> place;
    role.eachPart([&](const RolePart& part) {
        // A part counts as soon as one of the variant's partials covers its bone.
        if (std::ranges::none_of(parts, [&](const Partial& each) { return each.covers(*part.slot->bone); }))
            return;
        const Bounds box = part.object->contentBounds();
        place = place ? place->united(box) : box;
    });
    // Without a matching part, the whole character is the target.
    return place.value_or(role.contentBounds());
}

}  // namespace ruxi::recorder
