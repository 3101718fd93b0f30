#pragma once

#include "engine/display/shape.h"
#include "levels/documents/lh_animation_node.h"
#include "levels/documents/lh_node.h"
#include "levels/documents/lh_path_node.h"
#include "levels/level_piece.h"

namespace ruxi::levels {

// A sprite of a level document: a picture, an animation, or the hidden placeholder of a captured picture.
// It has no body until it is asked to make one. Animation, path, joints and listeners go with it.
class LHSprite : public Rect, public LHNode {
  public:
    // On top of a group. Null, with a console line, when its sheet, frame or image is missing.
    static Ref<LHSprite> spriteWithInfo(Group& parent, const SpriteInfo& info,
                                        const VandemapSettings& settings = levelSettings());
    LHSprite(SpriteInfo info, VandemapSettings settings);  // see above

    const SpriteInfo spriteInfo;
    const VandemapSettings settings;  // with spriteInfo, all that a copy needs
    SpriteEvents events;
    std::vector<LHFixture> lhFixtures;
    std::vector<LevelJoint> lhAttachedJoint;   // removed ones stay listed
    VandemapLoader* lhParentLoader = nullptr;  // whose document holds it, as long as that exists

    const char* kind() const override { return "image"; }
    void show(const SheetPicture& picture);

    void createPhysicObjectForSprite(const PhysicProperties& properties) override;
    // Sets the scale, and makes a body that exists anew.
    void transformScale(double x, double y);
    // Stops what runs; resuming starts only that again.
    void setPausedByLoader(bool isPaused) override;

    // Without an active animation these do nothing. Frames count from 1.
    const Ref<LHAnimationNode>& activeAnimation() const { return activeAnimation_; }
    // Shows its first frame, paused. An unknown name leaves the sprite without an active animation.
    void prepareAnimationNamed(std::string_view name);
    void playAnimation();
    void pauseAnimation();
    void restartAnimation();
    void setAnimationFrame(int number);
    void setNextFrame() { setAnimationFrame(currentAnimationFrame() + 1); }
    void setPreviousFrame() { setAnimationFrame(currentAnimationFrame() - 1); }
    void setNextFrameAndLoop();
    void setPreviousFrameAndLoop();
    int currentAnimationFrame() const { return activeAnimation_ ? activeAnimation_->currentFrame() : -1; }
    int numberOfFrames() const { return activeAnimation_ ? activeAnimation_->numberOfFrames() : 0; }
    std::string animationName() const { return activeAnimation_ ? activeAnimation_->lhUniqueName : ""; }
    bool isAnimationPaused() const { return !activeAnimation_ || activeAnimation_->isPaused(); }
    bool isAnimationAtLastFrame() const { return numberOfFrames() == currentAnimationFrame(); }

    // Without a path movement these do nothing. Its speed and flags are set on the node.
    const Ref<LHPathNode>& pathMovement() const { return pathMovement_; }
    // Makes a paused movement with the sprite's defaults, in place of the one it has. The track is looked
    // for in the sprite's own document first.
    void prepareMovementOnPathWithUniqueName(const std::string& name);
    void preparePathMovement() override;
    void startPathMovement() override;
    void pausePathMovement() override;
    void stopPathMovement() override;  // for good: the path must be prepared again
    void restartPathMovement();
    void setPathMovementStartPoint(int point);
    void setPathMovementOrientation(int orientation);
    bool startsPathAtLaunch() const override { return spriteInfo.path.startsAtLaunch; }
    bool isPathMovementPaused() const { return !pathMovement_ || pathMovement_->isPaused(); }
    std::string pathUniqueName() const { return pathMovement_ ? pathName_ : ""; }

    const LevelJoint* jointWithUniqueName(std::string_view name) const;
    void removeJoint(const Ref<physics::Joint>& joint);
    void removeAllAttachedJoints();

  protected:
    void onRemove() override;

  private:
    bool showAnimation();
    bool showSinglePicture();
    void takeBodyInfo();

    std::vector<Ref<LHAnimationNode>> animations_;
    Ref<LHAnimationNode> activeAnimation_;
    Ref<LHPathNode> pathMovement_;
    std::string pathName_;
    bool resumesPath_ = false, resumesAnimation_ = false;
};

}  // namespace ruxi::levels
