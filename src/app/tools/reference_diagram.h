#pragma once

#include <string>

#include "engine/display/group.h"
#include "lib/scenes/context.h"

namespace ruxi {

struct ReferenceDiagramOptions {
    std::string picture;
    double inset = 60;  // the picture is so much narrower and lower than the frame
};

// A card at the top right that shows what is to be drawn. It begins collapsed, with only
// its edge on the screen; a touch opens and collapses it.
class ReferenceDiagram : public Group {
  public:
    using Options = ReferenceDiagramOptions;
    ReferenceDiagram(ReferenceDiagramOptions options, Context& scene)
        : options_(std::move(options)), scene_(scene) {}

    bool isShowed() const { return isShowed_; }  // open
    // As a touch does, but in silence.
    void toggle();

    // Off the screen, and back as it was.
    void hide();
    void show(double delay = 0);
    // While a stroke is drawn, an open card moves up into the corner, goes behind the
    // tools and takes no touches.
    void adjust();
    void resumeFromAdjust(double delay = 0);

  protected:
    void build() override;

  private:
    bool touch(const TouchEvent& event);
    Vec2 restingPlace() const;
    void slideTo(Vec2 place, double delay = 0, TransitionCallback done = {});

    ReferenceDiagramOptions options_;
    Context& scene_;
    Vec2 initPos_;  // where it rests when open
    bool isShowed_ = false, hasAdjusted_ = false, canTouch_ = true;
};

}  // namespace ruxi
