#include "engine/dialogs/toast.h"

#include "engine/device/viewport.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/layer.h"
#include "engine/display/shape.h"
#include "engine/display/text.h"
#include "engine/display/text_layout.h"
#include "engine/display/transitions.h"
#include "engine/time/timers.h"

namespace ruxi {

namespace {
constexpr double usualTime = 2000, fadeTime = 200;
constexpr double widest = 1100, fromEdge = 160;
}  // namespace

void hideToast() {
    if (const Ref<DisplayObject> toast = dialogLayer().child("toast")) toast->removeSelf();
}

void showToast(const std::string& text, double milliseconds) {
    hideToast();

    const Ref<Group> toast = createIn<Group>(dialogLayer());
    toast->name = "toast";
    const Ref<Rect> strip = createIn<Rect>(*toast, 0, 0, 0, 0, 48);
    strip->setFillColor(house::paper);
    strip->strokeWidth = 8;
    strip->strokeColour = house::ink;
    TextOptions words{.text = text, .size = 52, .colour = house::ink};
    if (TextLayout(words).width() > widest) words.width = widest;
    const Ref<Text> shown = createIn<Text>(*toast, words);
    strip->setSize(shown->width() + 120, shown->height() + 60);

    const Bounds area = viewport().visibleArea();
    toast->x = area.centre().x;
    toast->y = area.yMax - fromEdge - strip->height() / 2;
    toast->alpha = 0;
    transitions().add(toast, {.time = fadeTime, .alpha = 1});
    timers().start(milliseconds > 0 ? milliseconds : usualTime, [toast] {
        transitions().add(toast,
                          {.time = fadeTime, .alpha = 0, .onComplete = [toast] { toast->removeSelf(); }});
    });
}

}  // namespace ruxi
