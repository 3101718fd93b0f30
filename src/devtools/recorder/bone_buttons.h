#pragma once

#include "app/courses/spine_role.h"
#include "devtools/recorder/canvas_manager.h"
#include "engine/display/text.h"

namespace ruxi::recorder {

// A row of buttons, one for each bone that has pictures, and the records that draw each. Strokes go to
// the bone that is selected when they are committed. The role's pictures are the guide: half visible for
// the selected bone, faint for those still to draw, hidden for the others.
class DrawingWheelButtons : public Group {
  public:
    DrawingWheelButtons(CanvasManager& canvasLayer, const SpineRole& role,
                        const std::vector<std::string>& bones);

    Signal<bool> onChange;  // whether every bone has a record

    void setCurrentWheel(int index);
    void setCurrentPart(const std::string& boneName);  // nothing happens for a bone without a button
    // Commits the strokes of the current layer.
    void endStep();
    // Takes back the last of them, or else the selected bone's last record of that layer.
    void undoStep();

    int getWheelCount() const;  // of bones with records
    bool containsTargetSteps(Layer layer, const Record& record) const;
    bool containsCurrentSteps() const;
    // Of the bones with records, after the strokes of both layers were committed.
    std::vector<BoneEntry> getData();
    // Draws a saved course, and gives each bone its records.
    void edit(const Course& course);

  protected:
    void build() override;

  private:
    struct Bone {
        std::string name;
        std::vector<Ref<DisplayObject>> parts;
        Bounds partsBox;
        Ref<Rect> button;
        Ref<Text> label;
        std::array<std::vector<Record>, 2> records;

        bool isEmpty() const { return records[outlineLayer].empty() && records[colorLayer].empty(); }
        std::optional<Bounds> bounds() const;
    };
    void addButton(int index);
    void addCurrentData(Layer layer, const Record& record);
    void recordAll();
    void updateLooks();
    void checkCanGoToNextStep() { onChange.emit(getWheelCount() == std::ssize(list_)); }

    CanvasManager& canvasLayer_;
    std::vector<Bone> list_;
    int currentIndex_ = 0;
};

}  // namespace ruxi::recorder
