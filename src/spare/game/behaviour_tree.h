#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace ruxi::spare {

// Decides what an actor does next. A file is JSON: the first of its "nodes" has the "type" "Start", and a
// node has "children", "name" and "func". The other types are
//
//     Selector   runs its children until one succeeds
//     Sequence   runs its children until one fails
//     Action     calls `func`, and succeeds
//     Condition  if `name` answers yes, calls `func` and succeeds
//     Filter     if `func` answers yes, runs its first child and succeeds
class BehaviourTree {
  public:
    using Actor = std::map<std::string, std::function<bool()>>;

    explicit BehaviourTree(const std::string& json);  // throws for a faulty file
    void run(const Actor& actor) const;               // throws for a function that the actor lacks

    struct Node {
        enum class Type { start, selector, sequence, action, condition, filter } type;
        std::string name, func;
        std::vector<Node> children;
    };

  private:
    Node start_;
};

}  // namespace ruxi::spare
