#pragma once

#include <string>
#include <vector>

#include "engine/display/image.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"
#include "lib/ui/picker_view.h"

namespace ruxi::spare {

// A row along the bottom of the screen, of those fill textures that the program has. It hands them on by
// names such as "large/img_300".
class TexturePicker : public PickerView {
  protected:
    TexturePicker(double pitch, Callback<const std::string&> onPick);

    void build() override;
    Ref<DisplayObject> onCellRender(int index) override;
    virtual void select(int index) = 0;

    std::string textureOf(int index) const { return "large/" + names_[index]; }

    const std::vector<std::string> names_;
    Callback<const std::string&> onPick_;
    std::vector<Ref<Group>> cells_;

  private:
    double pitch_;
};

// Textures to fill with. A ring marks the current one, which is handed on at the start and at every tap.
class PaintPicker : public TexturePicker {
  public:
    explicit PaintPicker(Callback<const std::string&> onPick);

  protected:
    void build() override;
    void select(int index) override;

  private:
    Ref<Image> marker_;
};

// Papers to cut from. The first is current at the start; only a change is handed on.
class PaperPicker : public TexturePicker {
  public:
    explicit PaperPicker(Callback<const std::string&> onPick);

    std::string currentPaper() const { return textureOf(current_); }
    // It slides below the screen, and back.
    void hide();
    void show();

  protected:
    void build() override;
    void select(int index) override;

  private:
    void slideTo(double y);

    int current_ = 0;
    double restY_ = 0;
    TransitionManager transMgr_;
};

}  // namespace ruxi::spare
