#pragma once

#include <algorithm>
#include <optional>
#include <vector>

namespace ruxi::spare {

// A tree as a list of nodes in layer order: the root, its children, then theirs in the order of their
// parents. Nodes are named by their position, which every change of the tree may shift.
template <class T>
class Tree {
  public:
    static constexpr int noParent = -1;
    struct Node {
        T data;
        int parent = noParent;
    };

    Tree() = default;
    // `parentOf(list, element)` gives the position of the parent in the list, or nothing for a root.
    template <class Finder>
    Tree(const std::vector<T>& list, Finder parentOf) {
        for (const T& element : list) nodes_.push_back({element, parentOf(list, element).value_or(noParent)});
        nodes_ = layersFrom(childrenOf(noParent), [this](int node) { return childrenOf(node); });
    }
    // Of elements with a `name`, and the name of their `parent`.
    explicit Tree(const std::vector<T>& list) : Tree(list, parentByName) {}

    const std::vector<Node>& nodes() const { return nodes_; }
    template <class Predicate>
    std::optional<int> find(Predicate matches) const {
        const auto found = std::ranges::find_if(nodes_, matches, &Node::data);
        return found == nodes_.end() ? std::nullopt : std::optional<int>(found - nodes_.begin());
    }

    void assign(int node, T data) { nodes_.at(node).data = std::move(data); }

    // Depth first from the root, each node before its children.
    std::vector<T> preorder() const {
        std::vector<T> all;
        std::vector<int> waiting(nodes_.empty() ? 0 : 1, 0);
        while (!waiting.empty()) {
            const int node = waiting.back();
            waiting.pop_back();
            all.push_back(nodes_[node].data);
            const std::vector<int> children = childrenOf(node);
            waiting.insert(waiting.end(), children.rbegin(), children.rend());
        }
        return all;
    }

    // A copy of a node and all below it.
    Tree getSubTree(int top) const {
        Tree part;
        part.nodes_ = layersFrom({top}, [this](int node) { return childrenOf(node); });
        return part;
    }

    // Returns what it took out.
    Tree deleteSubTree(int top) {
        Tree part = getSubTree(top);
        const auto others = [&](int node) { return childrenOf(node, top); };
        nodes_ = layersFrom(others(noParent), others);
        return part;
    }

    // The root of `part` becomes child number `place` of `parent`, from 0; the last if there are fewer.
    void insertSubTree(int parent, std::size_t place, Tree part) {
        if (part.nodes_.empty()) return;
        const int top = size();
        for (Node& node : part.nodes_)
            nodes_.push_back({std::move(node.data), node.parent == noParent ? parent : node.parent + top});
        nodes_ = layersFrom(childrenOf(noParent), [&](int node) {
            std::vector<int> children = childrenOf(node, top);
            if (node == parent) children.insert(children.begin() + std::min(place, children.size()), top);
            return children;
        });
    }

    // The new part becomes the first child of the old one's parent. Returns the old one; a root stays.
    Tree replaceSubTree(int top, Tree part) {
        const int parent = nodes_.at(top).parent;  // lies before `top`, so it keeps its position
        if (parent == noParent) return {};
        Tree old = deleteSubTree(top);
        insertSubTree(parent, 0, std::move(part));
        return old;
    }

  private:
    int size() const { return static_cast<int>(nodes_.size()); }

    static std::optional<int> parentByName(const std::vector<T>& list, const T& element) {
        const auto found = std::ranges::find(list, element.parent, &T::name);
        return found == list.end() ? std::nullopt : std::optional<int>(found - list.begin());
    }

    std::vector<int> childrenOf(int parent, std::optional<int> except = {}) const {
        std::vector<int> children;
        for (int node = 0; node < size(); ++node)
            if (nodes_[node].parent == parent && node != except) children.push_back(node);
        return children;
    }

    // The nodes that are reached from `roots`, breadth first and numbered anew.
    template <class Children>
    std::vector<Node> layersFrom(std::vector<int> roots, Children children) const {
        std::vector<int> order = std::move(roots);
        std::vector<Node> layers;
        for (const int root : order) layers.push_back({nodes_.at(root).data, noParent});
        for (int next = 0; next < static_cast<int>(order.size()); ++next)
            for (const int child : children(order[next])) {
                order.push_back(child);
                layers.push_back({nodes_[child].data, next});
            }
        return layers;
    }

    std::vector<Node> nodes_;
};

}  // namespace ruxi::spare
