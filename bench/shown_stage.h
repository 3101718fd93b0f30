#pragma once

#include <cmath>

#include "engine/device/viewport.h"
#include "engine/display/group.h"
#include "engine/draw/painter.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen_picture.h"
#include "measure.h"

namespace ruxi {

// The stage as a window shows it that is as large as the engine was told: 768 × 1024, unless a bench asks for
// another.
class ShownStage {
  public:
    static int width() { return static_cast<int>(std::lround(viewport().visibleWidth * viewport().scale)); }
    static int height() { return static_cast<int>(std::lround(viewport().visibleHeight * viewport().scale)); }

    static void list(DrawList& list) {
        list.clear();
        Painter painter(list, viewport().toWindow(width(), height()));
        painter.pushClip(viewport().visibleArea());
        stage().paint(painter);
        painter.popClip();
    }

    // Paints what has changed since the last picture, as the window does. Returns when that is finished.
    void paint() {
        list(picture_.next());
        picture_.paint(width(), height());
        finishRendering();
    }

  private:
    ScreenPicture picture_;
};

// The slowest tick in ms of the main thread: by itself, and with its picture.
struct SlowestTick {
    double alone = 0, shown = 0;

    void add(ShownStage& window, const Work& tick) {
        const double time = ownCost(tick);
        alone = std::max(alone, time);
        shown = std::max(shown, time + ownCost([&] { window.paint(); }));
    }
    void report(const std::string& name, Aim aloneAim, Aim shownAim) const {
        ruxi::report(name + ", slowest tick without its picture", alone, "ms", aloneAim);
        ruxi::report("  the same with its picture, main thread", shown, "ms", shownAim);
    }
};

}  // namespace ruxi
