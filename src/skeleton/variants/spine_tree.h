#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/json.h"

namespace ruxi {

class BonesConfig;

// A skeleton document whose bones can be exchanged for those of another one,
// together with their slots, attachments and timelines. Only what mixtures need
// is kept: header, bones, slots, the default skin, and the timelines of bones and
// slots. The records themselves stay as they are, unknown keys included.
class SpineTree {
  public:
    explicit SpineTree(const Json& document);

    // A bone with everything below it, or alone. Empty when there is none.
    SpineTree getSubSpineTree(std::string_view bone) const;
    SpineTree getSubSpineBone(std::string_view bone) const;

    // Puts a part in place of the bone of the same name and everything below it.
    // The part comes to the old one's place, in the drawing order too. Nothing
    // changes when there is no such bone.
    void replaceBoneStructure(const SpineTree& part);
    // The same for the bone alone: it goes on carrying what it carried.
    void replaceBone(const SpineTree& part);

    Json toSkeletonJson() const;
    bool isEmpty() const { return bones_.empty(); }
    // Whether it is the first bone. A part that holds that one can't be exchanged.
    bool isRoot(std::string_view bone) const;
    bool hasBone(std::string_view bone) const;

    // Moves bones to where `other` has them: the neighbours of a bone as they lie
    // around it there, or the bones that it carries.
    void placeNeighbours(std::string_view bone, const SpineTree& other);
    void placeCarried(std::string_view bone, const SpineTree& other);

  private:
    SpineTree() = default;
    SpineTree part(std::vector<Json> bones) const;
    void replace(const SpineTree& part, bool withAllBelow);
    void replaceSlots(const SpineTree& part, const std::function<bool(const Json&)>& isReplaced);
    void sortBones();
    void dropUnused();
    const Json* bone(std::string_view name) const;
    Json* bone(std::string_view name);

    Json header_;
    std::vector<Json> bones_;  // parents first, each followed by all below it
    std::vector<Json> slots_;  // back to front
    Json skin_ = Json::object();
    Json animations_;
};

// Exchanges a type of body part, given by its bones, for that of another
// character. False, and nothing changed, when the other has no such part.
bool mergeVariant(SpineTree& current, const SpineTree& variant, const std::vector<std::string>& bones,
                  const BonesConfig& rules);

}  // namespace ruxi
