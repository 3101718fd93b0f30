/*
 * Holds a skeleton document as lists of bones and slots with their skin entries and timelines, so
 * that a part can be cut out of one character and put into another. Cutting copies bones and their
 * slots, then strips the attachments and timelines that belong to neither. Putting in swaps the
 * bones, sorts them, swaps the slots, merges skin and timelines, and strips again. mergeVariant
 * does both for each bone of a body part and moves bones only after that, since the moves look
 * bones up by name in the tree as the exchange has left it.
 */
#include "skeleton/variants/spine_tree.h"

#include <algorithm>
#include <set>

#include "engine/base/geometry.h"
#include "engine/files/json_member.h"
#include "skeleton/variants/bones_config.h"

namespace ruxi {

namespace {

using Names = std::set<std::string, std::less<>>;

constexpr std::size_t placeOfNewSlots = 99;  // in the drawing order, for parts that had none

std::string nameOf(const Json& record) {
    return strict::textOf(record, "name");
}
std::string parentOf(const Json& bone) {
    return strict::textOr(bone, "parent", "");
}

Names namesOf(const std::vector<Json>& records) {
    Names names;
    for (const Json& record : records) names.insert(nameOf(record));
    return names;
}

// A bone of a list and all below it, each before those it carries.
void collect(const std::vector<Json>& bones, const Json& bone, std::vector<Json>& into) {
    // `bone` has to be an element of `bones` itself, not a copy, because the search runs from its
    // address to the end of the list. A child that is listed before its parent is not found.
    into.push_back(bone);
    const std::string name = nameOf(bone);
    // Parents come first, also in a file that goes round in circles.
    for (const Json* each = &bone + 1; each != bones.data() + bones.size(); ++each)
        if (parentOf(*each) == name) collect(bones, *each, into);
}

// The members of an object that bear one of the names.
Json only(const Json& object, const Names& names) {
    Json kept = Json::object();
    for (const auto& [name, value] : object.items())
        if (names.contains(name)) kept[name] = value;
    return kept;
}

// The timelines of these slots and bones, of all animations.
Json onlyTimelines(const Json& animations, const Names& slots, const Names& bones) {
    Json kept = Json::object();
    for (const auto& [name, animation] : animations.items()) {
        if (animation.empty()) continue;
        // The name is entered before its timelines are known, so an animation that loses them all
        // stays as an empty object. One that is empty already is left out.
        Json& mine = kept[name] = Json::object();
        if (Json ofSlots = only(memberOf(animation, "slots"), slots); !ofSlots.empty())
            mine["slots"] = std::move(ofSlots);
        if (Json ofBones = only(memberOf(animation, "bones"), bones); !ofBones.empty())
            mine["bones"] = std::move(ofBones);
    }
    return kept;
}

// A timeline of the same target is overwritten as a whole, and missing animations and groups are
// created on the way. Targets that `added` does not name keep what they have.
void mergeTimelines(Json& animations, const Json& added) {
    for (const auto& [name, animation] : added.items())
        for (const auto& [group, timelines] : animation.items())
            for (const auto& [target, timeline] : timelines.items())
                animations[name][group][target] = timeline;
}

Vec2 placeOf(const Json& bone) {
    return {strict::numberOr(bone, "x", 0), strict::numberOr(bone, "y", 0)};
}
void setPlace(Json& bone, Vec2 place) {
    bone["x"] = place.x;
    bone["y"] = place.y;
}

}  // namespace

SpineTree::SpineTree(const Json& document)
    : header_(memberOf(document, "skeleton")),
      bones_(memberOf(document, "bones").begin(), memberOf(document, "bones").end()),
      slots_(memberOf(document, "slots").begin(), memberOf(document, "slots").end()),
      animations_(memberOf(document, "animations")) {
    // Without a default skin the empty object from the declaration stays, so that later steps
    // still have an object to filter and update.
    if (const Json& skin = memberOf(memberOf(document, "skins"), "default"); !skin.is_null()) skin_ = skin;
}

// The pointer leads into bones_, so it is good only until that list is reassigned or resized.
const Json* SpineTree::bone(std::string_view name) const {
    const auto found = std::ranges::find_if(bones_, [&](const Json& bone) { return nameOf(bone) == name; });
    return found == bones_.end() ? nullptr : &*found;
}
Json* SpineTree::bone(std::string_view name) {
    return const_cast<Json*>(std::as_const(*this).bone(name));
}
bool SpineTree::hasBone(std::string_view name) const {
    return bone(name) != nullptr;
}
bool SpineTree::isRoot(std::string_view name) const {
    return !bones_.empty() && nameOf(bones_.front()) == name;
}

// --- Taking out

SpineTree SpineTree::getSubSpineTree(std::string_view name) const {
    std::vector<Json> bones;
    // An unknown name leaves the list empty, and replace passes over an empty part.
    if (const Json* first = bone(name)) collect(bones_, *first, bones);
    return part(std::move(bones));
}

SpineTree SpineTree::getSubSpineBone(std::string_view name) const {
    std::vector<Json> bones;
    if (const Json* found = bone(name)) bones.push_back(*found);
    return part(std::move(bones));
}

// The slots follow the bones, whatever the drawing order was between them.
SpineTree SpineTree::part(std::vector<Json> bones) const {
    SpineTree taken;
    for (const Json& bone : bones)
        for (const Json& slot : slots_)
            if (memberOf(slot, "bone") == memberOf(bone, "name")) taken.slots_.push_back(slot);
    taken.bones_ = std::move(bones);
    taken.skin_ = skin_;
    taken.animations_ = animations_;
    // Skin and animations were copied whole and are cut down here to the slots and bones taken, so
    // both lists must be set by now.
    taken.dropUnused();
    return taken;
}

// --- Putting in

void SpineTree::replaceBoneStructure(const SpineTree& part) {
    replace(part, true);
}
void SpineTree::replaceBone(const SpineTree& part) {
    replace(part, false);
}

// The part's first bone tells by its name which bone is replaced. The other bones of the part keep
// the parents that they name.
void SpineTree::replace(const SpineTree& part, bool withAllBelow) {
    const Json* old = part.isEmpty() ? nullptr : bone(nameOf(part.bones_.front()));
    if (!old) return;
    std::vector<Json> gone;
    if (withAllBelow)
        collect(bones_, *old, gone);
    else
        gone.push_back(*old);
    const Names goneNames = namesOf(gone);
    const std::string parent = parentOf(*old);

    std::vector<Json> fresh = part.bones_;
    // Only x, y and the parent come from the old bone; all its other members are the part's own.
    setPlace(fresh.front(), placeOf(*old));
    fresh.front()["parent"] = parent;

    // A part comes first among what its parent carries; a bone stays where it was.
    std::vector<Json> bones;
    // With arm and leg below body and hand below arm, putting [arm, claw] into [root, body, arm,
    // hand, leg] gives [root, body, arm, claw, leg]. The part goes in right after the parent, so a
    // bone without a parent can't be exchanged this way.
    for (const Json& each : bones_) {
        const std::string name = nameOf(each);
        if (!goneNames.contains(name)) bones.push_back(each);
        if (withAllBelow ? name == parent : &each == old)
            bones.insert(bones.end(), fresh.begin(), fresh.end());
    }
    // `old` points into bones_ and is compared by address in the loop, so the list may be swapped
    // only now.
    bones_ = std::move(bones);
    sortBones();

    // Slots go by the names of all bones that went, so those on a bone without a counterpart in
    // the part go too.
    replaceSlots(part, [&](const Json& slot) { return goneNames.contains(strict::textOf(slot, "bone")); });
    // Skin entries of the same slot are replaced as a whole. What belonged to slots and bones that
    // are gone is cleared by dropUnused, which therefore comes last.
    skin_.update(part.skin_);
    mergeTimelines(animations_, part.animations_);
    dropUnused();
}

// The new slots lie together where the first of the old ones was.
void SpineTree::replaceSlots(const SpineTree& part, const std::function<bool(const Json&)>& isReplaced) {
    const auto first = std::ranges::find_if(slots_, isReplaced);
    // The place is kept as a number because erasing invalidates the iterator. It still fits
    // afterwards, as nothing before the first match is erased. Without a match, new slots go to
    // the end of 40 slots, but to place 99 among 120.
    const std::size_t place =
        first == slots_.end() ? std::min(slots_.size(), placeOfNewSlots) : first - slots_.begin();
    std::erase_if(slots_, isReplaced);
    slots_.insert(slots_.begin() + place, part.slots_.begin(), part.slots_.end());
}

// Walks down from the first bone, so the list must not be empty, and bones that can't be reached
// from there are left out.
void SpineTree::sortBones() {
    std::vector<Json> sorted;
    collect(bones_, bones_.front(), sorted);
    bones_ = std::move(sorted);
}

void SpineTree::dropUnused() {
    const Names slots = namesOf(slots_);
    skin_ = only(skin_, slots);
    animations_ = onlyTimelines(animations_, slots, namesOf(bones_));
}

Json SpineTree::toSkeletonJson() const {
    Json document = {{"skeleton", header_},
                     {"bones", bones_},
                     {"slots", slots_},
                     {"skins", {{"default", skin_}}},
                     {"animations", animations_}};
    // replace writes a parent into each bone that it puts in, even an empty text, so the member is
    // taken from the first bone here.
    if (!bones_.empty()) document["bones"][0].erase("parent");
    return document;
}

// --- Places

void SpineTree::placeNeighbours(std::string_view name, const SpineTree& other) {
    const Json *here = bone(name), *there = other.bone(name);
    if (!here || !there) return;
    // With the bone at (10, 5) here and (4, 5) there, the shift is (6, 0), and a neighbour at (1,
    // 2) there comes to (7, 2). The bone itself is among those visited and ends where it was.
    const Vec2 shift = placeOf(*here) - placeOf(*there);
    for (const Json& each : other.bones_)
        if (parentOf(each) == parentOf(*there))
            if (Json* neighbour = bone(nameOf(each))) setPlace(*neighbour, placeOf(each) + shift);
}

// A bone's x and y count from its parent, so the other's numbers can be taken over without a
// shift.
void SpineTree::placeCarried(std::string_view name, const SpineTree& other) {
    for (const Json& each : other.bones_)
        if (parentOf(each) == name)
            if (Json* carried = bone(nameOf(each))) setPlace(*carried, placeOf(each));
}

bool mergeVariant(SpineTree& current, const SpineTree& variant, const std::vector<std::string>& bones,
                  const BonesConfig& rules) {
    // All bones are checked before the first change, so that a refusal leaves `current` untouched.
    // A bone that only `current` lacks is no reason to refuse: replace skips it.
    for (const std::string& bone : bones)
        if (!variant.hasBone(bone) || variant.isRoot(bone) || current.isRoot(bone)) return false;
    for (const std::string& bone : bones) {
        // Here what the bone carries stays the current character's own, and placeCarried fits it
        // to the new bone further down.
        if (rules.isSubCoreChanged())
            current.replaceBone(variant.getSubSpineBone(bone));
        else
            current.replaceBoneStructure(variant.getSubSpineTree(bone));
    }
    if (rules.isCoreChanged())
        for (const std::string& bone : bones) current.placeNeighbours(bone, variant);
    // This comes after the neighbours, so a bone that is both a neighbour and carried ends at the
    // place given here.
    if (rules.isSubCoreChanged())
        for (const std::string& bone : bones) current.placeCarried(bone, variant);
    return true;
}

}  // namespace ruxi
