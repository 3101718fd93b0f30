/*
 * Takes a flat record of a node tree once and answers questions by name, type and tag from it.
 * collect() walks the groups and stores each node before its children, and select() filters that
 * record, leaving out nodes that have been removed since. The public lookups differ only in the
 * Query they pass.
 */
#include "levels/documents/node_list.h"

namespace ruxi::levels {

void NodeList::collect(const Group& group, bool isNested) {
    for (const Ref<DisplayObject>& child : group.children()) {
        // A child that is no LHNode is skipped together with everything below it.
        auto* node = dynamic_cast<LHNode*>(child.get());
        if (!node) continue;
        entries_.push_back({child, node, isNested});
        // Only a layer makes its content nested. A sprite in a batch directly below the root is
        // not nested, but one in an inner layer is, and so is one in a batch within that layer.
        if (const Ref<LHLayer> inner = child.as<LHLayer>())
            collect(*inner, isNested || node->lhNodeType == NodeType::layer);
    }
}

template <class T>
std::vector<Ref<T>> NodeList::select(const Query& query) const {
    std::vector<Ref<T>> found;
    // The entry's object reference keeps the display object alive, so the raw node pointer beside
    // it stays valid even after removal.
    for (const auto& [object, node, isNested] : entries_) {
        if (node->lhNodeType != query.type || object->isRemoved() || (isNested && !query.isDeep)) continue;
        // A name or tag that the query leaves unset matches every node.
        if ((query.name && *query.name != node->lhUniqueName) || (query.tag && *query.tag != node->lhTag))
            continue;
        // The cast is unchecked: callers must pair T with the query's type, LHLayer for both
        // layers and batches.
        found.push_back(static_cast<T*>(node));
    }
    return found;
}

template <class T>
Ref<T> NodeList::first(NodeType type, std::string_view name) const {
    const std::vector<Ref<T>> found = select<T>({.type = type, .isDeep = true, .name = name});
    return found.empty() ? nullptr : found.front();
}

Ref<LHLayer> NodeList::layerWithUniqueName(std::string_view name) const {
    return first<LHLayer>(NodeType::layer, name);
}
Ref<LHLayer> NodeList::batchWithUniqueName(std::string_view name) const {
    return first<LHLayer>(NodeType::batch, name);
}
Ref<LHSprite> NodeList::spriteWithUniqueName(std::string_view name) const {
    return first<LHSprite>(NodeType::sprite, name);
}
Ref<LHBezier> NodeList::bezierWithUniqueName(std::string_view name) const {
    return first<LHBezier>(NodeType::bezier, name);
}

std::vector<Ref<LHSprite>> NodeList::allSprites() const {
    return select<LHSprite>({.type = NodeType::sprite, .isDeep = true});
}
std::vector<Ref<LHBezier>> NodeList::allBeziersAtAnyDepth() const {
    return select<LHBezier>({.type = NodeType::bezier, .isDeep = true});
}
std::vector<Ref<LHLayer>> NodeList::allLayers() const {
    // isDeep stays false here, which leaves out layers inside other layers.
    return select<LHLayer>({NodeType::layer});
}
std::vector<Ref<LHLayer>> NodeList::allBatches() const {
    return select<LHLayer>({NodeType::batch});
}
std::vector<Ref<LHBezier>> NodeList::allBeziers() const {
    return select<LHBezier>({NodeType::bezier});
}
std::vector<Ref<LHSprite>> NodeList::spritesWithTag(int tag) const {
    // Tag 0 is an ordinary value here, while for layers and batches it finds nothing.
    return select<LHSprite>({.type = NodeType::sprite, .tag = tag});
}
std::vector<Ref<LHBezier>> NodeList::beziersWithTag(int tag) const {
    return select<LHBezier>({.type = NodeType::bezier, .tag = tag});
}
std::vector<Ref<LHLayer>> NodeList::layersWithTag(int tag) const {
    if (tag == 0) return {};
    return select<LHLayer>({.type = NodeType::layer, .tag = tag});
}
std::vector<Ref<LHLayer>> NodeList::batchesWithTag(int tag) const {
    if (tag == 0) return {};
    return select<LHLayer>({.type = NodeType::batch, .tag = tag});
}

}  // namespace ruxi::levels
