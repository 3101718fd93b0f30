/*
 * Sets an object's x and y so that it lies at an edge, corner or the middle of an area. The area
 * is that of the given group, else of the object's parent, else the visible screen. The edge
 * functions and center do the arithmetic; the corners and sides combine two of them, and alignTo
 * chooses by name. Places are worked out once from the present sizes, so a later change of size
 * needs another call.
 */
#include "spare/graphics/magnet.h"

#include <map>

#include "engine/device/viewport.h"
#include "engine/scene/scenes.h"

namespace ruxi::spare::magnet {

namespace {

// What the object is placed against, in the frame that it is placed in.
Bounds areaFor(const DisplayObject& object, const Group* parent) {
    // An object without a parent also ends here, so object.parent() is not null below.
    if (!parent && !isRelativeToParent(object)) return viewport().visibleArea();
    const Group& group = parent ? *parent : *object.parent();
    // The group's size is laid evenly about its origin: a width of 200 gives -100 to 100, wherever
    // its children lie.
    return {-group.width() / 2, -group.height() / 2, group.width() / 2, group.height() / 2};
}

}  // namespace

bool isRelativeToParent(const DisplayObject& object) {
    const Group* parent = object.parent();
    const Ref<Scene> scene = scenes().current();
    // The stage and the view of the current scene stand for the screen and do not count as a
    // parent. There may be no current scene, so that is tested before its view is asked for.
    return parent && parent != &stage() && !(scene && parent == &scene->view());
}

void top(DisplayObject& object, double offset, const Group* parent) {
    // With the area's top at -100, an offset of 10 and an object 40 high anchored at 0.5, y
    // becomes -70 and the object's upper edge lies at -90.
    object.y = areaFor(object, parent).yMin + offset + object.anchorY * object.height();
}

void bottom(DisplayObject& object, double offset, const Group* parent) {
    object.y = areaFor(object, parent).yMax - offset - object.anchorY * object.height();
}

void left(DisplayObject& object, double offset, const Group* parent) {
    object.x = areaFor(object, parent).xMin + offset + object.anchorX * object.width();
}

void right(DisplayObject& object, double offset, const Group* parent) {
    object.x = areaFor(object, parent).xMax - offset - object.anchorX * object.width();
}

void center(DisplayObject& object, Vec2 offset, const Group* parent) {
    const Vec2 place = areaFor(object, parent).centre() + offset;
    object.x = place.x;
    object.y = place.y;
}

void topLeft(DisplayObject& object, Vec2 offset, const Group* parent) {
    left(object, offset.x, parent);
    top(object, offset.y, parent);
}

void topCenter(DisplayObject& object, Vec2 offset, const Group* parent) {
    // center sets both coordinates and top then replaces y. In the other order the distance from
    // the top would be lost.
    center(object, {offset.x, 0}, parent);
    top(object, offset.y, parent);
}

void topRight(DisplayObject& object, Vec2 offset, const Group* parent) {
    right(object, offset.x, parent);
    top(object, offset.y, parent);
}

void centerLeft(DisplayObject& object, Vec2 offset, const Group* parent) {
    // Here x is the coordinate that gets replaced, so left must come after center.
    center(object, {0, offset.y}, parent);
    left(object, offset.x, parent);
}

void centerRight(DisplayObject& object, Vec2 offset, const Group* parent) {
    center(object, {0, offset.y}, parent);
    right(object, offset.x, parent);
}

void bottomLeft(DisplayObject& object, Vec2 offset, const Group* parent) {
    left(object, offset.x, parent);
    bottom(object, offset.y, parent);
}

void bottomCenter(DisplayObject& object, Vec2 offset, const Group* parent) {
    // Gives x its final value; the y set here lasts only until the next line.
    center(object, {offset.x, 0}, parent);
    bottom(object, offset.y, parent);
}

void bottomRight(DisplayObject& object, Vec2 offset, const Group* parent) {
    right(object, offset.x, parent);
    bottom(object, offset.y, parent);
}

void snapToParent(DisplayObject& object, const Margins& margins, const Group* parent) {
    const Bounds area = areaFor(object, isRelativeToParent(object) ? parent : nullptr);
    // The size must be set before the placing, because topLeft reads the new width and height. An
    // area 400 wide with margins of 20 and 30 leaves 350.
    object.setSize(area.width() - margins.left - margins.right, area.height() - margins.top - margins.bottom);
    topLeft(object, {margins.left, margins.top}, parent);
}

// An edge uses the first number as its offset, a place the first two as x and y, and
// "snapToParent" all three as margins. A name that matches nothing leaves the object as it is,
// without an error.
void alignTo(std::string_view name, DisplayObject& object, const std::array<double, 3>& numbers,
             const Group* parent) {
    // The tables hold plain function pointers, which carry no default arguments, so each call
    // below passes the offset and the parent itself.
    static const std::map<std::string_view, decltype(&top)> edges = {
        {"top", top}, {"bottom", bottom}, {"left", left}, {"right", right}};
    static const std::map<std::string_view, decltype(&center)> places = {
        {"topLeft", topLeft},        {"topCenter", topCenter},
        {"topRight", topRight},      {"centerLeft", centerLeft},
        {"center", center},          {"centerRight", centerRight},
        {"bottomLeft", bottomLeft},  {"bottomCenter", bottomCenter},
        {"bottomRight", bottomRight}};
    if (edges.contains(name)) edges.at(name)(object, numbers[0], parent);
    if (places.contains(name)) places.at(name)(object, {numbers[0], numbers[1]}, parent);
    if (name == "snapToParent") snapToParent(object, {numbers[0], numbers[1], numbers[2]}, parent);
}

// Gives a length, not a place: 50 of a visible width of 320 is 160, and the left edge of the
// visible area is not added.
double getPercentX(double percentage) {
    return viewport().visibleWidth * percentage / 100;
}

double getPercentY(double percentage) {
    return viewport().visibleHeight * percentage / 100;
}

}  // namespace ruxi::spare::magnet
