#pragma once

#include "levels/games/mini_game_base.h"
#include "lib/system/object_trans.h"

namespace ruxi::levels {

// The child builds something out of bricks, which the level has hidden; then the end object's trigger fires.
// Also the base of the other games with a picker, which is in sight from start() to stop().
class ToyBrick : public MiniGameBase {
  public:
    using MiniGameBase::MiniGameBase;

    void init(const GameObjects& objects, const Values& extension) override;
    void show() override;
    void hide() override;
    void start() override { show(); }
    void stop() override { hide(); }

  protected:
    // Takes a picker that stands in its place, and puts it away.
    void setPicker(const Ref<DisplayObject>& picker);

  private:
    Ref<DisplayObject> pickerView_;
    std::optional<ObjectTrans> slide_;
    double shownY_ = 0, hiddenY_ = 0;
};

}  // namespace ruxi::levels
