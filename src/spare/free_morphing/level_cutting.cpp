/*
 * Wraps a CutScene for use inside a level, over a background that blocks touches to what lies
 * below. The confirm button turns the group of cut-outs into one image and hands it on by a
 * signal; the back button signals a cancel. The scene doesn't remove itself, which is left to
 * whoever listens.
 */
#include "spare/free_morphing/level_cutting.h"

#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/widget.h"
#include "spare/free_morphing/cut_scene.h"
#include "spare/free_morphing/free_document.h"

namespace ruxi::spare {

namespace {

class LevelCutting : public levels::CuttingScene {
  public:
    explicit LevelCutting(std::string roleName) : roleName_(std::move(roleName)) {}

  protected:
    void build() override {
        constexpr double inset = 100;
        blockTouches(*addFullScreenColorBackground(*this, {1, 1, 1}));
        cutScene_ = createIn<CutScene>(*this, roleName_);
        addButton("back1.png", screen().L + inset, [this] { cancelled.emit(); });
        ui::Button& confirm = addButton("confirm.png", screen().R - inset, [this] {
            // If no image can be made, nothing is signalled and the scene stays open.
            if (const Ref<Image> figure = createImageOf(cutScene_->cutoffMgr().cutoffGroup()))
                completed.emit(figure);
        });
        // Hidden until the first part comes off, so there is something in the picture to hand on.
        confirm.isVisible = false;
        cutScene_->onCutoff.add([&confirm] { confirm.isVisible = true; });
    }

  private:
    // Removing the scene could destroy the button, and with it the running callback, so the extra
    // Ref lasts until the callback has returned.
    ui::Button& addButton(const std::string& image, double x, const std::function<void()>& onRelease) {
        constexpr double below = 100;
        const Ref<ui::Button> button = widget::newEasyButton(
            *this, ctx_, {.image = "assets/images/scene/common/" + image, .onRelease = [this, onRelease] {
                              const Ref<LevelCutting> alive = this;  // its owner removes it at either signal
                              onRelease();
                          }});
        button->translate(x, screen().T + below);
        return *button;
    }

    std::string roleName_;
    Context ctx_;
    Ref<CutScene> cutScene_;
};

}  // namespace

Ref<levels::CuttingScene> newCuttingScene(levels::LevelContext&, const levels::CuttingOptions& options) {
    // Takes what follows the last slash: "courses/dino" gives "dino". Without a slash, rfind()
    // returns npos, and adding 1 wraps to 0, which keeps the whole string.
    const std::string roleName = options.coursePath.substr(options.coursePath.rfind('/') + 1);
    if (!canBeCutOut(roleName)) return nullptr;
    return create<LevelCutting>(roleName);
}

}  // namespace ruxi::spare
