#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "skeleton/data/skeleton_cache.h"
#include "skeleton/variants/bones_config.h"
#include "skeleton/variants/role_files.h"

namespace ruxi {

// One variant for each type of body part, in the role's order: "view@1", "eye" …
using CombinationKey = std::vector<std::string>;

// The same as one text, for names of things that belong to a combination.
std::string getCombinationKey(const CombinationKey& combination);

class SpineTree;

// Skeletons of one role that were made before. They are there as long as this is.
using CombinationCache = std::map<CombinationKey, SkeletonFile>;

// A role whose body parts can be mixed.
class Combination {
  public:
    // Throws when the folder holds no role.
    explicit Combination(std::string roleFolder);

    const std::string& baseDirectory() const { return baseDirectory_; }
    const BonesData& data() const { return *data_; }
    std::vector<std::string> types() const;
    CombinationKey defaultCombination() const;  // the role as its own skeleton file shows it
    CombinationKey randomCombinationKey() const;
    BonesConfig getBoneConfig(const std::string& type) const { return BonesConfig(data_, type); }

    // The skeleton of a combination, a random one unless it is given: the role's
    // own file, with the parts that differ taken from other characters. A part
    // that can't be had stays as it is, and is logged.
    SkeletonFile createCombinedJsonFile(const std::optional<CombinationKey>& combination = {}) const;

    // The same for many mixtures that share parts: each is built upon the one in the cache that has the same
    // first parts. The cache keeps it, and those made on the way to it.
    SkeletonFile generate(const CombinationKey& combination, CombinationCache& made) const;
    void generateAll(const std::vector<CombinationKey>& combinations, CombinationCache& made) const;

  private:
    std::string exportFolder() const { return baseDirectory_ + "/export/"; }
    void exchangePart(SpineTree& tree, const std::string& variant) const;
    SkeletonFile registerMixture(const SpineTree& tree) const;

    std::string baseDirectory_;
    std::shared_ptr<const BonesData> data_;
};

}  // namespace ruxi
