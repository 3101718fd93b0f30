#pragma once

#include "engine/sound/sounds.h"
#include "levels/games/controlled/control.h"

namespace ruxi::levels {

// A magnet that loads boxes onto a lorry. While "$open" is "true" it pulls up the boxes right under it. It
// holds them while "$get_box" is "true", or "ready" with "$open". The level moves the magnet, and sends the
// lorry off with the game's signal; others are "controller_hide", "attract" and "release".
class CarTransportBox : public Control {
  public:
    using Control::Control;

    void init(const GameObjects& objects, const Values& extension) override;
    void start() override;

  private:
    struct Box {
        Ref<DisplayObject> object;
        bool standby = false;  // under the magnet
        bool isBound = false;
    };

    void onRemove() override { engine_.stop(); }
    void tick();
    bool isUnderMagnet(const Ref<DisplayObject>& box) const;
    void attract();
    void release();
    void setBound(Box& box, bool isBound);
    void depart(const GameObjects& objects);

    Ref<DisplayObject> magnet_, yellowLook_, greenLook_;  // three pictures, of which one shows
    std::vector<Box> boxes_;
    SoundPlay engine_;
};

}  // namespace ruxi::levels
