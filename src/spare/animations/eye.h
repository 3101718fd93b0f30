#pragma once

#include <string>
#include <vector>

#include "engine/display/group.h"

namespace ruxi::spare {

struct EyeOptions {
    // Pictures: the white, the eyeball, a lid, and the mask that clips them all.
    std::string eyeBase, eye, eyelid, mask;
    Ref<DisplayObject> tEyelid, bEyelid;      // ready lids, in place of the picture
    double tRatio = 0, bRatio = 0;            // how much of the open eye the top and bottom lid cover
    double tBlinkRatio = 1, bBlinkRatio = 0;  // how far they close in a blink
    double wRatio = 1, hRatio = 1;            // the share of its range that the eyeball uses
    bool touchable = false;                   // it follows fingers by itself
};

// An eye that looks at a point, blinks, closes and squints. A touchable one watches the touches that
// no object took: it stares at a finger and closes under one, and the eyes tied to it squint.
class Eye : public Group {
  public:
    using Options = EyeOptions;
    explicit Eye(Options options) : options_(std::move(options)) {}

    double alertness = 10;  // ms that the eyeball takes in stare()

    // The eyeball goes to the edge of its range towards a point in content coordinates.
    void stare(Vec2 point);
    void enterFrameStare(Vec2 point);  // at once
    // The eyeball returns to the centre after the delay, and the lids open.
    void resume(double delay = 250);

    // It counts as closed or squinting until it has opened fully.
    void open(double delay = 500);
    void close();
    void squint();
    void blink();

    void setEyelidRatio(double top, double bottom);  // the lids jump there
    void setBlinkRatio(double top, double bottom);
    void setMoveRangeRatio(double across, double down);

    // Puts another listener in place of the eye's own, or none.
    void addTouchHandle(TouchListener listener);
    // Installs the eye's own listener, if it is touchable. A new eye has done that.
    void start();

    // One way: the other eye squints when this one is touched.
    void tiedEyes(const Ref<Eye>& other);
    bool anyTiedEyesClosed() const;
    bool anyTiedEyesSquinting() const;
    bool anyTiedEyesDisturbed() const;

    bool isClosed() const { return isClosed_; }
    bool isSquinting() const { return isSquinting_; }
    bool isDisturbed() const { return isDisturbed_; }  // a finger rests on it
    const Ref<DisplayObject>& getEye() const { return ball_; }

  protected:
    void build() override;
    void onRemove() override;

  private:
    Ref<DisplayObject> addLid(const Ref<DisplayObject>& given);
    double topOpen() const { return -top_->height() * (1 - options_.tRatio); }
    double bottomOpen() const { return bottom_->height() * (1 - options_.bRatio); }
    void narrowTo(double topShare, double bottomShare);
    Vec2 gazeTowards(Vec2 point) const;
    void follow(const TouchEvent& event);

    Options options_;
    Ref<DisplayObject> white_, ball_, top_, bottom_;
    std::vector<Ref<Eye>> linkedEyes_;
    bool isClosed_ = false, isSquinting_ = false, isDisturbed_ = false;
    Subscription touches_;
};

}  // namespace ruxi::spare
