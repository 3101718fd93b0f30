#include "skeleton/variants/combination.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/base/random.h"
#include "lib/math/combinatorics.h"
#include "lib/system/logger.h"
#include "skeleton/data/skeleton_json.h"
#include "skeleton/variants/spine_tree.h"

namespace ruxi {

namespace {

// The character that has a variant: number 3 is in "skeleton-3.json". Variant 0 of
// a type whose usual one is another has a file named after the type.
std::string fileOf(const std::string& exportFolder, const std::string& variant) {
    const int number = variantNumber(variant);
    return exportFolder + "skeleton-" + (number > 0 ? std::to_string(number) : variantType(variant)) +
           ".json";
}

}  // namespace

std::string getCombinationKey(const CombinationKey& combination) {
    std::string text;
    for (const std::string& variant : combination) text += (text.empty() ? "" : ",") + variant;
    return text;
}

Combination::Combination(std::string roleFolder)
    : baseDirectory_(std::move(roleFolder)), data_(loadBonesData(baseDirectory_ + "/export/bones.json")) {}

std::vector<std::string> Combination::types() const {
    std::vector<std::string> types;
    for (const std::vector<std::string>& variants : data_->bones)
        types.push_back(variantType(variants.front()));
    return types;
}

CombinationKey Combination::defaultCombination() const {
    CombinationKey combination;
    for (const std::vector<std::string>& variants : data_->bones) combination.push_back(variants.front());
    return combination;
}

CombinationKey Combination::randomCombinationKey() const {
    return randomCombination(data_->bones);
}

SkeletonFile Combination::createCombinedJsonFile(const std::optional<CombinationKey>& combination) const {
    const CombinationKey wanted = combination ? *combination : randomCombinationKey();
    const CombinationKey usual = defaultCombination();
    const std::string exportFolder = baseDirectory_ + "/export/";
    const std::string skeleton = exportFolder + "skeleton.json";
    std::optional<SpineTree> tree;
    for (std::size_t i = 0; i < std::min(wanted.size(), usual.size()); ++i) {
        if (wanted[i] == usual[i]) continue;
        if (!tree) tree.emplace(loadSkeletonDocument(skeleton));
        const std::string type = variantType(wanted[i]);
        const auto bones = data_->dict.find(type);
        bool isMerged = false;
        if (bones != data_->dict.end())
            guarded([&] {
                const SpineTree variant(loadSkeletonDocument(fileOf(exportFolder, wanted[i])));
                isMerged = mergeVariant(*tree, variant, bones->second, getBoneConfig(type));
            });
        if (!isMerged) Log.error(baseDirectory_ + " keeps its " + type + ": there is no " + wanted[i]);
    }
    if (!tree) return {skeleton, nullptr};
    return registerSkeleton(exportFolder + random().id(8) + ".json", tree->toSkeletonJson());
}

}  // namespace ruxi
