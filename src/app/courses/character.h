#pragma once

#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "skeleton/variants/combination.h"

namespace ruxi {

class SpineRecord;

// Names a character: a role with one of its whole characters, with a mixture of its
// variants, or with neither for a random mixture.
//
// The names become paths and may come from another device or a document. Whoever
// receives a character checks it once; everything after that trusts it.
struct Character {
    std::string typeName;           // the role: "animal"
    CombinationKey combinationKey;  // one variant for each of the role's lists
    std::string spineJsonPath;      // the skeleton of a whole character; wins over the key

    // In words; empty for a role of the course list, one of its whole characters, variants of its lists.
    std::string fault() const;
    // Whether there is none. Logs it, so it is not for what anybody may send.
    bool isValid() const;
    // On top of the stage. A random mixture is a new one each time.
    Ref<SpineRecord> createRole() const;

    bool operator==(const Character&) const = default;
};

// The characters of a role as they were drawn, in the order of their variants.
std::vector<Character> wholeCharacters(const std::string& typeName);

// The skeleton of the whole character that a variant was taken from: "skeleton-2.json"
// for "eye@2" and "eye@02", the role's own for "eye" and "eye@0".
std::string variantSkeletonFile(const std::string& typeName, std::string_view variant);

}  // namespace ruxi
