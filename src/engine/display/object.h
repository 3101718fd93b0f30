#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/base/ref.h"
#include "engine/base/signal.h"
#include "engine/display/touch_event.h"
#include "engine/draw/mask.h"

namespace ruxi {

class Group;
class Painter;

// Anything that can lie on the stage. The fields are plain: write them, and the
// next picture shows it.
//
// An object lives as long as someone holds it; its group does. removeSelf()
// takes it off the display for good: it stays safe to read and to call, but no
// longer does anything.
class DisplayObject : public RefCounted {
  public:
    double x = 0;  // place of the anchor in the parent's frame
    double y = 0;
    double xScale = 1;  // negative mirrors
    double yScale = 1;
    double rotation = 0;   // degrees clockwise, not folded
    double alpha = 1;      // multiplies down the tree
    double anchorX = 0.5;  // 0 = left or top edge, 1 = right or bottom; groups and meshes have none
    double anchorY = 0.5;
    bool isVisible = true;
    bool isHitTestable = false;         // takes touches although hidden
    bool touchableOutsideClip = false;  // may be touched outside the containers it lies in
    std::string name;

    // Own size before scaling.
    virtual double width() const;
    virtual double height() const;
    // Stretches rectangles, images and sprites, resizes containers. Groups,
    // texts and meshes keep theirs.
    virtual void setSize(double width, double height);
    void setWidth(double width) { setSize(width, height()); }
    void setHeight(double height) { setSize(width(), height); }

    // Relative changes, to be mixed freely with the fields.
    void translate(double dx, double dy);
    void rotate(double degrees);
    void scale(double xFactor, double yFactor);

    // From the own frame to the parent's, and to content space.
    Transform transform() const;
    Transform contentTransform() const;
    // Through a scale of 0 the result of contentToLocal is the own origin.
    Vec2 localToContent(Vec2 point) const;
    Vec2 contentToLocal(Vec2 point) const;

    // The upright box around the object in its own frame, or nothing for a
    // group without contents.
    virtual std::optional<Bounds> localBounds() const;
    // The same in any frame, seen through the transform that leads there from
    // the own frame.
    virtual std::optional<Bounds> boundsThrough(const Transform& transform) const;
    // The same in content space; an empty group returns a zero-size box at its
    // own place. Hidden objects have bounds too.
    Bounds contentBounds() const;
    double contentWidth() const { return contentBounds().width(); }
    double contentHeight() const { return contentBounds().height(); }

    // Products and sums over the object and all its ancestors below the stage.
    double worldXScale() const;
    double worldYScale() const;
    double worldRotation() const;
    Vec2 worldPlace() const { return contentBounds().centre(); }

    Group* parent() const { return parent_; }
    bool isRemoved() const { return isRemoved_; }
    // Has a chain of parents up to the stage.
    bool isOnDisplay() const;
    // Unique for the run and readable after removal, for logs and keys.
    std::string idText() const;
    // What the object is, in one word: "group", "image", "text" …
    virtual const char* kind() const = 0;

    // Takes the object and everything below it off the display. Each is
    // finalized once, deepest first: removal hooks (the latest added runs
    // first), onRemove(), then listeners, transitions and touch focus go.
    void removeSelf();
    // Runs when the object goes, whoever removes it or an ancestor.
    ListenerId addRemovalHook(std::function<void()> hook);
    void dropRemovalHook(ListenerId id);

    // Listeners are called in the order they were added, all of them; the touch
    // is taken when one returns true. A group hears the touches on its children
    // that they did not take. A listener that is taken away while
    // fingers are held by this object first gets "cancelled" for each.
    ListenerId addTouchListener(TouchListener listener, TouchListenerOptions options = {});
    void removeTouchListener(ListenerId id);
    void removeTouchListener(const void* owner);
    bool hasTouchListener() const;
    Signal<const TapEvent&>& tapped();
    // Drops every listener but the removal hooks.
    virtual void removeListeners();

    void setMask(std::optional<Mask> mask);
    // For changing its place; nothing when there is no mask.
    Mask* mask();

    // Draws the object as it stands, with place, alpha, mask and children.
    void paint(Painter& painter);
    // Whether a point of the own frame lies on the object's area.
    virtual bool covers(Vec2 point) const;

  protected:
    DisplayObject();
    ~DisplayObject() override;

    // The second step of making an object, when its group holds it already:
    // make children here. Called once, by create().
    virtual void build() {}
    // The object is being removed: stop what it started. Its children are gone already.
    virtual void onRemove() {}
    // Paints the object in its own frame.
    virtual void draw(Painter& painter) = 0;

    // The box of a width and height about the anchor.
    Bounds anchoredBox(double width, double height) const;

  private:
    friend class Group;
    friend class Touches;
    template <class T, class... Args>
    friend Ref<T> create(Args&&...);
    template <class T, class... Args>
    friend Ref<T> createIn(Group&, Args&&...);

    struct TouchEntry {
        TouchListener function;
        bool isBlocker = false;
    };
    struct RemovalHook {
        ListenerId id;
        std::function<void()> function;
    };
    // Rarely used state, allocated on demand.
    struct Extras {
        ListenerList<TouchEntry> touchListeners;
        Signal<const TapEvent&> tapped;
        std::vector<RemovalHook> removalHooks;
        ListenerId lastHook = 0;
        std::optional<Mask> mask;
    };
    Extras& extras();
    virtual void finalizeChildren() {}
    void runRemovalHooks();
    void onLastRelease() override { removeSelf(); }

    Group* parent_ = nullptr;
    bool isRemoved_ = false;
    bool isRemoving_ = false;
    long number_;
    std::unique_ptr<Extras> extras_;
};

}  // namespace ruxi
