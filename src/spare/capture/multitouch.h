#pragma once

#include "engine/display/shape.h"
#include "lib/system/callback.h"

namespace ruxi::spare {

// Lets fingers anywhere on the screen move an object and zoom it from 0.5 to 2. Turning fingers swing
// it round them, but it stays upright. Each finger has a dot; in the simulator a dot stays until it is
// tapped twice, so that a mouse can pinch. It lies just below the object; removing it ends all that.
class PinchTracker : public Rect {
  public:
    PinchTracker(Ref<DisplayObject> tiedObject, Callback<> onMoved);

  protected:
    void build() override;
    void onRemove() override;

  private:
    struct Dot {
        Ref<Circle> mark;
        Vec2 place;  // on the screen
        Vec2 arm;    // from the centre of the dots
    };

    void addDot(const TouchEvent& event);
    bool touchDot(Circle& mark, const TouchEvent& event);
    void removeDot(Circle& mark);
    Vec2 centre() const;
    void measure();
    void follow();

    Ref<DisplayObject> tiedObject_;
    Callback<> onMoved_;
    std::vector<Dot> dots_;
    Vec2 prevCentre_;
};

Ref<PinchTracker> addMultiTouch(DisplayObject& object, Callback<> onMoved = {});

// Puts an object on a point of the screen.
void placeOnScreen(DisplayObject& object, Vec2 point);

}  // namespace ruxi::spare
