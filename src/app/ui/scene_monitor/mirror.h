#pragma once

#include "app/connect/screen_params.h"
#include "app/ui/scene_monitor/mirror_canvas.h"

namespace ruxi::monitor {

// The canvases of a TV, laid out for a mode, and what the mirrored page says to them. Each
// has the size of the sender's drawing area and is fitted into its place.
class Mirror : public Group {
  public:
    explicit Mirror(MonitorParams params) : params_(std::move(params)) {}

    void drawTouches(std::string_view batch);
    void obey(const std::string& signal, const std::string& bytes);
    void endStrokes();
    void redraw();

  protected:
    void build() override;

  private:
    void addCanvas(const Bounds& place, int layer = 1);
    void addHalves();
    void drawInBlack(const Ref<MirrorCanvas>& canvas, std::string stream);
    void drawStream(std::string stream);

    MonitorParams params_;
    // Outline and colours, the page's own drawing and its partner's, or a single one.
    std::vector<Ref<MirrorCanvas>> canvasList_;
};

}  // namespace ruxi::monitor
