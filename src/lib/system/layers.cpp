/*
 * Makes the two lasting layers on first use, keeps them in function statics, and makes them anew
 * if they have been removed since.
 */
#include "lib/system/layers.h"

#include "engine/display/group.h"
#include "engine/scene/scenes.h"
#include "lib/system/screen.h"

namespace ruxi {

Rect& defaultBackground() {
    static Ref<Rect> background;
    if (!background || background->isRemoved()) {
        const Screen area = screen();
        background = create<Rect>(area.CX, area.CY, largestScreen, largestScreen);
        stage().sendToBack(background);
    }
    return *background;
}

Group& globalContainer() {
    static Ref<Group> container;
    if (!container || container->isRemoved()) {
        container = create<Group>();
        container->insert(&scenes().stage());
        stage().sendToBack(container);
        // Sending the container to the back may have put it below the background, so the
        // background has to go last.
        stage().sendToBack(&defaultBackground());
    }
    return *container;
}

}  // namespace ruxi
