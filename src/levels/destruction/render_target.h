#pragma once

#include "engine/display/container.h"

namespace ruxi::levels {

// Takes a layer's place, and shows the layer as one picture of the screen's size. So an object that erases in
// the layer erases nothing behind it. The layer is removed with it.
class RenderTarget : public Snapshot {
  public:
    // The layer looks as it did. It must have a parent.
    static Ref<RenderTarget> replace(const Ref<Group>& layer);
    explicit RenderTarget(Ref<Group> layer);

    const Ref<Group>& layer() const { return layer_; }
    // Draws the layer again.
    void update() { invalidate(); }
    // Moves the picture to the middle of the screen and shrinks it by `zoom`; moves the layer in it by
    // `shift` and enlarges it by `zoom`.
    void fitPosition(Vec2 shift, Vec2 zoom);
    // From now on the picture covers the screen wherever the groups above it go. A camera that moves in the
    // late frame must be listening already.
    void followScreen();
    // The layer's objects hear touches, in the coordinates of the picture. The rearmost is asked first.
    void deliverTouchEventToChildren();

  private:
    Vec2 screenCentre() const;
    void coverScreen();

    Ref<Group> layer_;
    Transform initTransfrom_;  // of the layer in its old parent
    Subscription everyTick_;
};

}  // namespace ruxi::levels
