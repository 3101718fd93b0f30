#pragma once

#include "app/connect/screen_params.h"
#include "app/ui/scene_monitor/mirror_canvas.h"
#include "strokes/records/stream_loader.h"
#include "strokes/sharing/paint_budget.h"

namespace ruxi::monitor {

// The canvases of a TV, laid out for a mode, and what the mirrored page says to them. Each
// has the size of the sender's drawing area and is fitted into its place.
class Mirror : public Group {
  public:
    explicit Mirror(MonitorParams params) : params_(std::move(params)) {}

    // Paints the drawing that it was opened with, and calls `done`.
    void start(std::function<void()> done);
    void drawTouches(std::string_view batch);
    void obey(const std::string& signal, const std::string& bytes);
    bool isBusy() const { return budget_.isBusy(); }
    bool isFull() const { return budget_.hasRefused(); }  // it takes no more strokes
    void endStrokes();
    void redraw();

  protected:
    void build() override;

  private:
    void addCanvas(const Bounds& place, int layer = 1);
    void addHalves();
    PaintBudget::Capacity capacity() const;
    void undo(std::size_t canvas);
    void drawInBlack(const Ref<MirrorCanvas>& canvas, const std::string& stream);
    void drawStream(const std::string& stream);

    MonitorParams params_;
    PaintBudget budget_{capacity()};  // for two children
    // Outline and colours, the page's own drawing and its partner's, or a single one.
    std::vector<Ref<MirrorCanvas>> canvasList_;
    std::optional<StreamLoader> loader_;
};

}  // namespace ruxi::monitor
