/*
 * Gives the experiments small shared tools: centring an object, timing a piece of work, making
 * brushes and adding a lever.
 */
#include "devtools/experiments/helpers.h"

#include <chrono>
#include <cstdio>

#include "engine/display/image.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

void putInTheMiddle(DisplayObject& object) {
    const Vec2 middle = object.worldPlace();
    object.translate(screen().CX - middle.x, screen().CY - middle.y);
}

std::string timeOf(const std::function<void()>& work) {
    // A steady clock is not moved by changes of the system time, so the difference cannot be
    // negative.
    const auto start = std::chrono::steady_clock::now();
    work();
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    char text[32];
    std::snprintf(text, sizeof text, "%.2f ms", time.count());
    return text;
}

std::shared_ptr<BaseBrush> newBrush(std::string_view preset) {
    const auto brush = std::make_shared<BaseBrush>();
    brush->loadPreset(findBrushPreset(preset));
    return brush;
}

std::shared_ptr<BaseBrush> newThinPen() {
    // newBrush makes a new brush on each call, so the size scale set here touches no other brush.
    const auto brush = newBrush("brush_test04");
    brush->setSizeScale(0.2);
    return brush;
}

Lever addLever(Group& parent) {
    const Ref<Group> group = createIn<Group>(parent);
    const Lever lever{createIn<Image>(*group, "assets/test/control1.png"),
                      createIn<Image>(*group, "assets/test/control2.png")};
    lever.handle->name = "lever";
    // Puts the handle's origin at its lower end, so that it turns about the middle of the base.
    lever.handle->anchorY = 1;
    group->translate(screen().R - group->width(), screen().B - group->height() / 2);
    return lever;
}

}  // namespace ruxi::devtools
