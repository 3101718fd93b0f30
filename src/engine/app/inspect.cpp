#include "engine/app/inspect.h"

#include <cstdio>
#include <functional>

#include "engine/device/viewport.h"
#include "engine/display/layer.h"
#include "engine/display/text.h"
#include "engine/display/touches.h"

namespace ruxi {

namespace {

void writeLine(const DisplayObject& object, int depth, std::string& text) {
    const Bounds box = object.contentBounds();
    char numbers[120];
    std::snprintf(numbers, sizeof numbers, " at %.0f,%.0f size %.0fx%.0f", box.centre().x, box.centre().y,
                  box.width(), box.height());
    text += std::string(2 * depth, ' ') + object.kind();
    if (!object.name.empty()) text += " \"" + object.name + "\"";
    text += numbers;
    if (const auto* words = dynamic_cast<const Text*>(&object)) text += " '" + words->text() + "'";
    if (!object.isVisible || object.alpha <= 0) text += " hidden";
    if (object.hasTouchListener()) text += " touch";
    text += '\n';
    if (const auto* group = dynamic_cast<const Group*>(&object))
        for (const Ref<DisplayObject>& child : group->children()) writeLine(*child, depth + 1, text);
}

using Test = std::function<bool(const Ref<DisplayObject>&)>;

// Front to back, through what is visible only.
Ref<DisplayObject> search(const Ref<DisplayObject>& object, const Test& test) {
    if (!object->isVisible || object->alpha <= 0) return nullptr;
    if (const Ref<Group> group = object.as<Group>()) {
        const auto& children = group->children();
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            if (const Ref<DisplayObject> found = search(*child, test)) return found;
    }
    return test(object) ? object : nullptr;
}

Ref<DisplayObject> searchAll(const Test& test) {
    const Ref<DisplayObject> dialog = search(&dialogLayer(), test);
    return dialog ? dialog : search(&stage(), test);
}

// Whether the object has the last name of the path and lies below objects of the
// names before it.
bool isNamed(const DisplayObject* object, std::string_view path) {
    const std::size_t slash = path.rfind('/');
    if (object->name != path.substr(slash == path.npos ? 0 : slash + 1)) return false;
    if (slash == path.npos) return true;
    for (const DisplayObject* above = object->parent(); above; above = above->parent())
        if (isNamed(above, path.substr(0, slash))) return true;
    return false;
}

bool isWithin(const DisplayObject* object, const DisplayObject* group) {
    while (object && object != group) object = object->parent();
    return object != nullptr;
}

bool isReachable(const Ref<DisplayObject>& object) {
    const Vec2 middle = object->contentBounds().centre();
    if (!viewport().visibleArea().contains(middle)) return false;
    for (const Ref<DisplayObject>& under : touches().objectsUnder(middle)) {
        if (isWithin(under.get(), object.get()) || isWithin(object.get(), under.get())) return true;
        if (touches().isBlocker(*under)) return false;
    }
    return false;
}

}  // namespace

std::string treeText(const Group& root) {
    std::string text;
    writeLine(root, 0, text);
    return text;
}

bool isShown(const DisplayObject& object) {
    for (const DisplayObject* above = &object; above; above = above->parent())
        if (!above->isVisible || above->alpha <= 0) return false;
    return object.isOnDisplay();
}

Ref<DisplayObject> findShown(std::string_view path) {
    return searchAll([&](const Ref<DisplayObject>& object) { return isNamed(object.get(), path); });
}

Ref<DisplayObject> findTouchable(std::string_view path) {
    return searchAll(
        [&](const Ref<DisplayObject>& object) { return isNamed(object.get(), path) && isReachable(object); });
}

bool isTextShown(std::string_view words) {
    return static_cast<bool>(searchAll([&](const Ref<DisplayObject>& object) {
        const Ref<Text> text = object.as<Text>();
        return text && text->text().find(words) != std::string::npos;
    }));
}

}  // namespace ruxi
