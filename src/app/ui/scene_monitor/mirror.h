#pragma once

#include "app/connect/screen_params.h"
#include "app/ui/scene_monitor/mirror_canvas.h"
#include "strokes/sharing/paint_budget.h"

namespace ruxi::monitor {

// The canvases of a TV, laid out for a mode, and what the mirrored page says to them. Each
// has the size of the sender's drawing area and is fitted into its place.
class Mirror : public Group {
  public:
    explicit Mirror(MonitorParams params) : params_(std::move(params)) {}

    void drawTouches(std::string_view batch);
    void obey(const std::string& signal, const std::string& bytes);
    bool isBusy() const { return budget_.isBusy(); }
    bool isFull() const { return budget_.isMemoryFull(); }  // it takes no more strokes
    void endStrokes();
    void redraw();

  protected:
    void build() override;

  private:
    void addCanvas(const Bounds& place, int layer = 1);
    void addHalves();
    void undo(std::size_t canvas);
    void drawInBlack(const Ref<MirrorCanvas>& canvas, std::string stream);
    void drawStream(std::string stream);

    MonitorParams params_;
    // For two children. Strokes grow longer where the sender's canvas is shrunk.
    PaintBudget budget_{
        {.work = PaintBudget::wholeDrawing.work * std::min(1.0, params_.canvasScale), .memory = 120e6}};
    // Outline and colours, the page's own drawing and its partner's, or a single one.
    std::vector<Ref<MirrorCanvas>> canvasList_;
};

}  // namespace ruxi::monitor
