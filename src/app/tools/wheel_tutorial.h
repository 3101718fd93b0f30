#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "engine/files/json.h"
#include "strokes/canvas/record_canvas.h"

namespace ruxi {

struct WheelTutorialOptions {
    std::string name;
    double width = 0, height = 0;
    double expandValue = 0;  // the canvases are so much wider and higher
    std::shared_ptr<BaseBrush> brush;
};

// A wheel that a child paints itself: an outline canvas over a colour canvas.
class WheelTutorial : public Group {
  public:
    using Options = WheelTutorialOptions;
    explicit WheelTutorial(WheelTutorialOptions options) : options_(std::move(options)) {}

    // Of fingers on either canvas.
    Signal<> drawBegan, drawReleased;

    RecordCanvas& currentCanvas() const { return *canvasList_[current_]; }
    void setCurrentCanvas(int layer) { current_ = layer == 2 ? 1 : 0; }  // 1 is the upper one
    void setDrawable(bool isDrawable);  // the current one; the other never is

    Json toData() const;
    // Saves its picture in a folder of the documents folder, and returns the path. Nothing
    // when that fails, or when its name is more than a file's.
    std::optional<std::string> saveToFile(const std::string& folder);

  protected:
    void build() override;

  private:
    WheelTutorialOptions options_;
    std::array<Ref<RecordCanvas>, 2> canvasList_;
    int current_ = 0;
};

}  // namespace ruxi
