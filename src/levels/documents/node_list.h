#pragma once

#include "levels/documents/lh_sprite.h"

namespace ruxi::levels {

// The nodes below a layer or batch at one moment, depth first in the order of drawing. Its answers stay
// the same when nodes are moved to other groups; removed nodes are passed over.
class NodeList {
  public:
    NodeList() = default;
    explicit NodeList(const Group& layer) { collect(layer, false); }

    void add(const Ref<LHSprite>& sprite) { entries_.push_back({sprite, sprite.get(), false}); }

    // The first of that name, at any depth.
    Ref<LHLayer> layerWithUniqueName(std::string_view name) const;
    Ref<LHLayer> batchWithUniqueName(std::string_view name) const;
    Ref<LHSprite> spriteWithUniqueName(std::string_view name) const;
    Ref<LHBezier> bezierWithUniqueName(std::string_view name) const;

    // At any depth.
    std::vector<Ref<LHSprite>> allSprites() const;
    std::vector<Ref<LHBezier>> allBeziersAtAnyDepth() const;
    // These do not look into nested layers.
    std::vector<Ref<LHLayer>> allLayers() const;
    std::vector<Ref<LHLayer>> allBatches() const;
    std::vector<Ref<LHBezier>> allBeziers() const;
    std::vector<Ref<LHSprite>> spritesWithTag(int tag) const;
    std::vector<Ref<LHBezier>> beziersWithTag(int tag) const;
    // Documents give these no tag, so only one that was set later is found, and never 0.
    std::vector<Ref<LHLayer>> layersWithTag(int tag) const;
    std::vector<Ref<LHLayer>> batchesWithTag(int tag) const;

  private:
    struct Entry {
        Ref<DisplayObject> object;
        LHNode* node;
        bool isNested;
    };
    struct Query {
        NodeType type;
        bool isDeep = false;
        std::optional<std::string_view> name;
        std::optional<int> tag;
    };
    void collect(const Group& group, bool isNested);
    template <class T>
    std::vector<Ref<T>> select(const Query& query) const;
    template <class T>
    Ref<T> first(NodeType type, std::string_view name) const;

    std::vector<Entry> entries_;
};

}  // namespace ruxi::levels
