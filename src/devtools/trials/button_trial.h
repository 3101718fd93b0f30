#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/display/text.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// A trial screen on paper, with rows of buttons at the bottom and a line at the top that tells what
// happened. Played files read that line.
class ButtonTrial : public MyScene {
  protected:
    struct Control {
        std::string name;
        std::function<void()> onTap;
    };

    // Makes what is tried, in view().
    virtual void fill() = 0;
    // Up to five buttons, above the rows added before.
    void addButtonRow(const std::vector<Control>& controls);
    void say(const std::string& text) { status_->setText(text); }

    void onCreate() final;
    void onShow(ScenePhase phase) override;

  private:
    Ref<Text> status_;
    int rows_ = 0;
};

}  // namespace ruxi::devtools
