#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/error.h"
#include "engine/display/group.h"
#include "lib/layout/layout_decode.h"

namespace ruxi {

// A built layout, or a group of one:
//
//     const Ref<LayoutNode> tray = createIn<LayoutNode>(view(), "draw_complete");
//     const Ref<DisplayObject> close = tray->getChild("root/selectGroup/close");
//
// What lies in it is found by its keys, with "/" between levels.
class LayoutNode : public Group {
  public:
    LayoutNode();  // empty, to be filled with addChild()
    explicit LayoutNode(const std::string& name) : LayoutNode(createLayoutJson(name)) {}
    explicit LayoutNode(std::shared_ptr<const Layout> data);
    LayoutNode(std::shared_ptr<const Layout> data, const LayoutRecord& group);

    // Nothing when there is no such child. Throws when a level of the path is missing.
    Ref<DisplayObject> getChild(std::string_view path) const;
    // The same for a child that must be there, and of this class: throws otherwise.
    template <class T = DisplayObject>
    Ref<T> require(std::string_view path) const {
        if (const Ref<T> child = getChild(path).as<T>()) return child;
        throw ProgramError("the layout has no layer " + std::string(path) + " of the right kind");
    }
    // Puts an object on top, under a key. Returns false, and does nothing, when the key is taken.
    bool addChild(const std::string& key, const Ref<DisplayObject>& object);
    // What the layout says of a child: its size, its picture, its settings. Throws
    // when there is no such child.
    const LayoutRecord& info(std::string_view path) const;
    // The objects registered under the keys of this level.
    const std::map<std::string, Ref<DisplayObject>, std::less<>>& getChildrenDictionary() const {
        return children_;
    }
    // Registers another object under a key. Putting it into the tree is up to
    // the caller.
    void replaceChild(const std::string& key, const Ref<DisplayObject>& object) { children_[key] = object; }
    // A new copy of a child, in any group.
    Ref<DisplayObject> clone(std::string_view path, Group& parent) const;

    // Moves the origin to the middle of the contents; what is seen stays.
    void centering();

  protected:
    void build() override;
    void onRemove() override { children_.clear(); }

  private:
    struct Found {
        const LayoutNode* node;
        std::string_view key;
    };
    Found find(std::string_view path) const;

    std::shared_ptr<const Layout> data_;  // keeps the records
    const std::vector<LayoutRecord>* records_;
    std::map<std::string, Ref<DisplayObject>, std::less<>> children_;
};

}  // namespace ruxi
