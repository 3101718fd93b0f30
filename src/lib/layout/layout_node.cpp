/*
 * Turns the records of a layout into a tree of display objects and finds them again by path.
 * build() walks one level's records from back to front and gives each one that is to be loaded to
 * createNode(), which makes a nested LayoutNode for a group and a rectangle, an empty group or a
 * picture for a leaf. Nested nodes share the same Layout, because records_ points into it.
 * children_ holds the objects of one level, while info() and clone() work from the records.
 */
#include "lib/layout/layout_node.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/display/image.h"
#include "lib/graphics/display.h"
#include "lib/system/logger.h"
#include "lib/system/screen.h"
#include "lib/ui/component/button.h"

namespace ruxi {

namespace {

Ref<DisplayObject> createImage(Group& parent, const LayoutRecord& record) {
    const LayoutSetting& setting = record.setting;
    const Ref<Image> image =
        createIn<Image>(parent, Picture(record.filePath), record.width, record.height, record.x, record.y);
    if (record.scale) image->scale(record.scale->x, record.scale->y);
    if (setting.isOn("bkg")) {
        const Screen area = screen();
        zoomObject(*image, {area.RW, area.RH}, ZoomMode::zoomEven);
        image->x = area.CX;
        image->y = area.CY;
    }
    if (setting.isOn("flipX")) image->scale(-1, 1);
    // Missing offsets count as 0. This comes after the "bkg" step, which sets x and y anew and
    // would wipe the offset out.
    image->translate(setting.number("offsetX"), setting.number("offsetY"));
    return image;
}

Ref<DisplayObject> createRect(Group& parent, const LayoutRecord& record) {
    const Screen area = screen();
    const Ref<Rect> rect = record.setting.isOn("bkg")
                               ? createIn<Rect>(parent, area.CX, area.CY, area.RW, area.RH)
                               : createIn<Rect>(parent, record.x, record.y, record.width, record.height);
    // The value of "rect" is also the fill colour, in hex.
    rect->setFillColor(Colour::fromHex(record.setting.get("rect")));
    rect->isHitTestable = record.setting.isOn("hit");
    return rect;
}

// "rect" wins over "placeholder". A placeholder is an empty group at the record's centre, and its
// picture is not loaded.
Ref<DisplayObject> createLeaf(Group& parent, const LayoutRecord& record) {
    if (record.setting.has("rect")) return createRect(parent, record);
    if (record.setting.isOn("placeholder")) return createIn<Group>(parent, record.x, record.y);
    return createImage(parent, record);
}

Ref<DisplayObject> createNode(Group& parent, const std::shared_ptr<const Layout>& data,
                              const LayoutRecord& record) {
    Ref<DisplayObject> object;
    if (record.isGroup) {
        // The group gets no position of its own, so its children's places in the document hold at
        // any depth.
        const Ref<LayoutNode> group = createIn<LayoutNode>(parent, data, record);
        // A button shrinks about its middle.
        if (record.setting.has("button")) group->centering();
        object = group;
    } else {
        object = createLeaf(parent, record);
    }
    object->name = record.key;
    if (record.setting.has("button")) component::add<component::Button>(*object);
    // A hidden object is still built and registered, so getChild() finds it.
    if (record.setting.isOn("hide")) object->isVisible = false;
    return object;
}

}  // namespace

LayoutNode::LayoutNode() : LayoutNode(std::make_shared<Layout>()) {}

// data_ is declared before records_ and so is set first; the parameter has been moved from by
// then, hence data_->layout.
LayoutNode::LayoutNode(std::shared_ptr<const Layout> data)
    : data_(std::move(data)), records_(&data_->layout) {}

// The group must belong to this data, which is what keeps its records alive.
LayoutNode::LayoutNode(std::shared_ptr<const Layout> data, const LayoutRecord& group)
    : data_(std::move(data)), records_(&group.children) {}

void LayoutNode::build() {
    for (const LayoutRecord& record : *records_) {
        // A record without "load" gives an empty text here and is built.
        if (record.setting.get("load") == "0") continue;
        if (children_.contains(record.key))
            Log.error("a layout names two layers " + record.key + "; the one in front is left out");
        else
            children_[record.key] = createNode(*this, data_, record);
    }
}

// The key is claimed first, so a refused object never enters the tree.
bool LayoutNode::addChild(const std::string& key, const Ref<DisplayObject>& object) {
    if (!children_.emplace(key, object).second) return false;
    insert(object);
    return true;
}

// Walks every level but the last: "root/selectGroup/close" yields the node of selectGroup and the
// key "close". A path without "/" yields this node. The key is a view into the caller's text and
// must not outlive it.
LayoutNode::Found LayoutNode::find(std::string_view path) const {
    const LayoutNode* node = this;
    for (std::size_t end; (end = path.find('/')) != std::string_view::npos; path.remove_prefix(end + 1)) {
        const auto next = node->children_.find(path.substr(0, end));
        node = next == node->children_.end() ? nullptr : dynamic_cast<const LayoutNode*>(next->second.get());
        if (!node) throw ProgramError("the layout has no group " + std::string(path.substr(0, end)));
    }
    return {node, path};
}

Ref<DisplayObject> LayoutNode::getChild(std::string_view path) const {
    const Found found = find(path);
    const auto child = found.node->children_.find(found.key);
    return child == found.node->children_.end() ? nullptr : child->second;
}

// Searches the records, so it also answers for a layer that "load=0" left out, but not for an
// object put in with addChild().
const LayoutRecord& LayoutNode::info(std::string_view path) const {
    const Found found = find(path);
    const auto record = std::ranges::find(*found.node->records_, found.key, &LayoutRecord::key);
    if (record == found.node->records_->end())
        throw ProgramError("the layout has no layer " + std::string(path));
    return *record;
}

// Builds afresh from the record: changes made to the existing child are not carried over, and the
// copy is not registered in children_.
Ref<DisplayObject> LayoutNode::clone(std::string_view path, Group& parent) const {
    return createNode(parent, data_, info(path));
}

void LayoutNode::centering() {
    const std::optional<Bounds> box = localBounds();
    if (!box) return;
    // Must be worked out before x and y change, since the transform depends on them. With an
    // unscaled node at 0,0 and contents centred on 300,200, the node moves to 300,200 and each
    // child by -300,-200.
    const Vec2 centre = box->centre(), place = transform().apply(centre);
    x = place.x;
    y = place.y;
    // Empty places go along too: the program will fill them.
    for (const Ref<DisplayObject>& child : children()) child->translate(-centre.x, -centre.y);
}

}  // namespace ruxi
