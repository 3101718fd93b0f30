/*
 * Reads a list whose lines give a stage, a path and optional demands, and reports the files of
 * finished stages that are absent or fail a demand. missingFiles picks the lines, wrong judges one
 * demand, and TreeCheck compares a demanded tree of nodes with the layout in a JSON file. A
 * "finished:" line counts only for the lines after it, so it has to stand above those it releases.
 */
#include "needed.h"

#include <nlohmann/json.hpp>
#include <set>
#include <sstream>

#include "picture.h"

namespace fs = std::filesystem;
using nlohmann::json;

namespace content {

namespace {

// Ends the line of a picture that is made with the roles although it lies elsewhere.
constexpr const char* kPainted = "painted";

// Compares a layout with a tree such as root{card,close!}, reading the tree from left to right.
class TreeCheck {
  public:
    explicit TreeCheck(const std::string& tree) : tree(tree) {}

    // Walks the tree by recursion. All levels share `at`, so a caller goes on where the inner call
    // stopped, which is at the closing brace of its level. With root{card,close!} and a layout
    // that has only root and card, the result is " root.close".
    std::string missing(const json& nodes, const std::string& above = "") {
        std::string result;
        while (at < tree.size() && tree[at] != '}') {
            // At the last key nothing is found and end is npos: substr then takes the rest, and
            // min brings `at` back to the size.
            const size_t end = tree.find_first_of(",{}?!", at);
            const std::string key = tree.substr(at, end - at);
            at = std::min(end, tree.size());
            const json* node = nullptr;
            for (const json& candidate : nodes)
                if (candidate.at("key") == key) node = &candidate;
            const std::string name = node ? node->at("name").get<std::string>() : "";
            if (!node) result += " " + above + key;
            // Marks of an absent node are stepped over but not reported, since the node itself
            // already is.
            for (; at < tree.size() && (tree[at] == '?' || tree[at] == '!'); ++at) {
                const char* setting = tree[at] == '?' ? "placeholder=1" : "button=1";
                if (node && name.find(setting) == std::string::npos)
                    result += " " + above + key + ";" + setting;
            }
            if (at < tree.size() && tree[at] == '{') {
                ++at;
                // An absent node is entered too, with no children: its part of the text must be
                // consumed, and all that is demanded below it is listed as well.
                result +=
                    missing(node ? node->value("children", json::array()) : json::array(), above + key + ".");
                ++at;
            }
            if (at < tree.size() && tree[at] == ',') ++at;
        }
        return result;
    }

  private:
    const std::string tree;
    size_t at = 0;
};

std::string wrong(const fs::path& file, const std::string& demand) {
    int width = 0, height = 0;
    // Two numbers around an x make a size; anything else is read as a tree.
    if (std::sscanf(demand.c_str(), "%dx%d", &width, &height) == 2) {
        const Size size = pictureSize(file);
        if (size == Size{width, height}) return "";
        return "is " + std::to_string(size.width) + "x" + std::to_string(size.height) + " instead of " +
               demand;
    }
    const std::string nodes = TreeCheck(demand).missing(json::parse(readFile(file)).at("layout"));
    return nodes.empty() ? "" : "lacks the nodes" + nodes;
}

}  // namespace

std::vector<std::string> missingFiles(const fs::path& needed, const fs::path& resourceDir, bool ofRoles) {
    std::vector<std::string> result;
    if (!fs::exists(needed)) return result;
    std::set<std::string> finished;
    std::istringstream lines(readFile(needed));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::string stage, path, demand;
        if (!(words >> stage) || stage[0] == '#') continue;
        if (stage == "finished:") {
            while (words >> stage) finished.insert(stage);
            continue;
        }
        words >> path;
        const bool showsRoles =
            path.starts_with("assets/spine/") || line.ends_with(std::string(" ") + kPainted);
        if (!finished.contains(stage) || showsRoles != ofRoles) continue;
        const fs::path file = resourceDir / path;
        if (!fs::exists(file)) {
            result.push_back(path + " is missing");
            continue;
        }
        // The closing word only sorts the line, so it ends the demands and is not checked against
        // the file.
        while (words >> demand && demand != kPainted)
            if (const std::string reason = wrong(file, demand); !reason.empty())
                result.push_back(path + " " + reason);
    }
    return result;
}

}  // namespace content
