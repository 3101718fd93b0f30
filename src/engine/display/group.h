#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "engine/display/object.h"

namespace ruxi {

// Holds children, back to front: the last one is drawn on top and touched
// first. Its place, scale, rotation and alpha apply to all below it.
class Group : public DisplayObject {
  public:
    Group() = default;
    Group(double x, double y) {
        this->x = x;
        this->y = y;
    }
    ~Group() override;

    // Puts a child on top, or at a position from the back. It leaves its old
    // group and keeps its own numbers, so it may jump on screen. Moving is no
    // removal: no hook runs, focus and transitions go on.
    void insert(const Ref<DisplayObject>& child);
    void insert(int index, const Ref<DisplayObject>& child);
    // The same with place, rotation and scale set to neutral.
    void insertNeutral(const Ref<DisplayObject>& child);

    // A copy: children may be moved and removed while it is looped over.
    std::vector<Ref<DisplayObject>> children() const { return children_; }
    int count() const { return static_cast<int>(children_.size()); }
    Ref<DisplayObject> child(int index) const;              // nothing when there is none
    Ref<DisplayObject> child(std::string_view name) const;  // the first of that name
    int indexOf(const DisplayObject* child) const;          // -1: not in here
    void bringToFront(const Ref<DisplayObject>& child);
    void sendToBack(const Ref<DisplayObject>& child);
    // Removes all children; the group stays.
    void removeChildren();

    double width() const override;
    double height() const override;
    void setSize(double, double) override {}
    std::optional<Bounds> localBounds() const override;
    std::optional<Bounds> boundsThrough(const Transform& transform) const override;
    const char* kind() const override { return "group"; }
    bool covers(Vec2) const override { return false; }
    // Whether a point of the own frame is cut off for the children.
    virtual bool clipsOff(Vec2) const { return false; }

  protected:
    void draw(Painter& painter) override;

  private:
    friend class DisplayObject;
    void place(std::size_t index, const Ref<DisplayObject>& child);
    void letGo(const DisplayObject* child);
    void finalizeChildren() override { removeChildren(); }

    std::vector<Ref<DisplayObject>> children_;
};

// The root of all that is shown. Objects made without a parent lie here, in
// content coordinates.
Group& stage();
// Removes all that lies on the stage and puts it back to how it was at the start.
void clearStage();

// Makes a display object on top of the stage and builds it.
template <class T, class... Args>
Ref<T> create(Args&&... args) {
    return createIn<T>(stage(), std::forward<Args>(args)...);
}

// Makes a display object on top of a group and builds it.
template <class T, class... Args>
Ref<T> createIn(Group& parent, Args&&... args) {
    Ref<T> object(new T(std::forward<Args>(args)...));
    parent.insert(object);
    static_cast<DisplayObject&>(*object).build();
    return object;
}

// The same for classes that name what their first argument is, so that it can be
// written in braces: `create<Text>({.text = "12", .size = 80})`,
// `create<Line>({{0, 0}, {40, 20}}, 5)`.
template <class T, class... Args>
Ref<T> create(typename T::Options first, Args&&... args) {
    return createIn<T, typename T::Options>(stage(), std::move(first), std::forward<Args>(args)...);
}
template <class T, class... Args>
Ref<T> createIn(Group& parent, typename T::Options first, Args&&... args) {
    return createIn<T, typename T::Options>(parent, std::move(first), std::forward<Args>(args)...);
}

}  // namespace ruxi
