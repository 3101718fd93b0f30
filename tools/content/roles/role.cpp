/*
 * Reads a role from role.json and its characters from numbered SVG files. readRole() checks names,
 * order and bones of the parts before it returns, and readCharacter() builds on that. A
 * character's file is read in two ways: CharacterReader collects the steps and coloured areas of
 * bones drawn with strokes, and Drawing supplies framed groups for the other bones. Faults found
 * by these checks are gathered, so that one run reports many of them, and thrown together.
 */
#include "role.h"

#include <libxml/parser.h>
#include <libxml/tree.h>

#include <algorithm>
#include <iterator>
#include <memory>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>

#include "../job.h"
#include "../picture.h"
#include "../pictures.h"

namespace fs = std::filesystem;
using nlohmann::json;

namespace content {

namespace {

// The unsigned char matters, since isalnum() is undefined for negative values. The limit of 128
// keeps out letters that a locale might add.
bool isPlainName(const std::string& name) {
    return !name.empty() &&
           std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) && c < 128; });
}

// What would mix up parts when the program looks them up by the beginning of a name.
std::vector<std::string> roleFaults(const Role& role) {
    std::vector<std::string> faults;
    const auto fault = [&](const std::string& reason) {
        faults.push_back((role.folder / "role.json").string() + ": " + reason);
    };
    std::set<std::string> bones;
    int cores = 0;
    for (const Part& part : role.parts) {
        const std::string quoted = "\"" + part.type + "\"";
        // Counts the parts marked as core; exactly one is demanded below.
        cores += part.core;
        if (!isPlainName(part.type)) fault(quoted + ": names of parts are letters and digits");
        if (part.type.starts_with("body") && !part.core)
            fault(quoted + ": only the trunk begins with \"body\"");
        // Looks for the name anywhere in the other, so "arm" clashes with "forearm". Two parts of
        // the same name clash as well.
        for (const Part& other : role.parts)
            if (&other != &part && other.type.find(part.type) != std::string::npos)
                fault(quoted + " stands in \"" + other.type + "\": the two would be mixed up");
        // A part "leg" may have the bones "leg" and "leg-left", but not "legleft".
        for (const std::string& bone : part.bones) {
            if (bone != part.type && !bone.starts_with(part.type + "-"))
                fault("the bone \"" + bone + "\" is not named after its part " + quoted);
            if (!bones.insert(bone).second) fault("the bone \"" + bone + "\" stands twice");
        }
        if (part.bones.empty() || (part.bones.size() > 1 && (part.core || part.carries)))
            fault(quoted + " must have " +
                  (part.bones.empty() ? "a bone" : "one bone, since others sit by it"));
        if (part.on.empty()) continue;
        // Carriers must stand before what sits on them, so whoever goes through the parts in order
        // meets the carrier first.
        const auto carrier = std::ranges::find(role.parts, part.on, &Part::type);
        if (carrier == role.parts.end() || !carrier->carries)
            fault(quoted + " sits on \"" + part.on + "\", which carries nothing");
        else if (carrier > std::ranges::find(role.parts, part.type, &Part::type))
            fault(quoted + " stands before \"" + part.on + "\", which carries it");
    }
    if (cores != 1) fault("exactly one part is the core, not " + std::to_string(cores));
    if (role.parts.size() < 3) fault("a role has at least three parts");
    // The sets show missing and unknown bones but hide repetition, which the comparison of the
    // sizes finds.
    if (std::set(role.backToFront.begin(), role.backToFront.end()) != bones ||
        role.backToFront.size() != bones.size())
        fault("\"back_to_front\" does not hold each bone once");
    return faults;
}

// An attribute that is absent reads as an empty one. libxml2 returns a copy, which has to be freed
// here.
std::string attribute(xmlNode* node, const char* name) {
    xmlChar* value = xmlGetNoNsProp(node, BAD_CAST name);
    std::string result = value ? reinterpret_cast<char*>(value) : "";
    xmlFree(value);
    return result;
}

std::vector<std::string> wordsOf(const std::string& text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}

// Reads the groups of the bones that are drawn with strokes.
class CharacterReader {
  public:
    CharacterReader(Character& character, const Role& role, const HouseStyle& style)
        : character(character), role(role), style(style) {}

    std::vector<std::string> read() {
        const std::string text = readFile(character.file);
        // The deleter frees the document on each way out. XML_PARSE_NONET keeps the parser from
        // fetching anything over the network.
        const std::unique_ptr<xmlDoc, void (*)(xmlDoc*)> doc(
            xmlReadMemory(text.data(), int(text.size()), character.file.c_str(), nullptr,
                          XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING),
            xmlFreeDoc);
        if (!doc) {
            const xmlError* error = xmlGetLastError();
            fault(error ? error->line : 0, error && error->message ? error->message : "not an SVG");
            return faults;
        }
        cairo_matrix_t matrix;
        cairo_matrix_init_identity(&matrix);
        visit(xmlDocGetRootElement(doc.get()), matrix);
        return faults;
    }

  private:
    void fault(int line, const std::string& reason) {
        faults.push_back(character.file.string() + ":" + std::to_string(line) + ": " + reason);
    }

    // Goes down the tree together with group(), which calls it again for the children. `outer`
    // holds the transforms of the groups around them.
    void visit(xmlNode* parent, const cairo_matrix_t& outer) {
        for (xmlNode* node = parent->children; node; node = node->next) {
            if (node->type != XML_ELEMENT_NODE) continue;
            const std::string element = reinterpret_cast<const char*>(node->name);
            const int line = int(xmlGetLineNo(node));
            cairo_matrix_t matrix;
            std::vector<Line> lines;
            // A damaged element is reported and left out with all it contains, and reading goes on
            // with the next one.
            try {
                matrix = readTransform(attribute(node, "transform"));
                // The element's own transform works first and that of the groups around it after;
                // swapped, a moved group would shift its turned children wrongly.
                cairo_matrix_multiply(&matrix, &matrix, &outer);
                lines = linesOf(node, element, matrix);
            } catch (const std::runtime_error& error) {
                fault(line, error.what());
                continue;
            }
            if (element == "g")
                group(node, matrix, line);
            else if (element != "title" && element != "desc")
                shape(attribute(node, "class"), std::move(lines), line);
        }
    }

    static std::vector<Line> linesOf(xmlNode* node, const std::string& element,
                                     const cairo_matrix_t& matrix) {
        // A missing attribute counts as 0, since atof() gives 0 for text that is no number.
        const auto number = [&](const char* name) { return std::atof(attribute(node, name).c_str()); };
        if (element == "path") return readPath(attribute(node, "d"), matrix);
        if (element == "circle") return oval({number("cx"), number("cy")}, number("r"), number("r"), matrix);
        if (element == "ellipse")
            return oval({number("cx"), number("cy")}, number("rx"), number("ry"), matrix);
        // These have no lines of their own. Any other element throws, which visit() turns into a
        // fault at its line.
        if (element == "g" || element == "title" || element == "desc") return {};
        throw std::runtime_error("<" + element + ">: characters are drawn with path, circle and ellipse");
    }

    void group(xmlNode* node, const cairo_matrix_t& matrix, int line) {
        const std::string id = attribute(node, "id"), look = attribute(node, "class");
        // Ids count only outside a bone. Inside one, a group with an id but no class is just a
        // group, and its children are visited.
        if (!bone && !id.empty()) {
            if (std::ranges::find(role.backToFront, id) == role.backToFront.end())
                return fault(line, "the role has no bone \"" + id + "\"");
            // Bones that are not drawn with strokes are left to readCharacter(), which takes them
            // as pictures.
            if (!role.partOf(id).drawn) return;
            if (character.bones.contains(id)) return fault(line, "\"" + id + "\" is drawn twice");
            // shape() adds to this bone until it is null again. No other bone can begin meanwhile,
            // because ids are ignored inside.
            bone = &character.bones[id];
            bone->line = line;
            visit(node, matrix);
            bone = nullptr;
        } else if (look == "step" && bone && !isInStep) {
            // The step is added before its children are visited, since shape() puts lines into the
            // last one. A step within a step is refused by the last branch.
            bone->steps.emplace_back();
            isInStep = true;
            visit(node, matrix);
            isInStep = false;
            if (bone->steps.back().empty()) fault(line, "a step without lines");
        } else if (look.empty()) {
            visit(node, matrix);
        } else {
            fault(line, "a group is a bone (by its id), a step, or has no class");
        }
    }

    void shape(const std::string& look, std::vector<Line> lines, int line) {
        if (!bone) return fault(line, "this shape belongs to no bone");
        if (lines.empty()) return fault(line, "this shape is empty");
        const std::vector<std::string> words = wordsOf(look);
        // Within a step each shape is ink, and with a class such as "fill leaf" it is also an
        // area. The lines are copied here because the area takes them over below. Outside a step a
        // shape can only be an area, so it needs the class.
        if (isInStep) bone->steps.back().insert(bone->steps.back().end(), lines.begin(), lines.end());
        if (isInStep && words.empty()) return;
        if (words.size() != 2 || words[0] != "fill")
            return fault(line, "colour is given as class=\"fill leaf\"; lines are always ink");
        if (!style.classes.contains(words[1]))
            return fault(line, "house.css has no class \"" + words[1] + "\"");
        bone->areas.push_back({words[1], std::move(lines)});
    }

    Character& character;
    const Role& role;
    const HouseStyle& style;
    BoneArt* bone = nullptr;
    bool isInStep = false;
    std::vector<std::string> faults;
};

}  // namespace

// The reference points into `parts`, so it lasts only as long as they stay unchanged.
const Part& Role::partOf(const std::string& bone) const {
    for (const Part& part : parts)
        if (std::ranges::find(part.bones, bone) != part.bones.end()) return part;
    throw std::runtime_error(name + " has no bone \"" + bone + "\"");
}

fs::path Role::drawing(int number) const {
    return folder / (std::to_string(number) + ".svg");
}

Role readRole(const fs::path& folder) {
    Role role{.name = folder.filename().string(), .folder = folder};
    const fs::path file = folder / "role.json";
    try {
        // Comments are allowed in the file. "type", "bones" and "zoom" must be given; if one is
        // missing, at() throws, and the handler below adds the name of the file.
        const json document = json::parse(readFile(file), nullptr, true, true);
        for (const json& part : document.at("parts"))
            role.parts.push_back({.type = part.at("type"),
                                  .bones = part.at("bones"),
                                  .on = part.value("on", ""),
                                  .core = part.value("core", false),
                                  .carries = part.value("carries", false),
                                  .drawn = part.value("drawn", true),
                                  .zoom = part.at("zoom"),
                                  .label = part.value("label", 0)});
        // The drawings are then counted up to the first number without a file, so files after a
        // gap are not seen.
        role.backToFront = document.at("back_to_front");
        while (fs::exists(role.drawing(role.drawings))) ++role.drawings;
        // Without "characters" every counted drawing is one. A larger number than there are
        // drawings is cut down to theirs.
        role.characters = std::min(role.drawings, document.value("characters", role.drawings));
    } catch (const json::exception& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
    if (std::vector<std::string> faults = roleFaults(role); !faults.empty()) throw Faults(std::move(faults));
    return role;
}

Character readCharacter(const Role& role, int number, const HouseStyle& style) {
    Character character{.file = role.drawing(number), .number = number};
    std::vector<std::string> faults = CharacterReader(character, role, style).read();
    // Drawings below this limit must show each bone that is drawn with strokes. Those beyond it
    // may leave such bones out and bring only pictures.
    const bool isWhole = number < role.characters;
    const Drawing pictures(character.file);
    for (const std::string& bone : role.backToFront) {
        const auto missing = [&](const std::string& what) {
            faults.push_back(character.file.string() + ": \"" + bone + "\" " + what);
        };
        // This bone is a picture: its framed group is taken from the drawing and checked, and it
        // needs no steps.
        if (!role.partOf(bone).drawn) {
            const Group* group = pictures.find(bone);
            if (!group || !group->drawn) {
                missing("has no framed group");
                continue;
            }
            character.pictures.emplace(bone, *group);
            for (std::vector<std::string>& list :
                 std::vector{pictures.faults(style), edgeFaults(pictures, *group, style)})
                std::ranges::move(list, std::back_inserter(faults));
            continue;
        }
        // A bone that is left out is a fault only in a whole character, but one that is there must
        // have a step in any drawing.
        const auto art = character.bones.find(bone);
        if (art == character.bones.end()) {
            if (isWhole) missing("is not drawn");
        } else if (art->second.steps.empty()) {
            missing("has no step: a child must be able to draw it after");
        }
    }
    // A drawing beyond the limit is there for its pictures, so without any it has no use.
    if (!isWhole && character.pictures.empty())
        faults.push_back(character.file.string() + ": lies beyond \"characters\" in role.json");
    if (!faults.empty()) throw Faults(std::move(faults));
    return character;
}

}  // namespace content
