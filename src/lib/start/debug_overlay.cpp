/*
 * Puts developer aids on the stage: status lines that frame listeners refresh and lift to the
 * front, texts that are reused between calls, and red marks that timers remove. The reused texts
 * live in static references inside their functions. Both of those functions ask a debug switch
 * before they draw, but the logging one first emits its text to the signal.
 */
#include "lib/start/debug_overlay.h"

#include <unistd.h>

#include <cstdio>
#include <fstream>

#include "engine/display/group.h"
#include "engine/display/text.h"
#include "engine/display/touches.h"
#include "engine/draw/texture.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "engine/time/timers.h"
#include "lib/config/app.h"
#include "lib/system/logger.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

// The second number in statm counts resident pages, so 2560 pages of 4096 bytes give 2560 * 4 =
// 10240 KB. If the file cannot be read, the result is 0.
long residentKilobytes() {
    std::ifstream pages("/proc/self/statm");
    long all = 0, resident = 0;
    pages >> all >> resident;
    return resident * (sysconf(_SC_PAGESIZE) / 1024);
}

// Groups do not count, only what is in them.
int getDisplayObjectsNum(const Group& group) {
    int count = 0;
    for (const Ref<DisplayObject>& child : group.children()) {
        const Ref<Group> inner = child.as<Group>();
        count += inner ? getDisplayObjectsNum(*inner) : 1;
    }
    return count;
}

std::string usage(int ticksASecond) {
    char line[160];
    std::snprintf(line, sizeof line, "system:%ldKB texture:%.3fMB objects:%d FPS: %d", residentKilobytes(),
                  textureMemory() / 1048576.0, getDisplayObjectsNum(stage()), ticksASecond);
    return line;
}

}  // namespace

void showMemoryUsageOnScreenTop() {
    const Ref<Text> line = create<Text>({.text = usage(60),
                                         .x = screen().CX - 50,
                                         .y = screen().T + 35,
                                         .size = 40,
                                         .colour = Colour::fromHex("ff0000aa")});
    line->alpha = 0.8;
    // The listener carries its own count and start time, hence mutable. After at least 1000 ms it
    // shows the ticks counted and begins again; until then the 60 given above is what shows.
    enterFrame().add([line, ticks = 0, since = wallTimeMs()](const FrameEvent&) mutable {
        stage().bringToFront(line);
        ++ticks;
        if (wallTimeMs() - since < 1000) return;
        line->setText(usage(ticks));
        ticks = 0;
        since = wallTimeMs();
    });
}

void showTouches() {
    const Ref<Text> line =
        create<Text>({.x = screen().R - 250, .y = screen().T + 80, .size = 60, .colour = {1, 0, 0, 1}});
    enterFrame().add([line](const FrameEvent&) {
        line->setText("TOUCHES:" + std::to_string(touches().getAllTouchCount()));
        stage().bringToFront(line);
    });
}

void debugOnScreen(const std::string& text) {
    if (!Log.debugMode) return;
    static Ref<Text> line;
    // The static reference outlives the line's place on the stage, so being set is not enough.
    if (!line || line->isRemoved()) {
        line = create<Text>(
            {.x = screen().L, .y = screen().B - 100, .size = 64, .colour = Colour::fromHex("ff0000aa")});
        line->anchorX = 0;
        line->alpha = 0.5;
    }
    line->setText(text);
}

Signal<const std::string&>& screenLog() {
    static Signal<const std::string&> signal;
    return signal;
}

void logOnScreen(const std::string& text) {
    screenLog().emit(text);
    if (!app().config.debug) return;
    static Ref<Text> line;
    static Ref<Timer> hiding;
    // Without this the timer of the last text would hide the new one early: of texts at 0 and 3000
    // ms, the second would vanish at 4000 and not at 7000.
    if (hiding) hiding->cancel();
    if (!line || line->isRemoved())
        line = create<Text>({.x = screen().CX, .size = 50, .colour = {1, 0, 1, 1}});
    line->setText(text);
    // Set after the text, which decides the height: a height of 60 gives T + 120.
    line->y = screen().T + line->height() / 2 + 90;
    line->isVisible = true;
    stage().bringToFront(line);
    // Statics are not captured, so the timer gets a reference of its own, and hides the line it
    // was started for even if another has replaced it.
    hiding = timers().start(4000, [line = line] { line->isVisible = false; });
}

Ref<Rect> rangeDisplay(const Bounds& box, double duration) {
    const Ref<Rect> frame = create<Rect>(box.centre().x, box.centre().y, box.width(), box.height());
    frame->fill = Fill::none();
    frame->strokeColour = {1, 0, 0};
    frame->strokeWidth = 10;
    timers().start(duration, [frame] { frame->removeSelf(); });
    return frame;
}

Ref<Circle> pointDisplay(Vec2 point) {
    const Ref<Circle> dot = create<Circle>(point.x, point.y, 8);
    dot->setFillColor(1, 0, 0, 0.5);
    timers().start(3000, [dot] { dot->removeSelf(); });
    return dot;
}

}  // namespace ruxi
