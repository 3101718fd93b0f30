#pragma once

#include "engine/display/object.h"
#include "levels/documents/level_events.h"

namespace ruxi::levels {

// Moves a sprite along a list of points, taking the same time for every stretch. Each step moves the
// sprite by as much as the place on the path has changed, so a sprite that is moved by others takes its
// path along. The place lags one step behind the time. It is made paused.
class LHPathNode : public RefCounted {
  public:
    LHPathNode(std::vector<Vec2> points, LHSprite& sprite);

    double speed = 0.2;  // seconds for the whole path
    bool isCyclic = false;
    bool restartOtherEnd = false;       // a cyclic path jumps back to its start instead of turning round
    bool flipX = false, flipY = false;  // at each end of a cyclic path
    int axisOrientation = 0;            // the axis that points along the path: 0 none, 1 x, 2 y

    bool isPaused() const { return !everyTick_.isActive(); }
    int currentPoint() const { return current_ + 1; }  // where the present stretch begins, from 1
    int startAtEndPoint() const { return startAtEndPoint_; }
    bool movesWithDelta() const { return movesWithDelta_; }

    void setPaused(bool isPaused);
    void restart();
    // 1 reverses the points, unless that is the value already. 0 does not reverse them back. A sprite that
    // was placed on the path goes over to its other end; any other sets off from where it is.
    void setStartAtEndPoint(int end);
    // False places the sprite on the first point.
    void setMoveUsingDelta(bool usesDelta);
    // Moves another object in the sprite's place. The events still name the sprite.
    void setTarget(const Ref<DisplayObject>& target) { standIn_ = target; }
    // Ends the movement for good, also from within a listener.
    void removeSelf();

  private:
    DisplayObject& target() const;
    Vec2 placeOnPath() const;
    void step(double now);
    void face(Vec2 from, Vec2 to);
    void turnAtEnd();
    void announce(Signal<LHSprite&> SpriteEvents::*event);

    std::vector<Vec2> points_;
    LHSprite* sprite_;  // owns the node
    Ref<DisplayObject> standIn_;
    double initialAngle_;
    Vec2 previousPlace_;
    int current_ = 0, startAtEndPoint_ = 0;
    bool movesWithDelta_ = false, isOnPath_ = false;
    double elapsed_ = 0;  // seconds on the present stretch
    double time_;         // ms up to which time has been counted
    Subscription everyTick_;
};

}  // namespace ruxi::levels
