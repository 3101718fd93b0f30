/*
 * Keeps the tree of display objects: a group owns its children by reference, and a child points
 * back with a plain pointer. Insertions end in one routine that keeps list and pointer in step, so
 * that an object lies in one group at most. Bounds and drawing go down the same list from back to
 * front. The stage is a group that is emptied and reset but never replaced.
 */
#include "engine/display/group.h"

#include <algorithm>

namespace ruxi {

Group::~Group() {
    // Children may outlive the group through references held elsewhere; their plain pointer must
    // not be left dangling.
    for (const Ref<DisplayObject>& child : children_) child->parent_ = nullptr;
}

// --- Order

void Group::insert(const Ref<DisplayObject>& child) {
    place(children_.size(), child);
}

void Group::insert(int index, const Ref<DisplayObject>& child) {
    place(static_cast<std::size_t>(std::clamp(index, 0, count())), child);
}

void Group::place(std::size_t index, const Ref<DisplayObject>& child) {
    if (!child) throw ProgramError("nothing to insert into " + idText());
    // An insertion during removal is dropped without an error, so a caller that relies on it has
    // to look at the parent afterwards, as insertNeutral() does.
    if (isRemoving_ || child->isRemoving_) return;
    if (child->parent_ == this) {
        const auto from = children_.begin() + indexOf(child.get());
        // Within the same group the index is the final position, and one past the end means the
        // last. With A B C D, A put at 3 gives B C D A, and D put at 1 gives A D B C. The parent
        // pointer stays as it is.
        const auto to = children_.begin() + std::min(index, children_.size() - 1);
        Ref<DisplayObject> moved = std::move(*from);
        if (from < to)
            std::move(from + 1, to + 1, from);
        else
            std::move_backward(to, from, from + 1);
        *to = std::move(moved);
        return;
    }
    // Walks up from this group to rule out a cycle, which would make bounds and drawing recurse
    // without end. It comes before the child leaves its old group, so a throw changes nothing.
    for (const DisplayObject* above = this; above; above = above->parent_)
        if (above == child.get()) throw ProgramError(child->idText() + " cannot be inserted into itself");
    const Ref<DisplayObject> moved = child;  // the reference may lie in the old group's list
    if (moved->parent_) moved->parent_->letGo(moved.get());
    moved->parent_ = this;
    children_.insert(children_.begin() + index, moved);
}

void Group::letGo(const DisplayObject* child) {
    const auto found = children_.begin() + indexOf(child);
    // Holds the object past the erase, which may drop the last other reference, so that its parent
    // can still be cleared. The child must be in this group, for indexOf() gives -1 otherwise.
    const Ref<DisplayObject> taken = std::move(*found);
    children_.erase(found);
    taken->parent_ = nullptr;
}

void Group::insertNeutral(const Ref<DisplayObject>& child) {
    insert(child);
    if (child->parent_ != this) return;
    child->x = child->y = child->rotation = 0;
    child->xScale = child->yScale = 1;
}

Ref<DisplayObject> Group::child(int index) const {
    return index >= 0 && index < count() ? children_[index] : nullptr;
}

Ref<DisplayObject> Group::child(std::string_view name) const {
    const auto found =
        std::ranges::find(children_, name, [](const auto& child) { return std::string_view(child->name); });
    return found == children_.end() ? nullptr : *found;
}

int Group::indexOf(const DisplayObject* child) const {
    // The parent pointer settles whether the child is in the list, so the loop below needs no end
    // test. Among five children, the one at 1 is found in the second round from the low end.
    if (!child || child->parent_ != this) return -1;
    // From both ends: that is where most comes and goes.
    int index = count() - 1;
    for (int low = 0; children_[index].get() != child; --index, ++low)
        if (children_[low].get() == child) return low;
    return index;
}

void Group::bringToFront(const Ref<DisplayObject>& child) {
    if (indexOf(child.get()) >= 0) insert(child);
}

void Group::sendToBack(const Ref<DisplayObject>& child) {
    if (indexOf(child.get()) >= 0) insert(0, child);
}

void Group::removeChildren() {
    // Goes from top to bottom over a copy, as removal changes the list itself.
    const std::vector<Ref<DisplayObject>> all = children_;
    for (auto child = all.rbegin(); child != all.rend(); ++child)
        if ((*child)->parent_ == this) (*child)->removeSelf();  // a hook may have moved it
}

// --- Size and picture

double Group::width() const {
    return localBounds().value_or(Bounds()).width();
}
double Group::height() const {
    return localBounds().value_or(Bounds()).height();
}
std::optional<Bounds> Group::localBounds() const {
    // The qualified call keeps to the children's boxes even when a subclass such as Container
    // overrides boundsThrough().
    return Group::boundsThrough(Transform());
}

std::optional<Bounds> Group::boundsThrough(const Transform& transform) const {
    std::optional<Bounds> all;
    for (const Ref<DisplayObject>& child : children_) {
        // The child's own transform applies first, then the one handed in. Children without bounds
        // add nothing, and if none has any, the result is empty rather than a box at the origin.
        const std::optional<Bounds> box = child->boundsThrough(transform * child->transform());
        if (box) all = all ? all->united(*box) : *box;
    }
    return all;
}

void Group::draw(Painter& painter) {
    for (const Ref<DisplayObject>& child : children_) child->paint(painter);
}

// --- Stage

Group& stage() {
    // Never destroyed: at the end of the program nothing is left to say goodbye to.
    static const auto* const root = new Ref<Group>(new Group);
    return **root;
}

void clearStage() {
    // The root is reset in place, so references to the stage stay good.
    Group& root = stage();
    root.removeChildren();
    root.removeListeners();
    root.setMask({});
    root.x = root.y = root.rotation = 0;
    root.xScale = root.yScale = root.alpha = 1;
    root.isVisible = true;
}

}  // namespace ruxi
