/*
 * Builds skeletons that mix variants of a role's parts, starting from the usual skeleton.json and
 * exchanging one part after another. A combination names one variant per type, by position in the
 * order of the variant lists. createCombinedJsonFile() makes one mixture directly, while
 * generate() goes by way of cached steps, so that combinations that begin alike share work. A part
 * that cannot be merged is logged.
 */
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
    const std::string skeleton = exportFolder() + "skeleton.json";
    std::optional<SpineTree> tree;
    // A shorter combination leaves the later types as usual; surplus entries are ignored.
    for (std::size_t i = 0; i < std::min(wanted.size(), usual.size()); ++i) {
        if (wanted[i] == usual[i]) continue;
        // Loaded at the first difference, so the usual combination needs no reading and gets
        // skeleton.json itself, without a document.
        if (!tree) tree.emplace(loadSkeletonDocument(skeleton));
        exchangePart(*tree, wanted[i]);
    }
    if (!tree) return {skeleton, nullptr};
    return registerMixture(*tree);
}

// With a, b, c as usual, the combination a@1, b, c@2 first makes a@1, b, c and then the whole, and
// caches both under their full keys. Another one that starts with a@1, b goes on from the first
// step.
SkeletonFile Combination::generate(const CombinationKey& combination, CombinationCache& made) const {
    CombinationKey step = defaultCombination();
    SkeletonFile file{exportFolder() + "skeleton.json", nullptr};
    for (std::size_t i = 0; i < std::min(combination.size(), step.size()); ++i) {
        if (combination[i] == step[i]) continue;
        step[i] = combination[i];
        auto known = made.find(step);
        if (known == made.end()) {
            // The usual skeleton has only a path and is read from there; a step that brings its
            // document is built upon without reading.
            SpineTree tree(file.document ? *file.document : loadSkeletonDocument(file.path));
            exchangePart(tree, step[i]);
            known = made.emplace(step, registerMixture(tree)).first;
        }
        file = known->second;
    }
    return file;
}

void Combination::generateAll(const std::vector<CombinationKey>& combinations, CombinationCache& made) const {
    for (const CombinationKey& combination : combinations) generate(combination, made);
}

void Combination::exchangePart(SpineTree& tree, const std::string& variant) const {
    const std::string type = variantType(variant);
    const auto bones = data_->dict.find(type);
    // Stays false when the type has no bones in dict or the merge does not come about, so both
    // cases are logged below.
    bool isMerged = false;
    if (bones != data_->dict.end())
        guarded([&] {
            const SpineTree other(loadSkeletonDocument(fileOf(exportFolder(), variant)));
            isMerged = mergeVariant(tree, other, bones->second, getBoneConfig(type));
        });
    if (!isMerged) Log.error(baseDirectory_ + " keeps its " + type + ": there is no " + variant);
}

SkeletonFile Combination::registerMixture(const SpineTree& tree) const {
    // The name is random, so the path does not tell which combination it holds; in generate() the
    // cache key does.
    return registerSkeleton(exportFolder() + random().id(8) + ".json", tree.toSkeletonJson());
}

}  // namespace ruxi
