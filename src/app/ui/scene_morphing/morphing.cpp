/*
 * Animates the change from one character to another, on the parts of the old one.
 * Morphing::start() sorts these by whether their bone is affected: unaffected parts travel to
 * where the new role has them, affected ones are hidden and the dragged item takes their place and
 * size, then settles into its own. The new role serves as a model for the goals and isn't changed
 * here. animateChangedPair() stands apart and crosses a single part over to the picture of
 * another.
 */
#include "app/ui/scene_morphing/morphing.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"

namespace ruxi::morphing {

namespace {

// The parts of the old role, by what becomes of them.
struct Pairs {
    struct Unchanged {
        Ref<DisplayObject> oldPart, newPart;
    };
    // The first one gives the dragged item its parent and depth, and all together give its
    // starting size.
    std::vector<Ref<DisplayObject>> changed;  // back to front
    std::vector<Unchanged> unchanged;
};

// Twins are found by name in the new role. An old part that is neither affected nor has a twin
// lands in no list and simply stays where it is.
Pairs getPairs(const Morphing& morph) {
    Pairs pairs;
    for (const RolePart& part : morph.oldRole->parts()) {
        const auto covers = [&part](const Partial& each) { return each.covers(*part.slot->bone); };
        if (std::ranges::any_of(morph.changed, covers))
            pairs.changed.push_back(part.object);
        else if (const Ref<DisplayObject> twin = morph.newRole->getSpineGroup()->child(part.object->name))
            pairs.unchanged.push_back({part.object, twin});
    }
    return pairs;
}

void animateUnchangedPair(const Pairs::Unchanged& pair, MorphMotion motion, TransitionManager& transMgr) {
    // The goal is converted to the coordinates of the old part's parent, since the two roles are
    // different groups.
    const Vec2 place = pair.oldPart->parent()->contentToLocal(pair.newPart->localToContent({}));
    transMgr.add(pair.oldPart, {.time = motion.time,
                                .transition = motion.curve,
                                .x = place.x,
                                .y = place.y,
                                .rotation = pair.newPart->rotation});
}

// The bone's origin on the screen. The name must exist in the skeleton; otherwise this throws.
Vec2 placeOfBone(SpineRole& role, const std::string& name) {
    const Bone* bone = role.skeleton.findBone(name);
    if (!bone) throw ProgramError(role.getJsonFile() + " has no bone " + name);
    return role.getSpineGroup()->localToContent(bone->world.apply(Vec2()));
}

// Needs at least one object, which start() ensures by leaving early.
Bounds boundsOf(const std::vector<Ref<DisplayObject>>& objects) {
    Bounds box = objects.front()->contentBounds();
    for (const Ref<DisplayObject>& object : objects) box = box.united(object->contentBounds());
    return box;
}

// To where the new role has these parts, and to the depth at which the old ones are drawn.
void putInPlace(const Morphing& morph, DisplayObject& firstChanged) {
    const Ref<SpineRole>& item = morph.draggedItem;
    // There is a first entry, because without one getPairs() would have found no changed part and
    // start() would have left.
    const std::string& bone = morph.changed.front().bone;
    // Brings the same bone of both to one spot. If it is at (300, 200) in the new role and at
    // (120, 500) in the item, the way is (180, -300), and an item with its origin at (100, 480)
    // goes to (280, 180).
    const Vec2 way = placeOfBone(*morph.newRole, bone) - placeOfBone(*item, bone);
    Group& group = *firstChanged.parent();
    const Vec2 place = group.contentToLocal(item->localToContent({}) + way);
    changeParent(item, group);
    group.insert(group.indexOf(&firstChanged), item);
    item->x = place.x;
    item->y = place.y;
}

}  // namespace

void Morphing::start(TransitionManager& transMgr) const {
    // Captures copies instead of this, since the Morphing may be gone before the transition ends.
    const auto complete = [item = draggedItem, onComplete = onComplete] {
        item->removeSelf();
        onComplete();
    };
    const Pairs pairs = getPairs(*this);
    // Measured before the item is moved and scaled, because it is the size the item should end
    // with. An empty one would also make the division below fail.
    const Bounds own = draggedItem->contentBounds();
    const bool isSame = oldRole->getJsonFile() == newRole->getJsonFile();
    // Nothing to show: the completion then runs before start() returns, so callers must have
    // everything ready by the call.
    if (isSame || pairs.changed.empty() || own.width() <= 0 || own.height() <= 0) return complete();

    putInPlace(*this, *pairs.changed.front());
    for (const Ref<DisplayObject>& part : pairs.changed) part->isVisible = false;
    for (const Pairs::Unchanged& pair : pairs.unchanged) animateUnchangedPair(pair, motion, transMgr);

    const Vec2 scale{draggedItem->xScale, draggedItem->yScale};
    const Bounds old = boundsOf(pairs.changed);
    // An item 80 wide that replaces parts 120 wide starts 1.5 times as wide and shrinks back to
    // the scale noted above. Width and height are stretched separately, so it may look distorted
    // at first.
    draggedItem->scale(old.width() / own.width(), old.height() / own.height());
    transMgr.add(draggedItem, {.time = motion.time,
                               .transition = motion.curve,
                               .xScale = scale.x,
                               .yScale = scale.y,
                               .onComplete = complete});
}

// Lays an image with the source's picture into the target's group and lets it grow or shrink from
// the size of the target's view to that of the source. The target must be a group with a view and
// the source's view a Shape; otherwise this throws before anything is changed.
void animateChangedPair(const RolePart& target, const RolePart& source, MorphMotion motion,
                        TransitionManager& transMgr, Callback<> onComplete) {
    constexpr double hiddenScale = 0.01, appearingSize = 0.6;
    const Ref<Group> holder = target.object.as<Group>();
    const Ref<Shape> picture = source.view.as<Shape>();
    if (!holder || !target.view || !picture)
        throw ProgramError("cannot cross over to " + source.object->name);

    // Place, scale and rotation are the source's on the screen; just the size is still the
    // target's.
    const Vec2 place = picture->localToContent({});
    const Ref<Image> image =
        create<Image>(picture->fill.picture, target.view->width(), target.view->height(), place.x, place.y);
    image->scale(picture->worldXScale(), picture->worldYScale());
    image->rotation = picture->worldRotation();
    changeParent(image, *holder);
    // The target's own view makes room for the image, and this function doesn't bring it back.
    target.view->isVisible = false;
    target.view->scale(hiddenScale, hiddenScale);

    // An invisible source makes the target invisible too. A target that was invisible appears,
    // with its image starting at 0.6 of the size: a view 200 wide begins at 120. If both are
    // visible, the image starts at the full size of the target's view.
    if (source.object->alpha == 0) {
        holder->alpha = 0;
    } else if (holder->alpha == 0) {
        holder->alpha = 1;
        image->setSize(image->width() * appearingSize, image->height() * appearingSize);
    }
    transMgr.add(image, {.time = motion.time,
                         .transition = motion.curve,
                         .width = picture->width(),
                         .height = picture->height(),
                         .onComplete = [onComplete] { onComplete(); }});
}

}  // namespace ruxi::morphing
