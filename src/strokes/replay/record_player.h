#pragma once

#include "strokes/replay/stroke_player.h"

namespace ruxi {

// Demonstrates recorded steps: the pen of a course. The crayon glides from stroke
// to stroke. All steps are drawn on one canvas. With `noDetail` each stroke takes one tick.
class RecordPlayer : public StrokePlayer {
  public:
    // With a colour all strokes are drawn in it.
    RecordPlayer(ReplayOptions options, RecordList records, std::optional<Colour> manualColor = {});

    PlayerCanvas& canvas() const { return *canvasList()[0]; }
    int getCurrentStepIndex() const { return static_cast<int>(record_); }  // how many steps are done
    Colour getCurrentColor() const;  // the manual one, else that of the first stroke

    // Goes on from a stroke of a step, both counted from 0. What is drawn stays.
    void setCurrentStep(int step, int stroke = 0);
    // Goes back so many steps, from the first stroke of the step that is under way.
    // What is drawn stays.
    void undo(int count);
    void clearPrevDraw() { canvas().clear(); }
    // Back to the start, waiting for play().
    void reset(bool keepsPicture = false);
    void setData(RecordList records);

  protected:
    void build() override;
    bool canPaintWholeStrokes() const override { return true; }
    DrawRecord next() override;
    bool isAtEnd() const override { return record_ == records_.size(); }

  private:
    void go(std::size_t record);
    void glideToStroke(double time);
    DrawRecord endStroke();

    RecordList records_;
    std::optional<Colour> manualColor_;
    std::size_t record_ = 0, stroke_ = 0, point_ = 0;  // to be drawn next
};

}  // namespace ruxi
