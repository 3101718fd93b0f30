#pragma once

#include "devtools/recorder/drawing_surface.h"
#include "lib/system/timer_manager.h"
#include "spare/strokes/record_player_canvas.h"

namespace ruxi::recorder {

// A sheet with both layers in one canvas, and two wheels under it. It knows no bones.
class LayeredCanvasManager : public DrawingSurface {
  public:
    explicit LayeredCanvasManager(Vec2 size) : DrawingSurface(size) {}

    // Once, five seconds after the first stroke began. Time spent on the wheels does not count.
    Signal<> onTimeUp;

    void setBrush(std::shared_ptr<BaseBrush> brush) override;
    void setCurrentCanvas(Layer layer) override;
    void setDrawable(bool isDrawable) override { canvas_->getCurrentLayer().setDrawable(isDrawable); }
    void prepareToDraw() override;
    void prepareToWheel() override;
    void record() { canvas_->record(); }
    void undo() { canvas_->undo(); }
    Json toData();

  protected:
    void build() override;
    void onRemove() override { timerMgr_.cancelAll(); }

  private:
    Ref<spare::RecordPlayerCanvas> canvas_;
    bool hasBegun_ = false;
    TimerManager timerMgr_;
};

}  // namespace ruxi::recorder
