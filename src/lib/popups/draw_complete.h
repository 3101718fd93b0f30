#pragma once

#include <optional>

#include "lib/popups/popup_motion.h"
#include "lib/scenes/context.h"

namespace ruxi {

struct DrawCompleteOptions {
    Ref<DisplayObject> drawing;
    std::optional<Vec2> realWH;  // of what was drawn in it; it is never enlarged then
    Callback<> onBack;           // saves and leaves; the popup stays meanwhile
    Callback<> onClose;          // the child goes on drawing
};

// Shows a finished drawing in a frame, and asks whether it is really finished.
class DrawComplete : public Group {
  public:
    DrawComplete(Context& scene, DrawCompleteOptions options) : scene_(scene), options_(std::move(options)) {}

    std::optional<PopupMotion> popupMotion;

  protected:
    void build() override;

  private:
    void showDrawing(Group& frame, Vec2 room);

    Context& scene_;
    DrawCompleteOptions options_;
};

}  // namespace ruxi
