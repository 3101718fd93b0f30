#pragma once

#include "engine/base/signal.h"
#include "levels/documents/infos.h"

namespace ruxi::levels {

class LHParallaxNode;
class LHSprite;
class VandemapLoader;

// What a sprite reports. A listener may do anything, also remove the sprite.
struct SpriteEvents {
    Signal<LHSprite&> animationHasEnded;  // after each pass
    Signal<LHSprite&, const UserInfo&> animationHasChangedFrame;
    Signal<LHSprite&> pathMovementHasEnded, pathMovementHasChangedPoint;
};

// The same for all sprites, sent before their own, and what else levels report.
struct LevelEvents : SpriteEvents {
    Signal<VandemapLoader&, double> loadingProgress;  // from 0 to 1, of a full build
    Signal<LHParallaxNode&, LHSprite&> parallaxSpriteMovedBack;
};

// It lives as long as the program: listen with a Subscription.
inline LevelEvents& levelEvents() {
    static LevelEvents events;
    return events;
}

}  // namespace ruxi::levels
