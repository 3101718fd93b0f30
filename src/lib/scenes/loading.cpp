#include "lib/scenes/loading.h"

#include <utility>
#include <vector>

#include "engine/display/image.h"
#include "engine/time/timers.h"
#include "engine/time/transitions.h"
#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/system/layers.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"

namespace ruxi {

namespace loading {

namespace {

Ref<Group> instance;
std::vector<Callback<>> waiting;  // for its end

void end() {
    std::exchange(instance, nullptr)->removeSelf();
    for (const Callback<>& done : std::exchange(waiting, {})) guarded([&] { done(); });
}

}  // namespace

bool isShown() {
    return instance && !instance->isRemoved();
}

void start(Callback<> onReady) {
    if (isShown()) return;
    waiting.clear();
    const Screen area = screen();
    instance = createIn<Group>(globalContainer(), area.CX, area.CY);
    instance->name = "loading";
    repeatFill(*createIn<Rect>(*instance, 0, 0, area.RW, area.RH), "assets/images/bg_texture.jpg");
    createIn<Image>(*instance, "assets/images/scene/loading/loading.png", 0, -40);
    blockTouches(*instance);
    // No timer of a screen: it must survive the change.
    timers().start(500, [onReady = std::move(onReady)] { onReady(); });
}

void destroy(Callback<> done) {
    if (!isShown()) return done();
    waiting.push_back(std::move(done));
    if (waiting.size() > 1) return;
    transitions().add(instance, {.time = 300, .delay = 100, .alpha = 0, .onComplete = end});
}

}  // namespace loading

namespace loading_sprite {

namespace {

Ref<Group> instance;
Ref<Sprite> spinner;

void make(Group& parent) {
    const Screen area = screen();
    instance = createIn<Group>(parent);
    instance->name = "loading_sprite";
    blockTouches(*addFullScreenColorBackground(*instance, {0.2, 0.2, 0.2, 0.3}));
    const Ref<Texture> texture = loadTexture("assets/images/scene/webview/loading-sprite.png");
    spinner = createIn<Sprite>(*instance, Sheet::grid(texture, 64, 64, 12, 768, 64),
                               std::vector<Sequence>{{.name = "loading", .count = 12, .time = 600}}, area.CX,
                               area.CY);
}

}  // namespace

void show(Group& parent) {
    if (!instance || instance->isRemoved()) make(parent);
    parent.insert(instance);
    instance->isVisible = true;
    spinner->play();
}

void hide() {
    if (!instance) return;
    instance->isVisible = false;
    spinner->pause();
}

}  // namespace loading_sprite

}  // namespace ruxi
