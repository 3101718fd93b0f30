#pragma once

#include <string>
#include <vector>

#include "engine/display/group.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"

namespace ruxi::car {

struct PopOutColumnOptions {
    std::vector<std::string> icons;  // file names among the page's buttons
    bool fitsIcons = false;          // large ones are shrunk into the button
    Callback<int> onChoose;          // from 0
};

// Shows the chosen one of several round buttons. A tap pops all of them out upwards; the next tap
// chooses one and folds them again, and a touch elsewhere only folds them.
class PopOutColumn : public Group {
  public:
    using Options = PopOutColumnOptions;
    explicit PopOutColumn(PopOutColumnOptions options) : options_(std::move(options)) {}

    void pop();
    void shrink();
    // As if that button had been tapped. From 0, in the order of the icons.
    void choose(int index);
    // The same by its place in the pile, from the bottom. Nothing happens where there is none.
    void selectByIndex(int place);

  protected:
    void build() override;
    void onRemove() override { detector_->removeSelf(); }

  private:
    Ref<Group> addButton(int index);
    void tap(int index);

    PopOutColumnOptions options_;
    std::vector<Ref<Group>> buttons_;
    int chosen_ = 0;
    bool isOpen_ = false;
    Ref<DisplayObject> detector_;  // of touches elsewhere; it lies on the stage
    TransitionManager transMgr_;
};

}  // namespace ruxi::car
