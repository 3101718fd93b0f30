#pragma once

#include "app/ui/two_device/game_canvas.h"
#include "devtools/test_base.h"
#include "strokes/records/stream_painter.h"

namespace ruxi::devtools {

// The pieces of the drawing contest on one screen: fingers trace a faint character, then the drawing is
// replayed from its stream and scored.
class TestMulitouchCanvas : public TestBase {
  public:
    TestMulitouchCanvas() : TestBase("TestMulitouchCanvas") {}

  private:
    void init(const std::any&) override;
    void addCanvas();
    void addCourseRole(const std::string& typeName);
    void addButtons();
    void addResultPopup();

    // Ends the drawing, saves its stream and returns it.
    std::string finishDrawing();
    void play2();  // with the player
    void play();   // record by record from a reader
    void readRecords();
    void showScore();
    void debugCourseRole();

    Grid grid_;
    CellSet courseCells_;
    Ref<two_device::GridMultitouchCanvas> canvas_;
    Ref<DisplayObject> undoButton_, recordBttn_, player_;
    std::optional<DrawDataReader> reader_;
    std::optional<StreamPainter> painter_;
};

}  // namespace ruxi::devtools
