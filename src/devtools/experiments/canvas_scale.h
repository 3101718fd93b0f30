#pragma once

#include "devtools/test_base.h"
#include "strokes/replay/player_canvas.h"

namespace ruxi::devtools {

// Two brushes, each on its half of the screen, under one size slider. Its controls make pictures of crayon
// dabs, and show the frames of a tip.
class TestCanvasScale : public TestBase {
  public:
    TestCanvasScale() : TestBase("TestCanvasScale") {}

  private:
    struct Half {
        Ref<PlayerCanvas> canvas;
        Ref<Text> size;
        void showSize() const;
    };

    void init(const std::any&) override;
    void compareBrush();
    Half addHalf(const char* preset, double size, double canvasY, double textY);
    void genBrush();
    void saveStamps(const Group& stamps);
    void loadSprite();

    Half top_, bottom_;
    Ref<Group> stampRow_;
    Ref<DisplayObject> sprite_;
};

}  // namespace ruxi::devtools
