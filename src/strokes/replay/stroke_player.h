#pragma once

#include <memory>
#include <vector>

#include "lib/system/timer_manager.h"
#include "lib/system/transition_manager.h"
#include "strokes/records/stream_painter.h"
#include "strokes/replay/player_canvas.h"

namespace ruxi {

struct ReplayOptions {
    double width = 0, height = 0;  // of the canvases; 0: as large as the usable area
    int numCanvas = 1;             // one for each layer, the outline on top
    int drawSpeed = 5;             // points, or whatever else was recorded, in a tick
    bool manualStep = false;       // waits for playNextStep() after each step
    bool noDetail = false;         // no rest after a stroke
    Ref<DisplayObject> crayon;     // goes along with the line; its origin is the tip
};

// Draws recorded strokes again as a hand would: so many points a tick, with a
// short pause after each stroke. Subclasses say where the strokes come from.
class StrokePlayer : public Group {
  public:
    using Options = ReplayOptions;

    Signal<> onSubStepComplete;  // a stroke is done, and another of its step follows
    Signal<> onStepComplete;     // a step is done, and another follows
    Signal<> onAllComplete;

    // From where it stands. Where nothing is left it completes again.
    void play();
    // Ends the pause after a stroke or a step at once.
    void playNextStep();
    void stop();
    // After stop(): lets playNextStep() work again.
    void start();
    void setDrawSpeed(int drawSpeed) { options_.drawSpeed = drawSpeed; }
    void setNoDetail(bool noDetail) { options_.noDetail = noDetail; }
    void setManualStep(bool isManual) { options_.manualStep = isManual; }

    const std::vector<Ref<PlayerCanvas>>& canvasList() const { return canvasList_; }

  protected:
    explicit StrokePlayer(ReplayOptions options) : options_(std::move(options)) {}
    void build() override;
    void onRemove() override;

    // The next record to draw; an end record whenever there is nothing more.
    virtual DrawRecord next() = 0;
    virtual bool isAtEnd() const { return false; }  // whether it is already known that nothing follows
    // Whether `noDetail` also means one stroke a tick, painted in one pass.
    virtual bool canPaintWholeStrokes() const { return false; }

    StreamPainter& painter() { return *painter_; }
    void moveCrayon(Vec2 recordedPlace, double time = 0);
    void showCrayon(bool isShown);

    TimerManager timerMgr_;  // play() and stop() cancel what it runs

  private:
    void step();
    void take(const DrawRecord& record);
    void rest(double time);

    ReplayOptions options_;
    std::vector<Ref<PlayerCanvas>> canvasList_;
    std::unique_ptr<StreamPainter> painter_;
    bool isReading_ = false;
    TransitionManager transMgr_;
    Subscription everyTick_;
};

}  // namespace ruxi
