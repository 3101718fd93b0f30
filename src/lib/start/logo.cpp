/*
 * Covers the stage with one paper-coloured group, kept in a file-wide reference, and fades it out
 * on request. Whether a callback is given decides if that reference is given up or stays for a
 * later call.
 */
#include "lib/start/logo.h"

#include <utility>

#include "engine/app/facts.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/group.h"
#include "engine/display/image.h"
#include "engine/display/transitions.h"
#include "engine/time/timers.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"

namespace ruxi {

namespace {
Ref<Group> logo;
}

void showLogo(std::function<void()> then) {
    const Screen area = screen();
    logo = create<Group>(area.CX, area.CY);
    logo->name = "logo";
    createIn<Rect>(*logo, 0, 0, area.RW, area.RH)->setFillColor(house::paper);
    createIn<Image>(*logo, "assets/images/logo/logo.png")->setSize(290, 126);
    blockTouches(*logo);
    timers().start(100, std::move(then));
}

void destroyLogo(std::function<void()> then) {
    if (!logo || logo->isRemoved()) {
        if (then) then();
        return;
    }
    // With a callback the reference is emptied at once, so a second call during the fade runs its
    // own callback without waiting.
    const Ref<Group> old = then ? std::exchange(logo, nullptr) : logo;
    transitions().add(old,
                      {.time = 300, .delay = 500, .alpha = 0, .onComplete = [old, then = std::move(then)] {
                           if (!then) return;
                           old->removeSelf();
                           then();
                       }});
}

std::string titlePicture() {
    // A code of "zh_CN" takes title-zh, a bare "zh" takes title.
    const char* const name = languageCode().starts_with("zh_") ? "title-zh" : "title";
    return std::string("assets/images/scene/home/") + name + ".png";
}

}  // namespace ruxi
