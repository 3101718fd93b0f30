/*
 * Turns a JSON tree into nodes once, then walks them at every run and calls the actor's functions
 * by name. Types, depth and the place of the start node are checked while reading; function names
 * are looked up only when a run reaches them, so an unknown one throws after earlier calls have
 * had their effect. Nothing is remembered between runs: each begins at the root again.
 */
#include "spare/game/behaviour_tree.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/files/json.h"

namespace ruxi::spare {

namespace {

using Node = BehaviourTree::Node;
using enum Node::Type;

constexpr int deepest = 100;

Node readNode(const Json& record, int depth) {
    static const std::map<std::string, Node::Type> types = {{"Start", start},         {"Selector", selector},
                                                            {"Sequence", sequence},   {"Action", action},
                                                            {"Condition", condition}, {"Filter", filter}};
    const auto type = types.find(record.value("type", ""));
    // The two comparisons must agree: "Start" stands at depth 0 and nowhere else. Depth 100 is
    // still read and 101 throws, which also limits the recursion of runNode.
    if (type == types.end() || (type->second == start) != (depth == 0) || depth > deepest)
        throw ProgramError("behaviour tree: misplaced node of type \"" + record.value("type", "") + "\"");
    Node node{type->second, record.value("name", ""), record.value("func", "")};
    if (record.contains("children"))
        for (const Json& child : record["children"]) node.children.push_back(readNode(child, depth + 1));
    return node;
}

bool call(const BehaviourTree::Actor& actor, const std::string& name) {
    const auto found = actor.find(name);
    if (found == actor.end()) throw ProgramError("behaviour tree: the actor cannot \"" + name + "\"");
    return found->second();
}

bool runNode(const Node& node, const BehaviourTree::Actor& actor) {
    const auto succeeds = [&actor](const Node& child) { return runNode(child, actor); };
    // Stops at the first success, so later children are not called. Without children a selector
    // fails, while a sequence succeeds.
    if (node.type == selector) return std::ranges::any_of(node.children, succeeds);
    if (node.type == sequence) return std::ranges::all_of(node.children, succeeds);
    if (node.type == condition && !call(actor, node.name)) return false;
    if (node.type == filter && !call(actor, node.func)) return false;
    if (node.type == action || node.type == condition)
        call(actor, node.func);
    else if (!node.children.empty())
        succeeds(node.children.front());
    // What the function or the first child answered is dropped: a filter whose child fails still
    // succeeds, and a selector above it stops there.
    return true;
}

}  // namespace

BehaviourTree::BehaviourTree(const std::string& json) {
    try {
        start_ = readNode(Json::parse(json).at("nodes").at(0), 0);
    } catch (const Json::exception& error) {
        throw ProgramError(std::string("behaviour tree: ") + error.what());
    }
}

void BehaviourTree::run(const Actor& actor) const {
    runNode(start_, actor);
}

}  // namespace ruxi::spare
