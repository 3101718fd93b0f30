#pragma once

#include "levels/documents/node_list.h"

namespace ruxi::levels {

// Moves sprites, each by its own ratio. A continuous node scrolls by itself and wraps its sprites around the
// screen: direction 0 is to the right, 1 to the left, 2 down, 3 up. Any other follows setPosition().
class LHParallaxNode : public RefCounted {
  public:
    // Sprites that are not in the list are skipped.
    LHParallaxNode(const ParallaxInfo& info, const NodeList& nodes);

    const std::string lhUniqueName;
    const bool isContinuous;
    const int direction;

    void addChild(const Ref<LHSprite>& sprite, Vec2 ratio);
    void removeChild(const Ref<LHSprite>& sprite);
    std::vector<Ref<LHSprite>> spritesInNode() const;

    double speed() const { return speed_; }
    void setSpeed(double speed);      // of a continuous node, in units a second; at least 0
    void setPosition(Vec2 position);  // of the other kind; the sprites follow in the next tick
    // A continuous node moves the sprite back by `delta`, the other kind puts it at `position`.
    void setPositionOnPointNode(Vec2 position, LHSprite& sprite, Vec2 delta) const;
    bool isPaused() const { return isPaused_; }
    void setPaused(bool isPaused);
    // Resuming undoes only a pause of this kind.
    void setPausedByLoader(bool isPaused);
    // The sprites stay where they are.
    void removeSelf();

  private:
    struct Member {
        Ref<LHSprite> sprite;
        Vec2 ratio;
    };
    void listenWhileMoving();
    void step(double now);
    void wrap(LHSprite& sprite);

    std::vector<Member> members_;
    double speed_;
    Vec2 position_, lastPosition_;
    Vec2 screenSize_;
    Bounds screens_{0, 0, 1, 0};  // how many screens the sprites span on each side
    bool isPaused_ = false, wasPausedByLoader_ = false;
    double firstTick_;  // in which nothing moves
    Subscription everyTick_;
};

}  // namespace ruxi::levels
