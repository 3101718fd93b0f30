#pragma once

#include <string_view>

#include "engine/display/group.h"
#include "engine/physics/joint.h"
#include "levels/level_object.h"

namespace ruxi::levels {

struct LevelJoint {
    std::string name;
    Ref<physics::Joint> joint;  // empty when it could not be made, or was removed
    int tag = 0;
};

// A loaded piece of a level, whichever loader made it. At first it is a picture
// on top of the stage; addPhysics() and startAllPaths() bring it to life. Queries
// that find nothing answer nothing, and pass over objects that were removed.
class LevelPiece : public RefCounted {
  public:
    Values extension;  // what its own orders have set for the game that is to run on it

    const Ref<Group>& view() const { return view_; }
    const std::string& levelFile() const { return levelFile_; }
    // What actions may address, in the order of building.
    std::vector<Ref<DisplayObject>> allLevelSprites() const;
    const std::vector<LevelJoint>& allJoints() const { return joints_; }

    // Lists another level object in the place of one of its own.
    void replaceSprite(const Ref<DisplayObject>& old, const Ref<DisplayObject>& replacement);

    // Moves every listed object in its parent, unless it goes along with another one, and marks it as this
    // piece's.
    virtual void translateSprite(double dx, double dy);
    // Makes the bodies where the objects stand, without joints.
    virtual void createPhysics();
    virtual void createJoints() = 0;
    // All three: places the objects, and makes their bodies and joints.
    void addPhysics(double dx, double dy);
    void startAllPaths();
    // Freezes paths, and a document's animations and parallax, but no bodies. Resuming starts only what the
    // pause has stopped.
    virtual void setPaused(bool isPaused);

    // A direct child of the view, or of any group.
    virtual Ref<Group> batchWithUniqueName(std::string_view name) const;
    static Ref<DisplayObject> childWithUniqueName(const Ref<Group>& group, std::string_view name);
    Ref<DisplayObject> spriteWithUniqueName(std::string_view name) const;   // the first of that name
    Ref<DisplayObject> getSpriteByUniqueName(std::string_view name) const;  // the last
    virtual std::vector<Ref<DisplayObject>> spritesWithTag(int tag) const;
    // The pointer holds until a joint is added or removed.
    const LevelJoint* jointWithUniqueName(std::string_view name) const;
    // Those whose name holds a match of a text pattern: see findPattern().
    std::vector<LevelJoint> jointsWithPattern(std::string_view pattern) const;
    std::vector<LevelJoint> jointsWithTag(int tag) const;

    void removeJoint(std::string_view name);  // the first of that name
    void removeAllJoints();                   // their names stay listed
    // Takes the joints, the view and all in it.
    virtual void removeSelf();

  protected:
    ~LevelPiece() override;

    Ref<Group> view_;
    std::string levelFile_;
    std::vector<Ref<DisplayObject>> sprites_;
    std::vector<LevelJoint> joints_;

  private:
    void forgetSprites();

    std::vector<Ref<DisplayObject>> replaced_;  // they still point back here
};

}  // namespace ruxi::levels
