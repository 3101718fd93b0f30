#pragma once

#include "levels/level_piece.h"
#include "lib/physics/physic_mtouch_dragger.h"

namespace ruxi::devtools {

// The sample export, in a world of its own. Whatever can move can be dragged, by
// any number of fingers.
class Playground : public Group {
  private:
    void build() override;
    void onRemove() override;
    // Joints are not seen: a string shows what hangs on what.
    void addString(Group& layer, const char* from, const char* to);

    Ref<levels::LevelPiece> piece_;
    Ref<PhysicMtouchDragger> dragger_;
};

}  // namespace ruxi::devtools
