#pragma once

#include <string>
#include <utility>
#include <vector>

#include "levels/physic_properties.h"
#include "lib/game/values.h"

namespace ruxi::levels {

class LevelPiece;

// Trigger keys with their order strings, in the order of the file.
using CustomInfo = std::vector<std::pair<std::string, std::string>>;

struct LevelFields {
    std::string lhUniqueName;  // also the display object's name
    int lhTag = 0;
    CustomInfo lhUserCustomInfo;
    std::string lhUserClassName;  // of a level document's node with a custom class
    std::optional<PhysicProperties> physicProperties;
    Values marks;  // what orders have noted on the object, such as "ext_id"
    // The piece that has placed the object, as long as that exists, and its file.
    LevelPiece* loaderID = nullptr;
    std::string levelName;
};

// The other half of every display object that a loader makes.
class LevelObject : public LevelFields {
  public:
    virtual void createPhysicObjectForSprite(const PhysicProperties&) {}
    // These do nothing for an object without a path.
    virtual void preparePathMovement() {}
    virtual void startPathMovement() {}
    virtual void pausePathMovement() { stopPathMovement(); }
    virtual void stopPathMovement() {}
    virtual bool startsPathAtLaunch() const { return false; }
    // See LevelPiece::setPaused().
    virtual void setPausedByLoader(bool /*isPaused*/) {}

  protected:
    ~LevelObject() = default;
};

// Null for an object that is none.
inline LevelObject* levelObject(const Ref<DisplayObject>& object) {
    return dynamic_cast<LevelObject*>(object.get());
}

}  // namespace ruxi::levels
