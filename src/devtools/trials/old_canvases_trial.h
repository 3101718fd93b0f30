#pragma once

#include "devtools/test_base.h"
#include "spare/strokes/record_player_canvas.h"
#include "spare/strokes/user_canvas.h"

namespace ruxi::devtools {

// Above, the canvas for one finger, with a drawing region; below, the one with layers.
class OldCanvasesTrial : public TestBase {
  public:
    OldCanvasesTrial() : TestBase("old_canvases") {}

  protected:
    void init(const std::any& params) override;

  private:
    void addUserCanvas();
    void addLayeredCanvas();
    void chooseLayer(int layer);
    void compress();
    void updateCaptions();

    std::shared_ptr<BaseBrush> layerBrush_ = std::make_shared<BaseBrush>();
    Ref<spare::UserCanvas> user_;
    Ref<spare::RecordPlayerCanvas> layered_;
    Ref<Text> userCaption_, layeredCaption_;
    bool isUserLast_ = true;  // which of them was drawn on last
};

}  // namespace ruxi::devtools
